/*
 * Sends a slot's spins, tumbles and state requests to the game server and returns the typed
 * replies. Both kinds of spin go through `CoSpin` and differ only in the path; it compares the
 * balance in the reply with the one the player had, for the log alone. Tumbles and the state are
 * sent without that comparison.
 */
#include "games/slots/model/server/basic_slots_api_controller.h"

#include "base/log/static_logger.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

using network::Request;

auto BasicSlotsApiController::DoSpin(std::string gameId, SpinRequest request) -> Call<BasicSlotsSpin> {
  co_return co_await CoSpin(GetPath(gameId, "spin"), std::move(request));
}

auto BasicSlotsApiController::DoCustomSpin(std::string gameId, SpinRequest request) -> Call<BasicSlotsSpin> {
  co_return co_await CoSpin(GetPath(gameId, "cheat"), std::move(request));
}

/// The game shows whatever wallet the server tells. The log says when a player would take it for a mistake.
auto BasicSlotsApiController::CoSpin(std::string path, SpinRequest request) -> Call<BasicSlotsSpin> {
  // Copied before the wait, since the balance may change while the request is under way.
  const Decimal chips = player_.CreditsBalance();  // the bet is paid
  auto reply = co_await Send<BasicSlotsSpin>(Essential, request.isPaid ? Result : NeverEmpty,
                                             Request::Post(path, request.ToJson()));
  // A failed call goes back as it is, before anything reads its value.
  if (!reply) co_return reply;
  // The checks run from the outside in, as each level may be absent; negative credits count as
  // absent too.
  if (!reply->common || !reply->common->balances || reply->common->balances->credits < 0) {
    QvLog::LogWarning("The reply to {} has no Credits, so the wallet stays as it was.", path);
  } else if (const Decimal& left = reply->common->balances->credits; left < chips) {
    // If the player had 500 after the bet, a reply of 450 is logged, while 500 or more passes
    // silently.
    QvLog::LogWarning("The reply to {} leaves {} chips, though the player had {} after paying the bet.", path, left,
                      chips);
  }
  co_return reply;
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
