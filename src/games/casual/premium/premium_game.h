#pragma once

#include "analytics/bi_event.h"
#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "engine/scene/game_object.h"
#include "framework/context_binding_module.h"
#include "framework/source.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "games/core/game_config.h"
#include "games/core/game_engine.h"
#include "games/forward.h"
#include "ui/view_locker_manager.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

/// What the dice and the capsule draw share: a screen of their own, on which each play costs premium currency.
namespace velkor::casual {

struct PremiumGameConfig : games::GameConfig {
  std::string defaultInitSettingId;

  /// Those of the base and of these assets, without names that only an event can complete.
  std::set<std::string> GetBundlesWith(const std::vector<std::optional<config::AssetData>>& assets) const;
};
void Describe(Fields& f, PremiumGameConfig& c);

/// Server replies since the program started, for analytics.
struct PremiumGameCounts {
  int numRolls = 0, numDraws = 0;
};

/// Opens and closes the game.
class PremiumGameController : public games::IGameEngineController, public games::IBILogger {
 public:
  using Dependencies =
      Uses<player::BalancesApiController, analytics::BIEventFacts, CoroutineRunner, ISource<sequencer::EventAction>,
           games::GameInitializer, sequencer::GameManifestModel, games::GameReloader, sequencer::IEventExecutor,
           analytics::IEventTracker, ui::IMainController, ui::Interruptions, Named<Logger, "OMBRANT">,
           player::PlayerProgressManager, games::ServerGameId, ui::SoundManager, ui::ViewLockerManager>;

  void LogStart(const sequencer::EventAction& action) override;
  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override;
  void Destroy() override;
  /// Until the intro has ended.
  void LockForIntro() { introLock_ = Lock(); }

 protected:
  struct Kind {
    ui::LockerResponsible locker;
    analytics::BIEvent loadStart, loadComplete;
  };
  PremiumGameController(Dependencies services, Kind kind)
      : services_(services), kind_(kind), tasks_(services.Get<CoroutineRunner>()) {}

  /// False during the intro and during a play.
  bool CanPlay() const { return hasOpened_ && !isPlaying_; }
  /// Pays, and runs the play with the UI locked. Does nothing when the player has too little.
  void Play(int price, Task<> play);
  /// For a request that has failed: only the server knows whether it has taken the price.
  void RestoreBalances(bool hasEndedPlay);
  /// With the game's name and document.
  void Log(const analytics::BIEvent& event, analytics::AWSBIEventDetails details) const;

  Dependencies services_;

 private:
  void AddGame(analytics::AWSBIEventDetails& details) const;
  Subscription Lock() const;
  Task<> CoPlay(Task<> play);

  Kind kind_;
  bool hasOpened_ = false, isPlaying_ = false;
  Subscription introLock_;
  TaskScope tasks_;
};

class PremiumGameSubViewHooks : public games::GameSubViewHooks {
 public:
  using Dependencies = Uses<GameSubViewHooks::Dependencies, PremiumGameController>;

  INJECT(PremiumGameSubViewHooks(Dependencies services)) : GameSubViewHooks(services), services_(services) {}
  void OnViewWillAppear() override { services_.Get<PremiumGameController>().LockForIntro(); }

 private:
  Dependencies services_;
};

/// A kind of game adds its controller, view, state source and hooks.
class PremiumGameBindings final : public ContextBindingModule {
  void OnBind() override;
};

/// An inactive instance. Throws a `ConfigException` when the template can't be loaded.
Task<GameObject*> CoInstantiate(Uses<config::IAssetBundleLoader> services, std::optional<config::AssetData> asset,
                                Ref<GameObject> parent);

}  // namespace velkor::casual
