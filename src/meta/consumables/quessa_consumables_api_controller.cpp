/*
 * Sends the calls about consumables and passes on what their replies say. It also watches arriving
 * replies for calls that overlapped, and then reads the inventory again after a short delay, since
 * the last reply to arrive may not hold the latest state. Refreshes run in one task scope, where a
 * new one replaces the one before. The cheat controller at the end sends its calls through a
 * single method that first checks whether the build allows them.
 */
#include "meta/consumables/quessa_consumables_api_controller.h"

#include "base/not_supported_exception.h"
#include "base/reflect/fields.h"
#include "framework/config_manager.h"
#include "framework/server_time.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/quessa_signals.h"

namespace velkor::meta {

using network::Request;

namespace {

// Counts the first try too: if all fail, there are two waits of 5 seconds between the three calls.
constexpr int kRefreshAttempts = 3;
constexpr double kRefreshRetrySeconds = 5;

}  // namespace

static void Describe(Fields& f, ActiveGlobalBoost& b) {
  f("BoostDefinitionId", b.boostDefinitionId)("EndDate", b.endDate);
}

void Describe(Fields& f, QuessaResponse& r) {
  f("Common", r.common)("ActiveGlobalBoosts", r.activeGlobalBoosts)("TriggeredConsumable", r.triggeredConsumable);
}

QuessaConsumablesApiController::QuessaConsumablesApiController(network::ApiDependencies& api,
                                                               QuessaConsumablesModel& consumables,
                                                               QuessaSignals& signals, const ServerTime& time,
                                                               CoroutineRunner& runner)
    : ApiController(api, api.endPoints.consumables),
      consumables_(consumables),
      signals_(signals),
      time_(time),
      refreshing_(runner) {
  // The listeners use this object, and subscriptions_ is its last member so that it is destroyed
  // before the others.
  subscriptions_ += api.common.At(network::CommonStep::Countables)
                        .AddListener(std::bind_front(&QuessaConsumablesApiController::NoteReply, this));
  // A retried call has a new request time, but may be answered with its first reply.
  subscriptions_ += api.common.BalancesInDoubtSignal().AddListener([this](bool) {
    // With no consumables known there is nothing to correct, so no call is made.
    if (!consumables_.Countables().GetAll().IsEmpty()) RefreshSoon();
  });
}

QuessaConsumablesApiController::Call QuessaConsumablesApiController::GetInventory() {
  return Send<QuessaResponse>(Background, MayBeEmpty, Request::Get(GetPath()), {}, [this](QuessaResponse& reply) {
    // An empty list is passed on as well, which tells listeners that the last boost has ended.
    globalBoosts_.Dispatch(reply.activeGlobalBoosts);
    return network::ApiCallbackResult::Ok;
  });
}

QuessaConsumablesApiController::Call QuessaConsumablesApiController::TriggerConsumable(std::string_view consumableId) {
  return Send<QuessaResponse>(Interactive, NeverEmpty, Request::Post(GetPath(consumableId, "trigger")));
}

// Takes the id by value because a coroutine outlives the call: a view could dangle once it is
// suspended.
Task<bool> QuessaConsumablesApiController::CoSetPaused(std::string consumableItemId, bool isPaused) {
  const auto reply = co_await Send<QuessaResponse>(
      Background, MayBeEmpty, Request::Post(GetPath("item", consumableItemId, isPaused ? "pause" : "unpause")));
  // The request time lets the model ignore this item if a later request has already reported its
  // consumable.
  if (reply && reply->triggeredConsumable)
    consumables_.UpdateTriggeredItem(*reply->triggeredConsumable, reply.requestTime);
  if (reply && !reply->common) co_await GetInventory();  // which tells what an empty reply leaves out
  // Tells of the pause or resume alone; a failed inventory read after it doesn't change the
  // result.
  co_return bool(reply);
}

void QuessaConsumablesApiController::NoteReply(const network::CommonResponseBlock& common, DateTime requestTime) {
  // The start-up reply comes before the server's time is known.
  if (!common.consumables || common.consumables->inventory.IsEmpty() || requestTime == DateTime()) return;
  // The exchange stores this arrival and yields the previous one. A request sent before the
  // previous reply arrived means that the two calls overlapped. Say A is sent at second 0 and B at
  // 1, and their replies arrive at 2 and 3: for B, 1 < 2, so the inventory is read again. Had B
  // been sent at 4, nothing would follow.
  if (requestTime < std::exchange(lastArrival_, time_.GetServerTime())) RefreshSoon();
}

void QuessaConsumablesApiController::Refresh() {
  refreshing_.StopAll();
  refreshing_.Start(CoRefresh(0));
}

void QuessaConsumablesApiController::RefreshSoon() {
  // Stopping the waiting task restarts the delay, so several triggers within a second lead to one
  // read.
  refreshing_.StopAll();
  refreshing_.Start(CoRefresh(1));
}

Task<> QuessaConsumablesApiController::CoRefresh(double delay) {
  if (delay > 0) co_await RealSeconds(delay);
  for (int attempt = 0; attempt < kRefreshAttempts; ++attempt) {
    if (attempt > 0) co_await RealSeconds(kRefreshRetrySeconds);
    const auto reply = co_await GetInventory();
    // Dispatched only for reads made by this loop; a direct GetInventory doesn't raise it.
    if (reply) co_return signals_.consumablesUpdateCounter.Dispatch();
    if (reply.status == 404) co_return;  // a server without boosters
  }
}

QuessaCheatApiController::Call QuessaCheatApiController::AddConsumableAmount(std::string_view consumableId,
                                                                             int amount) {
  return Post(GetPath("cheat"), Json::Object({{"ConsumableInitializerId", consumableId}, {"Amount", amount}}));
}

QuessaCheatApiController::Call QuessaCheatApiController::ConsumeBoost(std::string_view boostDefinitionId,
                                                                      const Decimal& originalValue,
                                                                      network::MetaCurrencyTypes currencyType) {
  return Post(GetPath("cheat", "action"), Json::Object({{"BoostDefinitionId", boostDefinitionId},
                                                        {"OriginalValue", originalValue},
                                                        {"CurrencyType", EnumName(currencyType)}}));
}

QuessaCheatApiController::Call QuessaCheatApiController::SetCounterDelta(std::string_view counterId, int delta) {
  // This controller is set up with the consumables' end point, so the path for counters is put
  // together from their own.
  return Post(Api().endPoints.counters + "/cheat", Json::Object({{"CounterId", counterId}, {"Delta", delta}}));
}

QuessaCheatApiController::Call QuessaCheatApiController::Post(std::string path, const Json& body) {
  // Thrown before anything is sent.
  if (!config_.Config().hasCheats) throw NotSupportedException("This build has no cheats.");
  return Send<QuessaResponse>(Interactive, MayBeEmpty, Request::Post(std::move(path), body));
}

}  // namespace velkor::meta
