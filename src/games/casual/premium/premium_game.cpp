/*
 * Carries a game whose plays cost premium currency from its start log through init, intro, plays
 * and outro to teardown. Two flags decide whether a play may begin: hasOpened_ is set when the
 * intro ends and cleared when the outro starts, and isPlaying_ is set while a play runs. Play
 * takes the price first and then hands the game's task to CoPlay, which holds a UI lock around it
 * and reloads the game when the task throws. The bindings and CoInstantiate are there for the
 * concrete games that build on this controller.
 */
#include "games/casual/premium/premium_game.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/i_event_tracker.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/core/context/game_initializer.h"
#include "games/core/game_reloader.h"
#include "games/core/load_analytics.h"
#include "games/core/server_game_id.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/dialogs/interruptions.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/sound/sound_manager.h"

namespace velkor::casual {

using analytics::AWSBIEventDetails;

namespace {

constexpr double kMusicFadeSeconds = 0.5;

class DefaultInitSettingId final : public games::IInitSettingId {
 public:
  INJECT(DefaultInitSettingId(const ISource<games::GameConfig>& config)) : config_(config) {}
  std::string Get() const override {
    // The cast is to a reference, so a config of another type throws std::bad_cast instead of
    // giving an empty id. The source is read on each call, not when this object is built.
    return dynamic_cast<const PremiumGameConfig&>(config_.Get()).defaultInitSettingId;
  }

 private:
  const ISource<games::GameConfig>& config_;
};

}  // namespace

void Describe(Fields& f, PremiumGameConfig& c) {
  Describe(f, static_cast<games::GameConfig&>(c));
  f("DefaultInitSettingId", c.defaultInitSettingId, Names<"init setting">);
}

std::set<std::string> PremiumGameConfig::GetBundlesWith(
    const std::vector<std::optional<config::AssetData>>& assets) const {
  // The qualified name calls the base version, so a derived config can build its own
  // GetRequiredBundles on this function without recursion. A bundle that several assets share is
  // listed once.
  std::set<std::string> bundles = GameConfig::GetRequiredBundles();
  for (const auto& asset : assets) games::AddRequiredBundle(bundles, asset);
  return bundles;
}

void PremiumGameController::LogStart(const sequencer::EventAction& action) {
  AWSBIEventDetails details;
  services_.Get<analytics::BIEventFacts>().AddConfigDetails(details, action.actionId);
  // The name comes from the manifest entry for this action, whereas AddGame asks ServerGameId.
  // Without an entry the start is still logged, and gameName stays as it was.
  if (const auto game = services_.Get<sequencer::GameManifestModel>().GetFromConfigId(action))
    details.gameName = game->id;
  games::LogLoadStart(services_.Get<analytics::IEventTracker>(), kind_.loadStart, std::move(details), action);
}

void PremiumGameController::Log(const analytics::BIEvent& event, AWSBIEventDetails details) const {
  AddGame(details);
  services_.Get<analytics::IEventTracker>().LogEvent(event, details);
}

void PremiumGameController::AddGame(AWSBIEventDetails& details) const {
  details.gameName = services_.Get<games::ServerGameId>().Get();
  services_.Get<analytics::BIEventFacts>().AddConfigDetails(
      details, services_.Get<ISource<sequencer::EventAction>>().Get().actionId);
}

Task<> PremiumGameController::CoInit() { co_await services_.Get<games::GameInitializer>().Init(); }

Task<> PremiumGameController::CoIntro() {
  co_await services_.Get<sequencer::IEventExecutor>().DoEvent(games::GameEvent::Intro);
  // The lock from LockForIntro lasts for the whole intro sequence, and CanPlay turns true only
  // after it. The load counts as complete once the intro has played, not when CoInit returns.
  introLock_.End();
  hasOpened_ = true;
  AWSBIEventDetails details;
  AddGame(details);
  games::LogLoadComplete(services_.Get<analytics::IEventTracker>(), kind_.loadComplete, std::move(details));
}

Task<> PremiumGameController::CoOutro() {
  // Cleared before the wait, so that CanPlay refuses a play while the outro runs.
  hasOpened_ = false;
  co_await services_.Get<sequencer::IEventExecutor>().DoEvent(games::GameEvent::Outro);
}

void PremiumGameController::Destroy() {
  // Tasks stop first, so that no play goes on while the rest is taken down. The intro lock is
  // ended here as well, because CoIntro may not have got as far as ending it.
  tasks_.StopAll();
  introLock_.End();
  auto& sounds = services_.Get<ui::SoundManager>();
  sounds.StopAllLoopingSoundEffects();
  sounds.FadeMusic(0, kMusicFadeSeconds);
}

Subscription PremiumGameController::Lock() const { return services_.Get<ui::ViewLockerManager>().Lock(kind_.locker); }

void PremiumGameController::Play(int price, Task<> play) {
  if (services_.Get<ui::IMainController>().IsTransitioning()) return;  // the result would never be shown
  // The result's dialogs would wait for them.
  services_.Get<ui::Interruptions>().ClosePanels();
  // The order of the operands matters: SpendPremium takes the price, so it may run only after
  // CanPlay has agreed. When it returns false, the play is dropped without being started.
  if (CanPlay() && services_.Get<player::PlayerProgressManager>().SpendPremium(price))
    tasks_.Start(CoPlay(std::move(play)));
}

Task<> PremiumGameController::CoPlay(Task<> play) {
  isPlaying_ = true;
  const Subscription lock = Lock();
  try {
    co_await std::move(play);
    // Cleared on success only. After an exception the flag stays true, so CanPlay refuses another
    // play while the reload is under way.
    isPlaying_ = false;
  } catch (const std::exception& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "The game can't go on.");
    services_.Get<games::GameReloader>().Reload();
  }
}

void PremiumGameController::RestoreBalances(bool hasEndedPlay) {
  // Otherwise a dialog restarts the application, which reads them anyway.
  if (!hasEndedPlay) services_.Get<player::BalancesApiController>().GetBalances();
}

void PremiumGameBindings::OnBind() { Bind<games::IInitSettingId>().To<DefaultInitSettingId>(); }

Task<GameObject*> CoInstantiate(Uses<config::IAssetBundleLoader> services, std::optional<config::AssetData> asset,
                                Ref<GameObject> parent) {
  Shared<Template> original;
  if (asset) original = co_await services.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(*asset);
  // A null parent ends here too, with the same message as a failed load. Without an asset the name
  // in the message is empty.
  if (!original || !parent)
    throw ConfigException(fmt::format("Could not load the template '{}'.", asset ? asset->asset : ""));
  co_return &parent->GetScene().InstantiateInactive(*original, parent.Get(), &services.Container());
}

}  // namespace velkor::casual
