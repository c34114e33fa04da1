/*
 * Keeps the latest jackpot state from the server and turns it into counters at the right bet.
 * States come with the startup reply, from callers and from the batched refresh; each replaces
 * lastState_, and ProgressiveDisplayUpdate spreads it over the main pools and the separate card
 * pools. The startup state is only cached at first and reaches the pools when the initial load
 * completes. Config and states may arrive in either order, so pools are set up both when they are
 * added and when the config loads. Frame ticks move the counters, and a main pool that nears its
 * upper bound asks for the next refresh.
 */
#include "games/jackpots/pools/progressives_meta_model.h"

#include "base/async/wait_at_most.h"
#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "config/configs_map.h"
#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/context/game_kinds.h"
#include "games/jackpots/pools/progressive_api_controller.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/navigation/i_main_controller.h"

#include <cmath>

namespace velkor::jackpots {

namespace {

// Compares by the loader's enum name, since actions carry their system type as text. A null
// action, with no current screen, counts as outside a slot.
bool IsSlot(const sequencer::EventAction* action) {
  return action && action->systemType == EnumName(games::GameLoaderType::BasicSlots);
}

}  // namespace

ProgressivesMetaModel::ProgressivesMetaModel(Dependencies services, CoroutineRunner& runner,
                                             Named<Logger, "OMBRANT"> log)
    : services_(services), runner_(runner), log_(log), tasks_(runner) {
  services.Get<config::ConfigsMap>().PreloadConfigWithKey(config::ConfigKeys::ProgressivesClientMeta);
  subscriptions_ += services.Get<network::StartupReplySteps>().progressivePools.AddListener(
      [this](const std::shared_ptr<const network::StartUpResponse>& reply) {
        constexpr double kLongestWait = 3;  // the start goes on with the amounts of its own reply
        // The caching runs as a task of its own and the startup step only waits for it, so the
        // limit bounds the wait and not the request itself.
        const TaskHandle caching = tasks_.Start(CoCacheStartupState(reply));
        return tasks_.Start(CoWaitAtMost(services_.Get<CoroutineRunner>(), caching, kLongestWait));
      });
  // By now the reply has been cached, so this is the first point at which pools are made from it.
  subscriptions_ +=
      services.Get<EventManager>().initialLoadCompleteSignal.AddListener([this] { StartupProgressiveState(); });
  subscriptions_ += services.Get<games::BasicSlotsBetTierState>().stateUpdatedSignal.AddListener(
      [this] { ProgressiveDisplayUpdate(); });
}

Task<> ProgressivesMetaModel::CoLoad() {
  const auto config = co_await services_.Get<config::ConfigsMap>().GetYendraConfig<ProgressivesMetaConfig>(
      config::ConfigKeys::ProgressivesClientMeta);
  if (!config) co_return;
  config_ = config;
  // Pools that were added before the config came were left without settings by InitAddedPool, so
  // they get them here.
  for (const auto* pools : {&pools_, &cardPools_}) {
    for (const auto& [id, pool] : *pools) InitAddedPool(id, *pool);
  }
}

Task<> ProgressivesMetaModel::CoCacheStartupState(std::shared_ptr<const network::StartUpResponse> reply) {
  std::optional<ProgressivesStateData> state = ReadProgressivesState(reply->progressivePools);
  if (!state) co_return;
  std::vector<std::string> ids;
  for (const auto& [id, record] : *state) ids.push_back(id);
  // Stored before the request, so that a slow or failed one still leaves the amounts of the reply
  // to start with.
  lastState_ = std::make_shared<ProgressivesStateData>(std::move(*state));
  auto newer = co_await services_.Get<ProgressiveApiController>().CoGetProgressivePoolsState(std::move(ids));
  if (newer) lastState_ = std::make_shared<ProgressivesStateData>(std::move(*newer));
}

// Makes the main pools before the first display update, because inside a slot that update looks
// pools up without adding them. Each id also joins the refresh list, so the first refresh covers
// all these pools and not just the one that asked for it.
void ProgressivesMetaModel::StartupProgressiveState() {
  if (!lastState_) return;
  for (const auto& [id, record] : *lastState_) {
    GetOrAddPool(id);
    AddDistinct(batchPools_, id);
  }
  ProgressiveDisplayUpdate();
}

void ProgressivesMetaModel::UpdateProgressiveState(ProgressivesStateData state) {
  // A new object rather than a change in place: a display update that is still running keeps the
  // old state alive through its own pointer.
  lastState_ = std::make_shared<ProgressivesStateData>(std::move(state));
  ProgressiveDisplayUpdate();
}

void ProgressivesMetaModel::UpdateProgressiveState(const Json& pools) {
  if (std::optional<ProgressivesStateData> state = ReadProgressivesState(pools))
    UpdateProgressiveState(*std::move(state));
}

void ProgressivesMetaModel::ProgressiveDisplayUpdate() {
  const auto state = lastState_;  // a listener may replace it
  const auto& tiers = services_.Get<player::UnlockablesManager>().GetBettingTiers();
  // The maximum below needs at least one tier; without tiers nothing is updated until the next
  // call.
  if (!state || tiers.empty()) return;
  // Taken by credits and not by the last place in the list: tiers of 10, 200 and 50 give 200.
  const Decimal highestBet = std::ranges::max(tiers, {}, &player::BettingTierConfig::lineBetCredits).lineBetCredits;
  const bool isInSlot = IsSlot(services_.Get<ui::IMainController>().GetCurrentAction());
  const int tier = services_.Get<games::BasicSlotsBetTierState>().currentBetTier;
  for (const auto& [id, record] : *state) {
    // Cards show the highest bet on any screen, which is why they have pools of their own: in a
    // slot the main pool of the same id follows the current tier.
    GetOrAddCardPool(id).UpdatePoolData(record, highestBet);
    if (!isInSlot) {
      GetOrAddPool(id).UpdatePoolData(record, highestBet);
    } else if (const auto pool = GetProgressivePoolModel(id)) {
      pool->UpdateAndGetProgressivePoolValueByBetTiers(record, tier, GetBetMultiplier(tier));
      pool->UpdateAndProcessWinners(record);
    }
  }
}

// Counts instead of setting a flag, so that holds may overlap: with two of them, refreshes apply
// again only when both have ended. The returned subscription refers to this model and must not
// outlive it.
Subscription ProgressivesMetaModel::HoldRefresh() {
  ++holds_;
  return Subscription([this] { --holds_; });
}

// The credits of the tier with this number, found by number and not by index. With tier 1 at 10
// and tier 2 at 50, tier 2 gives 50; an unknown tier gives a default Decimal.
Decimal ProgressivesMetaModel::GetBetMultiplier(int betTier) const {
  const auto& tiers = services_.Get<player::UnlockablesManager>().GetBettingTiers();
  const auto tier = std::ranges::find(tiers, betTier, &player::BettingTierConfig::bettingTier);
  return tier == tiers.end() ? Decimal() : tier->lineBetCredits;
}

ProgressivePool& ProgressivesMetaModel::GetOrAddPool(const std::string& id) {
  // The reference stays good while other pools are added, because map nodes do not move.
  std::shared_ptr<ProgressivePool>& pool = pools_[id];
  if (pool) return *pool;
  pool = std::make_shared<ProgressivePool>(id, services_.Get<ServerTime>(), log_);
  // Connected once, when the pool is made, and kept until the model goes, since pools are not
  // removed.
  subscriptions_ +=
      pool->NearUpperBoundSignal().AddListener([this](const std::string& poolId) { RequestPoolUpdate(poolId); });
  subscriptions_ += pool->SomeoneWonSignal().AddListener([this](const auto&... win) { someoneWon_.Dispatch(win...); });
  InitAddedPool(id, *pool);
  // One loop serves both maps, so it starts with the first main pool and later pools simply join
  // it.
  if (!ticking_.IsRunning()) ticking_ = tasks_.Start(CoTick());
  return *pool;
}

// Card pools get no listeners: the main pool of the same id already asks for refreshes and reports
// wins, and a second source would report each win twice. They do not start the ticking either and
// move once a main pool has.
ProgressivePool& ProgressivesMetaModel::GetOrAddCardPool(const std::string& id) {
  std::shared_ptr<ProgressivePool>& pool = cardPools_[id];
  if (pool) return *pool;
  pool = std::make_shared<ProgressivePool>(id, services_.Get<ServerTime>(), log_);
  InitAddedPool(id, *pool);
  return *pool;
}

void ProgressivesMetaModel::InitAddedPool(const std::string& id, ProgressivePool& pool) {
  // Not an error: CoLoad comes back to the pools that were added before the config.
  if (!config_) return;
  if (const PoolConfig* settings = config_->FindPool(id)) return pool.InitFromConfig(*settings);
  log_.Error("Cannot find progressive pool meta config with id: {}", id);
}

Task<> ProgressivesMetaModel::CoTick() {
  for (;;) {
    co_await NextFrame();
    // Unscaled time keeps the counters going at real speed when the game's time is slowed. It is
    // rounded to whole microseconds to stay an exact decimal: a frame of 0.0166667 s becomes 16667
    // units, which is 0.016667.
    const Decimal deltaTime = Decimal::FromUnits(std::llround(runner_.Loop().Clock().UnscaledDeltaTime() * 1e6), 6);
    for (const auto* pools : {&pools_, &cardPools_}) {
      for (const auto& [id, pool] : *pools) pool->Tick(deltaTime);
    }
  }
}

// While a batch is running, a request only adds its id. If pool A asks at 0 s and pool B at 20 s,
// one request at 60 s names both. Ids stay in the list afterwards, so later refreshes cover them
// too.
void ProgressivesMetaModel::RequestPoolUpdate(const std::string& poolId) {
  AddDistinct(batchPools_, poolId);
  if (!batch_.IsRunning()) batch_ = tasks_.Start(CoRequestBatch());
}

Task<> ProgressivesMetaModel::CoRequestBatch() {
  co_await RealSeconds(kUpdateRequestBatchSeconds);
  // The list is read after the delay, which is what lets ids that came during it take part.
  auto state = co_await services_.Get<ProgressiveApiController>().CoGetProgressivePoolsState(batchPools_);
  // Holds are checked when the reply is in, so one that began after the request was sent still
  // discards it.
  if (state && holds_ == 0) UpdateProgressiveState(*std::move(state));
}

std::shared_ptr<ProgressivePool> ProgressivesMetaModel::GetProgressivePoolModel(std::string_view id) const {
  return FindPool(pools_, id);
}

// The map compares transparently, so the view is looked up without making a string.
std::shared_ptr<ProgressivePool> ProgressivesMetaModel::FindPool(const Pools& pools, std::string_view id) const {
  if (const auto pool = pools.find(id); pool != pools.end()) return pool->second;
  log_.Error("Try to get a non-existent progressive pool with id {}", id);
  return nullptr;
}

const ProgressivePoolStateData* ProgressivesMetaModel::GetProgressivePoolStateData(std::string_view poolId) const {
  return lastState_ ? lastState_->Find(poolId) : nullptr;
}

bool ProgressivesMetaModel::IsStandalonePool(std::string_view poolId) const {
  const ProgressivePoolStateData* record = GetProgressivePoolStateData(poolId);
  return record && record->isStandalonePool;
}

std::string ProgressivesMetaModel::GetProgressivePoolDisplayValue(std::string_view poolId, int currentBetTier) {
  const ProgressivePoolStateData* record = GetProgressivePoolStateData(poolId);
  // Without a record the pool is not even looked up, which keeps ids that the server has not named
  // out of the error log.
  const auto pool = record ? GetProgressivePoolModel(poolId) : nullptr;
  if (!pool) return {};
  const Decimal value =
      pool->UpdateAndGetProgressivePoolValueByBetTiers(*record, currentBetTier, GetBetMultiplier(currentBetTier));
  return ProgressivePoolCounterView::TranslateAmount(services_.Get<config::Localizer>(), value);
}

Subscription ProgressivesMetaModel::SetPoolListeners(std::vector<std::string> poolIds, WinListener listener) {
  // Listens to the signal that all main pools share and filters by id, so a pool need not exist
  // when the listener is added.
  return someoneWon_.AddListener([poolIds = std::move(poolIds), listener = std::move(listener)](
                                     const std::string& id, const ProgressiveWinnerData& winner, bool isCurrentPlayer) {
    if (Contains(poolIds, id)) listener(id, winner, isCurrentPlayer);
  });
}

std::vector<ProgressiveWinnerData> ProgressivesMetaModel::GetRecentWiners(std::string_view progressiveGameId) const {
  std::vector<ProgressiveWinnerData> winners;
  if (!config_) return winners;
  for (const GameMetaConfig& game : config_->progressiveGames) {
    if (!progressiveGameId.empty() && game.progressiveGameId != progressiveGameId) continue;
    for (const std::string& id : game.progressivePools) {
      // Searched directly and not through FindPool, since a configured pool that no state has
      // named yet is normal here and should not be logged.
      const auto pool = pools_.find(id);
      if (pool != pools_.end()) std::ranges::copy(pool->second->RecentWinners(), std::back_inserter(winners));
    }
  }
  // Sorted from oldest to newest and then turned round: days 3, 1, 2 become 1, 2, 3 and then 3, 2,
  // 1. Wins with equal dates end up in the reverse of the order they were gathered in.
  StableSortBy(winners, &ProgressiveWinnerData::createdDate);
  std::ranges::reverse(winners);
  return winners;
}

std::optional<std::string> ProgressivesMetaModel::GetProgressiveIdForVelkorGame(std::string_view gameId) const {
  if (!config_) return std::nullopt;
  const auto mapping = std::ranges::find(config_->gameMappings, gameId, &ProgressivesMetaConfig::Mapping::gameId);
  return mapping == config_->gameMappings.end() ? std::nullopt : std::optional(mapping->progressiveGameId);
}

std::string ProgressivesMetaModel::GetProgressiveGameYendraConfigId(std::string_view progressiveId,
                                                                    const sequencer::EventAction& action) const {
  const GameMetaConfig* game = config_ ? config_->FindGame(progressiveId) : nullptr;
  if (!game) {
    log_.Error("Cannot find Progressive Game for Progressive Id '{}'.", progressiveId);
    return {};
  }
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  // The first binding that matches wins, so their order in the config matters. The game's general
  // config id is the fallback for slots alone; other actions without a binding get an empty id.
  for (const EventActionClientBinding& binding : game->clientConfigBindings) {
    if (action.Matches(presets.CreateEventAction(binding.eventAction), true)) return binding.clientConfigId;
  }
  return IsSlot(&action) ? game->clientConfigId : "";
}

std::vector<config::AssetData> ProgressivesMetaModel::GetAllLobbyWidgetAssetData() const {
  std::vector<config::AssetData> assets;
  if (!config_) return assets;
  for (const PoolConfig& pool : config_->progressivePools) {
    if (pool.lobbyWidget && !pool.lobbyWidget->lobbyWidgetAsset.asset.empty())
      assets.push_back(pool.lobbyWidget->lobbyWidgetAsset);
  }
  return assets;
}

Task<std::vector<Ref<GameObject>>> ProgressivesMetaModel::CoGetLobbyWidgetInstances(
    std::optional<std::string> progressiveId) {
  // Held for the whole coroutine: the game and pool pointers below point into it, and CoLoad may
  // replace config_ during an await.
  const auto config = config_;
  const GameMetaConfig* game = config && progressiveId ? config->FindGame(*progressiveId) : nullptr;
  if (!game) co_return {};

  // All templates first: a caller that goes meanwhile leaves no object behind.
  std::vector<std::pair<const PoolConfig*, Shared<Template>>> loaded;
  for (const std::string& id : game->progressivePools) {
    const PoolConfig* pool = config->FindPool(id);
    if (!pool) log_.Error("No pool found in ProgressivesMetaConfig.ProgressivePools, plase check the config!");
    // A pool without a widget is left out silently, while an unknown id has been logged above;
    // neither stops the others.
    if (!pool || !pool->lobbyWidget || pool->lobbyWidget->lobbyWidgetAsset.asset.empty()) continue;
    const config::AssetData& asset = pool->lobbyWidget->lobbyWidgetAsset;
    if (Shared<Template> prefab =
            co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(asset)) {
      loaded.emplace_back(pool, std::move(prefab));
    } else {
      log_.Error("Prefab not found in ProgressivesMetaConfig! ({}{})", asset.bundle, asset.asset);
    }
  }

  std::vector<Ref<GameObject>> widgets;
  for (const auto& [pool, prefab] : loaded) {
    // There is no await from here on, so the widgets are made in one go. They stay inactive while
    // position, scale and pool are set.
    GameObject& widget = services_.Get<Scene>().InstantiateInactive(*prefab, nullptr, &services_.Container());
    widget.SetPosition(widget.Position() + pool->lobbyWidget->lobbyWidgetOffset);
    widget.SetLocalScale(pool->lobbyWidget->lobbyWidgetScale);
    // The card pool, so the widget shows the highest bet. The lookup gives null, and logs it, when
    // no state has named the pool yet.
    widget.GetOrAddComponent<ProgressivePoolCounterView>().SetPool(FindPool(cardPools_, pool->progressivePoolId));
    widgets.emplace_back(widget);
  }
  co_return widgets;
}

}  // namespace velkor::jackpots
