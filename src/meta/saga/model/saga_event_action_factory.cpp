/*
 * Builds the actions that open the saga's dialogs by taking a preset and, where the dialog is
 * about one challenge, writing the location and difficulty into its parameters. ForChallenge does
 * this for the challenge, completion and failure dialogs; the remaining ones use their presets as
 * they are. The factory keeps no state besides its reference to the presets.
 */
#include "meta/saga/model/saga_event_action_factory.h"

#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventActionPreset;

EventAction SagaEventActionFactory::ForChallenge(EventActionPreset preset, const SagaNode& location,
                                                 std::string_view difficultyId) const {
  EventAction action = presets_.GetActionFromPreset(preset);
  // The keys come from EnumName so that writer and reader share one spelling. Values that the
  // preset has under these keys are replaced.
  action.actionParams[EnumName(SagaParamKeys::ZoneId)] = location.zoneId;
  action.actionParams[EnumName(SagaParamKeys::NodeId)] = location.nodeId;
  // Written even when empty, so the parameter is then present without a value.
  action.actionParams[EnumName(SagaParamKeys::DifficultyId)] = difficultyId;
  return action;
}

EventAction SagaEventActionFactory::GetSagaChallengeDialogEventAction(const SagaNode& location, std::string_view source,
                                                                      std::string_view difficultyId) const {
  EventAction action = ForChallenge(EventActionPreset::SagaChallengeDialog, location, difficultyId);
  // Only this action gets an origin; the completion and failure dialogs take no source.
  action.actionParams[EnumName(SagaParamKeys::Source)] = source;
  return action;
}

EventAction SagaEventActionFactory::GetSagaCompleteDialogEventAction(const SagaNode& location,
                                                                     std::string_view difficultyId) const {
  return ForChallenge(EventActionPreset::SagaCompleteDialog, location, difficultyId);
}

EventAction SagaEventActionFactory::GetSagaFailedDialogEventAction(const SagaNode& location,
                                                                   std::string_view difficultyId) const {
  return ForChallenge(EventActionPreset::SagaFailedDialog, location, difficultyId);
}

EventAction SagaEventActionFactory::GetSagaCompleteAllDialogEventAction() const {
  return presets_.GetActionFromPreset(EventActionPreset::SagaCompleteAllDialog);
}

EventAction SagaEventActionFactory::GetSagaMiniMapDialogEventAction() const {
  return presets_.GetActionFromPreset(EventActionPreset::SagaMiniMapDialog);
}

EventAction SagaEventActionFactory::GetSagaZoneCompleteDialogEventAction() const {
  return presets_.GetActionFromPreset(EventActionPreset::SagaZoneCompleteDialog);
}

EventAction SagaEventActionFactory::GetSagaZoneUnlockDialogEventAction() const {
  return presets_.GetActionFromPreset(EventActionPreset::SagaZoneUnlockDialog);
}

}  // namespace velkor::meta
