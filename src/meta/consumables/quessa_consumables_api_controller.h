#pragma once

#include "base/async/task_loop.h"
#include "meta/forward.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// A boost that runs for all players.
struct ActiveGlobalBoost {
  std::string boostDefinitionId;
  std::optional<DateTime> endDate;
};

/// The reply to any call about consumables or counters.
struct QuessaResponse {
  std::optional<network::CommonResponseBlock> common;
  std::vector<ActiveGlobalBoost> activeGlobalBoosts;               // with the inventory
  std::optional<network::TriggeredItemModel> triggeredConsumable;  // after a pause or a resume
};
void Describe(Fields& f, QuessaResponse& r);

/// Reads the inventory, and triggers, pauses and resumes consumables.
///
/// It also reads the inventory by itself after calls were in flight together: neither the order of their requests nor
/// that of their replies tells which one the server handled last.
class QuessaConsumablesApiController : public network::ApiController {
 public:
  using Call = network::ApiCall<QuessaResponse>;

  INJECT(QuessaConsumablesApiController(network::ApiDependencies& api, QuessaConsumablesModel& consumables,
                                        QuessaSignals& signals, const ServerTime& time, CoroutineRunner& runner));

  Call GetInventory();
  /// Reads it, and tries twice more if that fails.
  void Refresh();
  Call TriggerConsumable(std::string_view consumableId);
  /// False when the request failed.
  Task<bool> CoSetPaused(std::string consumableItemId, bool isPaused);

  /// With every inventory.
  ReadOnlySignal<const std::vector<ActiveGlobalBoost>&>& GlobalBoostsSignal() { return globalBoosts_; }

 private:
  void NoteReply(const network::CommonResponseBlock& common, DateTime requestTime);
  void RefreshSoon();
  Task<> CoRefresh(double delay);

  QuessaConsumablesModel& consumables_;
  QuessaSignals& signals_;
  const ServerTime& time_;
  DateTime lastArrival_;  // of a reply that listed consumables
  Signal<const std::vector<ActiveGlobalBoost>&> globalBoosts_;
  TaskScope refreshing_;
  Subscriptions subscriptions_;
};

/// For developers: changes consumables and counters on the server. Throws in builds without cheats.
class QuessaCheatApiController : public network::ApiController {
 public:
  using Call = network::ApiCall<QuessaResponse>;

  INJECT(QuessaCheatApiController(network::ApiDependencies& api, ConfigManager& config))
      : ApiController(api, api.endPoints.consumables), config_(config) {}

  Call AddConsumableAmount(std::string_view consumableId, int amount);
  Call ConsumeBoost(std::string_view boostDefinitionId, const Decimal& originalValue,
                    network::MetaCurrencyTypes currencyType);
  Call SetCounterDelta(std::string_view counterId, int delta);

 private:
  Call Post(std::string path, const Json& body);

  ConfigManager& config_;
};

}  // namespace velkor::meta
