#pragma once

#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/i_loadable.h"
#include "games/forward.h"
#include "games/jackpots/pools/progressive_pool.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::jackpots {

class ProgressiveApiController;

/// Owns the application's jackpot pools: applies the states that replies carry, moves the counters every frame, and
/// refreshes all pools in one request. In a slot the values are those of its bet, elsewhere and on cards those of the
/// highest.
class ProgressivesMetaModel final : public ILoadable {
 public:
  using Dependencies =
      Uses<games::BasicSlotsBetTierState, config::ConfigsMap, CoroutineRunner, EventManager, config::IAssetBundleLoader,
           ui::IMainController, config::Localizer, sequencer::PresetEventActionLoader, ProgressiveApiController, Scene,
           ServerTime, network::StartupReplySteps, player::UnlockablesManager>;

  using WinListener =
      std::function<void(const std::string& poolId, const ProgressiveWinnerData&, bool isCurrentPlayer)>;
  static constexpr int kUpdateRequestBatchSeconds = 60;

  INJECT(ProgressivesMetaModel(Dependencies services, CoroutineRunner& runner, Named<Logger, "OMBRANT"> log));

  Task<> CoLoad() override;

  void UpdateProgressiveState(ProgressivesStateData state);
  /// The member "ProgressivePools" of a reply, which may be missing.
  void UpdateProgressiveState(const Json& pools);
  /// Applies the last state again, after the bet or the screen has changed.
  void ProgressiveDisplayUpdate();
  /// Discards the replies to refreshes until it ends. For a caller that will apply a state that may be older by then.
  Subscription HoldRefresh();

  /// Null, and logged, for an unknown id.
  std::shared_ptr<ProgressivePool> GetProgressivePoolModel(std::string_view id) const;
  /// Null when the last state has none. Valid until the next state.
  const ProgressivePoolStateData* GetProgressivePoolStateData(std::string_view poolId) const;
  bool IsStandalonePool(std::string_view poolId) const;
  /// As the player reads it; empty for an unknown pool. Also moves the pool's counters to that tier.
  std::string GetProgressivePoolDisplayValue(std::string_view poolId, int currentBetTier);
  /// Also covers pools that the server names only later.
  Subscription SetPoolListeners(std::vector<std::string> poolIds, WinListener listener);
  /// The newest first. An empty id stands for all progressive games.
  std::vector<ProgressiveWinnerData> GetRecentWiners(std::string_view progressiveGameId) const;

  std::optional<std::string> GetProgressiveIdForVelkorGame(std::string_view gameId) const;
  /// The id of the `ProgressiveGameConfig` for the game that this action opens; empty when it has none.
  std::string GetProgressiveGameYendraConfigId(std::string_view progressiveId,
                                               const sequencer::EventAction& action) const;

  /// Those of all pools.
  std::vector<config::AssetData> GetAllLobbyWidgetAssetData() const;
  /// A new, inactive counter for each of the game's pools that has a widget. None without an id.
  Task<std::vector<Ref<GameObject>>> CoGetLobbyWidgetInstances(std::optional<std::string> progressiveId);

 private:
  using Pools = std::map<std::string, std::shared_ptr<ProgressivePool>, std::less<>>;

  Task<> CoCacheStartupState(std::shared_ptr<const network::StartUpResponse> reply);
  void StartupProgressiveState();
  ProgressivePool& GetOrAddPool(const std::string& id);
  ProgressivePool& GetOrAddCardPool(const std::string& id);
  std::shared_ptr<ProgressivePool> FindPool(const Pools& pools, std::string_view id) const;
  void InitAddedPool(const std::string& id, ProgressivePool& pool);
  Decimal GetBetMultiplier(int betTier) const;
  void RequestPoolUpdate(const std::string& poolId);
  Task<> CoRequestBatch();
  Task<> CoTick();

  Dependencies services_;
  CoroutineRunner& runner_;
  Logger& log_;
  std::shared_ptr<const ProgressivesMetaConfig> config_;
  Pools pools_;
  Pools cardPools_;  // for the lobby's cards, which can also be seen in a slot
  std::shared_ptr<const ProgressivesStateData> lastState_;
  std::vector<std::string> batchPools_;
  Signal<std::string, ProgressiveWinnerData, bool> someoneWon_;  // any pool
  int holds_ = 0;
  TaskHandle batch_, ticking_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
