#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <string_view>

namespace velkor::meta {

/// The parameters of the saga's actions: `action.Param(EnumName(SagaParamKeys::ZoneId))`.
enum class SagaParamKeys : uint8_t { ZoneId, NodeId, DifficultyId, DelaySeconds, Source, TargetNode, FTUEIndex };
ENUM_NAMES(SagaParamKeys, ZoneId, NodeId, DifficultyId, DelaySeconds, Source, TargetNode, FTUEIndex)

/// Makes the actions that open the saga's dialogs. Throws a `ConfigException` when a preset is missing.
class SagaEventActionFactory {
 public:
  using Action = sequencer::EventAction;

  INJECT(SagaEventActionFactory(sequencer::PresetEventActionLoader& presets)) : presets_(presets) {}

  /// `source` is a name of `SagaBiEnum`. Without a difficulty the dialog chooses.
  Action GetSagaChallengeDialogEventAction(const SagaNode& location, std::string_view source,
                                           std::string_view difficultyId = {}) const;
  Action GetSagaCompleteDialogEventAction(const SagaNode& location, std::string_view difficultyId) const;
  Action GetSagaFailedDialogEventAction(const SagaNode& location, std::string_view difficultyId) const;
  Action GetSagaCompleteAllDialogEventAction() const;
  Action GetSagaMiniMapDialogEventAction() const;
  Action GetSagaZoneCompleteDialogEventAction() const;
  Action GetSagaZoneUnlockDialogEventAction() const;

 private:
  Action ForChallenge(sequencer::EventActionPreset preset, const SagaNode& location,
                      std::string_view difficultyId) const;

  sequencer::PresetEventActionLoader& presets_;
};

}  // namespace velkor::meta
