#pragma once

#include "base/log/log.h"
#include "games/slots/model/server/basic_slots_api_controller.h"

#include <string>

namespace velkor {
class Random;
class Resources;
}  // namespace velkor

namespace velkor::slots {

/// Answers an offline slot from the program's resources: "Data/<gameId>Slots_State.json", and for each spin
/// "Data/<gameId>Slots_Spin_1.json" or "…_2.json" at random. The bet has no influence. A file that is missing or
/// malformed is logged and answered with the result code 0.
class LocalSlotsApiController final : public IBasicSlotsApiController {
 public:
  INJECT(LocalSlotsApiController(const Resources& resources, Random& random, Named<Logger, "NETWORK"> log))
      : resources_(resources), random_(random), log_(log) {}

  Call<BasicSlotsSpin> DoSpin(std::string gameId, SpinRequest request) override;
  Call<BasicSlotsState> GetState(std::string gameId) override;

  // Not supported: these throw `std::logic_error`.
  Call<BasicSlotsSpin> DoCustomSpin(std::string gameId, SpinRequest request) override;
  Call<BasicSlotsTumble> DoTumble(std::string gameId, TumbleRequest request) override;

 private:
  template <class T>
  Call<T> CoRead(std::string name);

  const Resources& resources_;
  Random& random_;
  Logger& log_;
};

}  // namespace velkor::slots
