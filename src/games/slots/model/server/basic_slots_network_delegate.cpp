/*
 * Builds the requests of a slot from the bet at that moment and the pending cheats, and passes
 * them to the API controller under the slot's game id. A spin with a cheat of either kind takes
 * the custom call, another spin the normal one; a tumble carries the bet alone.
 */
#include "games/slots/model/server/basic_slots_network_delegate.h"

#include "games/core/i_bet_model.h"
#include "games/core/server_game_id.h"
#include "social/partner/i_brask_event_tracker.h"

namespace velkor::slots {
namespace {

std::optional<std::string> TakeCheat(games::GameCheatResolver* resolver) {
  if (!resolver) return std::nullopt;
  // Copied first, because the next call may clear it.
  std::optional<std::string> cheat = resolver->upcomingCheat;
  resolver->TryClearCheat();
  return cheat;
}

}  // namespace

BetTriple BasicSlotsNetworkDelegate::GetBet() const {
  return {bets_.TotalBet(), bets_.CostToPlay(), bets_.BetMultiplier()};
}

auto BasicSlotsNetworkDelegate::RequestSpin() -> Call<BasicSlotsSpin> {
  // Both cheats are taken at once, so that a single custom spin carries both. A spin cost of zero
  // marks the request as unpaid.
  const SpinRequest request{.clp = GetBet(),
                            .cheat = TakeCheat(cheats_),
                            .jackpotCheat = TakeCheat(jackpotCheats_),
                            .isPaid = bets_.GetSpinCost().Sign() > 0};
  if (request.HasCheat()) co_return co_await api_.DoCustomSpin(gameId_.Get(), request);
  co_return co_await api_.DoSpin(gameId_.Get(), request);
}

auto BasicSlotsNetworkDelegate::RequestTumble() -> Call<BasicSlotsTumble> {
  co_return co_await api_.DoTumble(gameId_.Get(), {.clp = GetBet()});
}

auto BasicSlotsNetworkDelegate::RequestState() -> Call<BasicSlotsState> {
  // Logged before the outcome is known, so a load that fails counts as a start as well.
  partner_.LogSlotsGameStarted(gameId_.Get());
  co_return co_await api_.GetState(gameId_.Get());
}

}  // namespace velkor::slots
