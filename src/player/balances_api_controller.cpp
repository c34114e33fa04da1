#include "player/balances_api_controller.h"

#include "network/startup_api_controller.h"
#include "player/player_progress_manager.h"

#include <utility>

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

void BalancesApiController::Verify(bool isShown) {
  isShown_ |= isShown;
  verifying_.Stop();
  // Replies to earlier calls, which may still come, put them in doubt again.
  Api().common.NoteBalances(Api().common.BalancesVersion());
  verifying_ = tasks_.Start(CoVerify());
}

Task<> BalancesApiController::CoVerify() {
  for (;;) {
    const uint32_t version = Api().common.BalancesVersion();
    bool areNewest = false;
    // A reply that came meanwhile has newer ones, but may leave out those that its call hasn't changed.
    const auto accept = [&](Balances& balances) {
      areNewest = version == Api().common.BalancesVersion();
      if (areNewest) player_.UpdateBalances(balances);
      return ApiCallbackResult::Ok;
    };
    const auto reply = co_await Send<Balances>(Background, NeverEmpty, Request::Get(GetPath()), {}, accept);
    // A server without this call tells them with the player's whole state.
    if (areNewest || (reply.status >= 400 && co_await state_->CoStartup(Background))) {
      if (std::exchange(isShown_, false)) refreshed_.Dispatch();
      co_return;
    }
    if (!reply) co_await RealSeconds(kSecondsBetweenAttempts);
  }
}

}  // namespace velkor::player
