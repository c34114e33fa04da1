#pragma once

#include "games/core/game_cheat_resolver.h"
#include "games/forward.h"
#include "games/slots/model/server/basic_slots_api_controller.h"

namespace velkor::slots {

/// The cheat for a slot's jackpots. Like the slot's own, it is bound in developer builds only.
class JackpotCheatResolver final : public games::GameCheatResolver {};

/// Makes the requests of this context's slot, with the current bet and any pending cheats.
class BasicSlotsNetworkDelegate {
 public:
  template <class T>
  using Call = IBasicSlotsApiController::Call<T>;

  INJECT(BasicSlotsNetworkDelegate(IBasicSlotsApiController& api, const games::ServerGameId& gameId,
                                   const games::IBetModel& bets, social::IBraskEventTracker& partner,
                                   games::GameCheatResolver* cheats, JackpotCheatResolver* jackpotCheats))
      : api_(api), gameId_(gameId), bets_(bets), partner_(partner), cheats_(cheats), jackpotCheats_(jackpotCheats) {}

  Call<BasicSlotsSpin> RequestSpin();
  Call<BasicSlotsTumble> RequestTumble();
  Call<BasicSlotsState> RequestState();

 private:
  BetTriple GetBet() const;

  IBasicSlotsApiController& api_;
  const games::ServerGameId& gameId_;
  const games::IBetModel& bets_;
  social::IBraskEventTracker& partner_;
  games::GameCheatResolver* cheats_;
  JackpotCheatResolver* jackpotCheats_;
};

}  // namespace velkor::slots
