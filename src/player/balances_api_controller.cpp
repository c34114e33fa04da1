#include "player/balances_api_controller.h"

#include "player/player_progress_manager.h"

namespace velkor::player {

using network::ApiCallbackResult;
using network::Balances;
using network::Request;

BalancesApiController::BalancesApiController(network::ApiServices& api, PlayerProgressManager& player)
    : ApiController(api, api.endPoints.balances),
      player_(player),
      doubts_(api.common.BalancesInDoubtSignal().AddListener([this] { Verify(); })) {}

TaskHandle BalancesApiController::GetBalances() {
  return Send<Balances>(Interactive, Request::Get(GetPath()), {.showsNotice = false},
                        [this, version = Api().common.BalancesVersion()](Balances& balances) {
                          player_.UpdateBalances(balances);
                          Api().common.NoteBalances(version);
                          refreshed_.Dispatch();
                          return ApiCallbackResult::Ok;
                        })
      .Detach();
}

/// If this fails, the next reply brings balances anyway.
void BalancesApiController::Verify() {
  verifying_.Stop();
  // Replies to earlier calls, which may still come, put them in doubt again.
  Api().common.NoteBalances(Api().common.BalancesVersion());
  verifying_ = Send<Balances>(Background, Request::Get(GetPath()), {},
                              [this, version = Api().common.BalancesVersion()](Balances& balances) {
                                // A reply that came meanwhile began after the overlap, or has restarted this call.
                                if (version == Api().common.BalancesVersion()) player_.UpdateBalances(balances);
                                return ApiCallbackResult::Ok;
                              })
                   .Detach();
}

}  // namespace velkor::player
