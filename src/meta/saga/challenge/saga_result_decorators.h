#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/model/saga_state.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/raise_event.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::meta {

using SagaResultDecoratorsServices =
    Uses<network::AwardInfoUtils, FelganStoreGroupBITracker, ui::IFelganDialogDisplayer, QuessaSignals, SagaMap,
         SagaMapMetaModel, SagaQuestModel, player::UnlockablesManager>;

/// The dialog of a completed challenge: its award line by line, and the buttons for a replay and for the map.
class ElementSagaCompleteDecorator {
 public:
  using Dependencies = Uses<ISource<sequencer::EventAction>, sequencer::EventServices, sequencer::IActionRouter,
                            NodeLeaderboard, sequencer::PresetEventActionLoader, SagaChallengeStarter, SagaMap,
                            SagaQuestModel, SagaResultDecoratorsServices, sequencer::ViewLookup>;

  INJECT(ElementSagaCompleteDecorator(Dependencies services, Named<Logger, "SAGA"> log))
      : services_(services), log_(log) {}

  /// The arguments name the replay button and the map button; both are optional.
  Task<> CoBuildCompleteDialog(sequencer::ArgsParams p);
  /// Raises "ClaimAward".
  void Dismiss();

 private:
  void ConnectButtons(const sequencer::ArgsParams& p);
  void Close(sequencer::EventActionCallbackParams answer);
  TaskHandle Raise(std::string_view event, bool withScore = false);
  void AddAward(sequencer::EventParams& params) const;

  Dependencies services_;
  Logger& log_;
  SagaChallenge challenge_;
  std::optional<CompletedSagaQuestAwardData> award_;
  Subscriptions buttons_;
};

/// The dialog of a failed challenge is all configuration; this checks and logs what it is about.
Task<> CoBuildFailedDialog(Uses<ISource<sequencer::EventAction>> dialog);

/// Shows and reports the boosters that came with the last completion, once. Empty when there are none.
TaskHandle ShowSagaBoosterAward(SagaResultDecoratorsServices services);

// What the dialogs of a challenge share.
/// The node and difficulty among an action's parameters; what is missing is empty.
SagaChallenge ChallengeOf(const sequencer::EventAction& action);
/// A challenge's "AwardType" if that is a premium currency which the player's level allows, or else "Chips".
std::string GetAwardItemType(SagaResultDecoratorsServices services, const SagaChallenge& challenge);
bool IsLeaderboardEnabled(SagaResultDecoratorsServices services, const SagaNode& location);

}  // namespace velkor::meta
