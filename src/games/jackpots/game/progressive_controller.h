#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/jackpots/game/progressive_document.h"
#include "games/jackpots/pools/progressives_state_data.h"
#include "sequencer/playback/event_executor.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::jackpots {

/// What the jackpots of slots and of bonus games have in common: the counters, the news of anybody's win, and the
/// celebration of the player's. In a game without a jackpot document, only celebrations do anything.
class ProgressiveController {
 public:
  using Dependencies =
      Uses<analytics::BIEventFacts, ISource<sequencer::EventAction>, sequencer::EventSequencer, games::IBetModel,
           sequencer::ICommonEventParamsFactory, ui::IDialogQueueManager, analytics::IEventTracker, ui::IMainView,
           ui::Interruptions, social::ISocialSdkController*, sequencer::ViewLookup>;

  using Params = sequencer::IEventExecutor::Params;

  INJECT(ProgressiveController(Dependencies services, const ProgressiveDocument& document, ProgressivesMetaModel& meta,
                               sequencer::IEventExecutor& events, CoroutineRunner& runner,
                               Named<Logger, "OMBRANT"> log))
      : services_(services), document_(document), meta_(meta), events_(events), log_(log), tasks_(runner) {}

  bool IsProgressiveEnabled() const { return Config() != nullptr; }
  /// Null for a game without jackpots, and before the game's state has loaded.
  const ProgressiveGameConfig* Config() const { return document_.Get().get(); }
  std::optional<std::string> GetProgressiveGameId() const { return document_.GetProgressiveGameId(); }

  TaskHandle Init();
  TaskHandle Outro();
  /// No "JackpotPreOutro" from now on.
  void CleanUpListener() { hudHiding_.End(); }
  void CleanUp() { wins_.End(); }

  /// The game's common parameters; in a slot, with what its bet qualifies for.
  Params CreateEventParams() const;
  Params CreatePlainEventParams() const;
  Params WithPool(Params params, const std::string& poolId) const;
  /// With `CreateEventParams`.
  TaskHandle Raise(ProgressivesEvent event) const;
  /// The tier number of a bet index; 0 when the game has no such bet.
  int GetBettingTier(int betIndex) const;

  /// Null when the game shows none.
  GameObject* GetCounterGameObjectForPool(std::string_view poolId) const;

  void LogWin(const std::string& poolId, const Decimal& amount) const;
  /// Plays "JackpotCelebration", then "JackpotPostCelebration", on a free screen.
  Task<> CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier = {}) const;

 private:
  Task<> CoInit();
  TaskHandle PlayInitSequence();
  Task<> CoNotify(std::string poolId, ProgressiveWinnerData winner, bool isCurrentPlayer);
  GameObject* GetNotificationGameObjectForPool(std::string_view poolId) const;
  analytics::AWSBIEventDetails DescribePool(const std::string& poolId) const;

  Dependencies services_;
  const ProgressiveDocument& document_;
  ProgressivesMetaModel& meta_;
  sequencer::IEventExecutor& events_;
  Logger& log_;
  Subscription hudHiding_, wins_;
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
