/*
 * Puts the calls that decide a slot's outcomes behind an interface, so that the rest of a slot
 * need not know who answers them. A call returns a task, and its reply has to be tested for a
 * value before use. The server implementation inherits its sending privately, so its users see
 * only the interface's calls.
 */
#pragma once

#include "games/slots/model/replies/slots_replies.h"
#include "games/slots/model/server/slots_requests.h"
#include "network/controllers/api_controller.h"

#include <string>

namespace velkor::slots {

/// Decides the outcomes of a slot. A reply without a value means that the call failed for good.
class IBasicSlotsApiController {
 public:
  template <class T>
  using Call = Task<network::ApiReply<T>>;

  virtual ~IBasicSlotsApiController() = default;

  // The arguments are taken by value, here and below, so that a coroutine owns them while it is
  // suspended; a reference could dangle by then.
  virtual Call<BasicSlotsSpin> DoSpin(std::string gameId, SpinRequest request) = 0;
  /// A spin with cheats.
  virtual Call<BasicSlotsSpin> DoCustomSpin(std::string gameId, SpinRequest request) = 0;
  virtual Call<BasicSlotsTumble> DoTumble(std::string gameId, TumbleRequest request) = 0;
  virtual Call<BasicSlotsState> GetState(std::string gameId) = 0;
};

/// Asks the game server.
class BasicSlotsApiController final : public IBasicSlotsApiController, private network::ApiController {
 public:
  INJECT(BasicSlotsApiController(network::ApiDependencies& api, const player::PlayerProgressManager& player))
      : ApiController(api, api.endPoints.velkor), player_(player) {}

  Call<BasicSlotsSpin> DoSpin(std::string gameId, SpinRequest request) override;
  Call<BasicSlotsSpin> DoCustomSpin(std::string gameId, SpinRequest request) override;
  Call<BasicSlotsTumble> DoTumble(std::string gameId, TumbleRequest request) override;
  Call<BasicSlotsState> GetState(std::string gameId) override;

 private:
  // The common part of both spins, which hand in the finished path.
  Call<BasicSlotsSpin> CoSpin(std::string path, SpinRequest request);

  // Only read, for the comparison of balances. It must outlive this controller and its running
  // calls.
  const player::PlayerProgressManager& player_;
};

}  // namespace velkor::slots
