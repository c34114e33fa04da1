#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/jackpots/game/progressive_game_config.h"
#include "games/jackpots/pools/progressives_state_data.h"
#include "sequencer/playback/event_executor.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {
class GameObject;
}
namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
struct AWSBIEventDetails;
}  // namespace velkor::analytics
namespace velkor::config {
class IYendraConfigLoader;
class YendraActiveCache;
}  // namespace velkor::config
namespace velkor::games {
class IBetModel;
class ServerGameId;
struct GameSignals;
}  // namespace velkor::games
namespace velkor::sequencer {
class EventSequenceLibraries;
class EventSequencer;
class ICommonEventParamsFactory;
class LuaScripts;
class ViewLookup;
}  // namespace velkor::sequencer
namespace velkor::social {
class ISocialSdkController;
}
namespace velkor::ui {
class ConfigurableViewBuilder;
class ContextConfigs;
class IMainView;
}  // namespace velkor::ui

namespace velkor::jackpots {

class ProgressivesMetaModel;

/// What the jackpots of slots and of bonus games have in common: the document, the counters, the news of anybody's
/// win, and the celebration of the player's. In a game without a jackpot document, only celebrations do anything.
class ProgressiveController {
 public:
  using Dependencies =
      Uses<analytics::BIEventFacts, ui::ConfigurableViewBuilder, ui::ContextConfigs, ISource<sequencer::EventAction>,
           sequencer::EventSequenceLibraries, sequencer::EventSequencer, games::GameSignals, games::IBetModel,
           sequencer::ICommonEventParamsFactory, analytics::IEventTracker, ui::IMainView, social::ISocialSdkController*,
           config::IYendraConfigLoader, sequencer::LuaScripts*, games::ServerGameId, sequencer::ViewLookup,
           config::YendraActiveCache>;

  using Params = sequencer::IEventExecutor::Params;

  INJECT(ProgressiveController(Dependencies services, ProgressivesMetaModel& meta, sequencer::IEventExecutor& events,
                               CoroutineRunner& runner, Named<Logger, "OMBRANT"> log));

  bool IsProgressiveEnabled() const { return config_ != nullptr; }
  /// Null for a game without jackpots, and before the game's state has loaded.
  const ProgressiveGameConfig* Config() const { return config_.get(); }
  std::optional<std::string> GetProgressiveGameId() const;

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
  /// Plays "JackpotCelebration", then "JackpotPostCelebration".
  Task<> CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier = {}) const;

 private:
  Task<> CoLoadConfig();
  Task<> CoReloadConfig();
  Task<> CoFetchConfig();
  Task<> CoBuildScreens();
  Task<> CoInit();
  TaskHandle PlayInitSequence();
  Task<> CoNotify(std::string poolId, ProgressiveWinnerData winner, bool isCurrentPlayer);
  GameObject* GetNotificationGameObjectForPool(std::string_view poolId) const;
  const sequencer::InitSettingConfig* FindInitSetting() const;
  analytics::AWSBIEventDetails DescribePool(const std::string& poolId) const;

  Dependencies services_;
  ProgressivesMetaModel& meta_;
  sequencer::IEventExecutor& events_;
  Logger& log_;
  std::string configId_;
  std::shared_ptr<const ProgressiveGameConfig> config_;
  bool isRequested_ = false;
  Subscription loading_, reloading_, building_, hudHiding_, wins_;
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
