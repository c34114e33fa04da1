#include "games/jackpots/game/progressive_controller.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_config_loader.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "games/core/context/game_signals.h"
#include "games/core/i_bet_model.h"
#include "games/core/server_game_id.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/views/view_lookup.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/elements/cheat_system.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/views/configurable_view_builder.h"
#include "ui/hud/i_main_view.h"

namespace velkor::jackpots {

using enum ProgressivesEvent;
using sequencer::EventSequenceSource;

ProgressiveController::ProgressiveController(Dependencies services, ProgressivesMetaModel& meta,
                                             sequencer::IEventExecutor& events, CoroutineRunner& runner,
                                             Named<Logger, "OMBRANT"> log)
    : services_(services), meta_(meta), events_(events), log_(log), tasks_(runner) {
  auto& signals = services.Get<games::GameSignals>();
  loading_ = signals.loadComponentsSignal.AddListener([this] { return tasks_.Start(CoLoadConfig()); });
  building_ = signals.buildScreensSignal.AddListener([this] { return tasks_.Start(CoBuildScreens()); });
  if (auto* cheats = ui::CheatSystem::Find(services))
    reloading_ = cheats->ReloadSignal().AddListener([this] { tasks_.Start(CoReloadConfig()); });
}

std::optional<std::string> ProgressiveController::GetProgressiveGameId() const {
  return meta_.GetProgressiveIdForVelkorGame(services_.Get<games::ServerGameId>().Get());
}

Task<> ProgressiveController::CoLoadConfig() {
  const std::optional<std::string> gameId = GetProgressiveGameId();
  if (std::exchange(isRequested_, true) || !gameId) co_return;
  configId_ = meta_.GetProgressiveGameYendraConfigId(*gameId, services_.Get<ISource<sequencer::EventAction>>().Get());
  if (!configId_.empty()) co_await CoFetchConfig();
}

/// Views that were built stay; a failed fetch keeps the old document.
Task<> ProgressiveController::CoReloadConfig() {
  if (!config_) co_return;
  services_.Get<config::YendraActiveCache>().Clear(configId_);
  co_await CoFetchConfig();
}

Task<> ProgressiveController::CoFetchConfig() {
  const auto config =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<ProgressiveGameConfig>(configId_);
  if (!config) co_return;
  auto& configs = services_.Get<ui::ContextConfigs>();
  auto& libraries = services_.Get<sequencer::EventSequenceLibraries>();
  if (const auto old = std::exchange(config_, config)) {
    configs.ReplaceConfig(old, config);
    libraries.RemoveEventSequenceLibrary({old, &old->eventSequences});
  } else {
    configs.AddConfig(config);
  }
  libraries.AddEventSequenceLibrary({config, &config->eventSequences}, EventSequenceSource::Events);
  co_await sequencer::CoLoadLuaScripts(services_, configId_, config->luaScriptIds);
}

const sequencer::InitSettingConfig* ProgressiveController::FindInitSetting() const {
  return config_ ? config_->initSettings.Find(config_->defaultInitSettingId) : nullptr;
}

Task<> ProgressiveController::CoBuildScreens() {
  if (const sequencer::InitSettingConfig* setting = FindInitSetting()) {
    co_await services_.Get<ui::ConfigurableViewBuilder>().CoBuild(ui::GetScreenViews(config_->screens, *setting));
  }
}

TaskHandle ProgressiveController::Init() { return config_ ? tasks_.Start(CoInit()) : TaskHandle(); }

Task<> ProgressiveController::CoInit() {
  hudHiding_ = services_.Get<ui::IMainView>().MainViewHide().AddListener([this] { Raise(JackpotPreOutro); });
  std::vector<std::string> ids;
  for (const PoolGameConfig& pool : config_->progressivePools) {
    ids.push_back(pool.progressivePoolId);
    if (GameObject* counter = GetCounterGameObjectForPool(pool.progressivePoolId)) {
      counter->GetOrAddComponent<ProgressivePoolCounterView>().SetPool(
          meta_.GetProgressivePoolModel(pool.progressivePoolId));
    }
  }
  wins_ = meta_.SetPoolListeners(std::move(ids), [this](const auto&... win) { tasks_.Start(CoNotify(win...)); });
  co_await PlayInitSequence();
}

/// Not through the context's libraries: the game's document may have an init sequence of the same name.
TaskHandle ProgressiveController::PlayInitSequence() {
  const sequencer::InitSettingConfig* setting = FindInitSetting();
  const auto* sequence = setting ? config_->initSequences.Find(setting->initSequence) : nullptr;
  if (!sequence) return {};
  return services_.Get<sequencer::EventSequencer>().DoEvent(setting->initSequence, {config_, sequence},
                                                            CreateEventParams());
}

TaskHandle ProgressiveController::Outro() {
  CleanUpListener();
  return Raise(JackpotOutro);
}

ProgressiveController::Params ProgressiveController::CreatePlainEventParams() const {
  return services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
}

ProgressiveController::Params ProgressiveController::CreateEventParams() const {
  Params params = CreatePlainEventParams();
  const auto& bets = services_.Get<games::IBetModel>();
  if (bets.GetValidBetTiers().empty()) return params;
  params->currentBetTier = GetBettingTier(bets.CurrentBetIndex());
  params->previousBetTier = GetBettingTier(bets.PreviousBetIndex());
  params->isProgressiveOn = config_ && !config_->GetActivePoolIds(params->currentBetTier).empty();
  params->isProgressiveMax = config_ && config_->IsMaxTier(params->currentBetTier);
  return params;
}

ProgressiveController::Params ProgressiveController::WithPool(Params params, const std::string& poolId) const {
  params->progressivePoolId = poolId;
  params->isStandalonePool = meta_.IsStandalonePool(poolId);
  return params;
}

TaskHandle ProgressiveController::Raise(ProgressivesEvent event) const {
  return config_ && events_.HasEvent(event) ? events_.DoEvent(event, CreateEventParams()) : TaskHandle();
}

int ProgressiveController::GetBettingTier(int betIndex) const {
  const auto tiers = services_.Get<games::IBetModel>().GetValidBetTiers();
  return betIndex >= 0 && betIndex < std::ssize(tiers) ? tiers[betIndex].bettingTier : 0;
}

GameObject* ProgressiveController::GetCounterGameObjectForPool(std::string_view poolId) const {
  const PoolGameConfig* pool = config_ ? config_->FindPool(poolId) : nullptr;
  if (!pool || pool->counterGameObjectName.empty()) return nullptr;
  return services_.Get<sequencer::ViewLookup>().GetView(pool->counterGameObjectName);
}

GameObject* ProgressiveController::GetNotificationGameObjectForPool(std::string_view poolId) const {
  log_.Info("GetNotificationGameObjectForPool poolId = {}", poolId);
  const PoolGameConfig* pool = config_->FindPool(poolId);
  if (!pool) log_.Error("Please check! No pool config for poolId = {}", poolId);
  if (!pool || pool->notificationGameObjectName.empty()) return nullptr;
  return services_.Get<sequencer::ViewLookup>().GetView(pool->notificationGameObjectName);
}

Task<> ProgressiveController::CoNotify(std::string poolId, ProgressiveWinnerData winner, bool isCurrentPlayer) {
  const Params params = WithPool(CreateEventParams(), poolId);
  params->isAnonymous = winner.isAnonymous;
  params->firstName = winner.firstName;
  params->lastName = winner.lastName;
  params->winAmount = winner.winAmount.ToText();
  log_.Info("OnOtherPlayerWon: poolId = {}", poolId);
  if (auto* social = services_.TryGet<social::ISocialSdkController>(); social && !winner.facebookId.empty()) {
    const auto users = co_await social->CoGetUsers({winner.facebookId});
    // The provider answers "Unknown", without the game, for those whom it doesn't know.
    if (users && !users->empty() && users->front().appInstalled) {
      params->url = users->front().avatarUrl;
      params->name = users->front().name;
      params->firstName = users->front().firstName;
      params->lastName = users->front().lastName;
    }
  }

  const GameObject* notification = GetNotificationGameObjectForPool(poolId);
  if (!notification) co_return log_.Warn("Probably missing NotificationGameObjectName in config file, please check!");
  const Text* text = notification->GetComponentInChildren<Text>(true);
  if (!text) co_return log_.Warn("No textmesh in notification object, please check! poolId = {}", poolId);
  params->notificationObj = services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(text->Object());
  events_.DoEvent(isCurrentPlayer ? JackpotCurrentPlayerWin : JackpotOtherPlayerWin, params);
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ProgressiveViewedOtherWin,
                                                     DescribePool(poolId));
}

analytics::AWSBIEventDetails ProgressiveController::DescribePool(const std::string& poolId) const {
  analytics::AWSBIEventDetails details;
  details.progressiveGameId = GetProgressiveGameId();
  details.progressivePoolsIds = std::vector{poolId};
  services_.Get<analytics::BIEventFacts>().AddConfigDetails(
      details, services_.Get<ISource<sequencer::EventAction>>().Get().actionId);
  return details;
}

void ProgressiveController::LogWin(const std::string& poolId, const Decimal& amount) const {
  analytics::AWSBIEventDetails details = DescribePool(poolId);
  details.chipsUp = amount;
  details.chipBalanceChangeEvent = "pgw";
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ProgressiveWin, details);
}

Task<> ProgressiveController::CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier) const {
  for (const ProgressivesEvent event : {JackpotCelebration, JackpotPostCelebration}) {
    const Params params = WithPool(CreatePlainEventParams(), poolId);
    params->totalWinnings = amount;
    params->winCelebrationTier = tier;
    co_await events_.DoEvent(event, params);
  }
}

}  // namespace velkor::jackpots
