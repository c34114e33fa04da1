#include "games/slots/model/server/basic_slots_api_controller.h"

namespace velkor::slots {

using network::Request;

auto BasicSlotsApiController::DoSpin(std::string gameId, SpinRequest request) -> Call<BasicSlotsSpin> {
  co_return co_await Send<BasicSlotsSpin>(Essential, request.isPaid ? Result : NeverEmpty,
                                          Request::Post(GetPath(gameId, "spin"), request.ToJson()));
}

auto BasicSlotsApiController::DoCustomSpin(std::string gameId, SpinRequest request) -> Call<BasicSlotsSpin> {
  co_return co_await Send<BasicSlotsSpin>(Essential, request.isPaid ? Result : NeverEmpty,
                                          Request::Post(GetPath(gameId, "cheat"), request.ToJson()));
}

auto BasicSlotsApiController::DoTumble(std::string gameId, TumbleRequest request) -> Call<BasicSlotsTumble> {
  co_return co_await Send<BasicSlotsTumble>(Essential, NeverEmpty,
                                            Request::Post(GetPath(gameId, "tumble"), request.ToJson()));
}

auto BasicSlotsApiController::GetState(std::string gameId) -> Call<BasicSlotsState> {
  co_return co_await Send<BasicSlotsState>(Interactive, NeverEmpty, Request::Get(GetPath(gameId, "state")),
                                           {.showsNotice = false});
}

}  // namespace velkor::slots
