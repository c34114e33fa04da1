#include "player/balances_api_controller.h"

#include "network/startup_api_controller.h"
#include "player/player_progress_manager.h"

namespace velkor::player {

using network::ApiCallbackResult;
using network::Balances;
using network::Request;

namespace {
constexpr double kSecondsBetweenAttempts = 10;
}  // namespace

BalancesApiController::BalancesApiController(network::ApiDependencies& api, PlayerProgressManager& player,
                                             Lazy<network::StartupApiController> state, CoroutineRunner& runner)
    : ApiController(api, api.endPoints.balances),
      player_(player),
      state_(state),
      doubts_(api.common.BalancesInDoubtSignal().AddListener([this](bool isShown) { Verify(isShown); })),
      tasks_(runner) {}

TaskHandle BalancesApiController::GetBalances() {
  return Send<Balances>(Interactive, NeverEmpty, Request::Get(GetPath()), {.showsNotice = false},
                        [this, version = Api().common.BalancesVersion()](Balances& balances) {
                          player_.UpdateBalances(balances);
                          Api().common.NoteBalances(version);
                          refreshed_.Dispatch();
                          return ApiCallbackResult::Ok;
                        })
      .Detach();
}

void BalancesApiController::Verify(bool isShown) {
  verifying_.Stop();
  // Replies to earlier calls, which may still come, put them in doubt again.
  Api().common.NoteBalances(Api().common.BalancesVersion());
  verifying_ = tasks_.Start(CoVerify(isShown));
}

Task<> BalancesApiController::CoVerify(bool isShown) {
  const uint32_t version = Api().common.BalancesVersion();
  const auto accept = [this, version](Balances& balances) {
    // A reply that came meanwhile began after the overlap, or has restarted this task.
    if (version == Api().common.BalancesVersion()) player_.UpdateBalances(balances);
    return ApiCallbackResult::Ok;
  };
  for (;;) {
    const auto reply = co_await Send<Balances>(Background, NeverEmpty, Request::Get(GetPath()), {}, accept);
    // A server without this call tells them with the player's whole state.
    if (reply || (reply.status == 404 && co_await state_->CoStartup(Background))) {
      if (isShown) refreshed_.Dispatch();
      co_return;
    }
    co_await RealSeconds(kSecondsBetweenAttempts);
    if (version != Api().common.BalancesVersion()) co_return;  // another reply has brought them
  }
}

}  // namespace velkor::player
