#pragma once

#include "base/log/log.h"
#include "games/forward.h"
#include "games/slots/model/server/basic_slots_api_controller.h"

#include <deque>
#include <map>
#include <string>
#include <vector>

namespace velkor::slots {

/// Answers an offline slot from the program's resources: "Data/<gameId>Slots_State.json", and for each spin
/// "Data/<gameId>Slots_Spin_1.json" or "…_2.json" at random. Each of these holds one spin, or a list that is dealt like
/// a pack of cards; a list within it is a spin with the free spins that it wins. The bet has no influence. A file that
/// is missing or malformed is logged and answered with the result code 0.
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
  template <class T, class Choose>
  Call<T> CoRead(std::string name, Choose choose);
  Json Deal(const std::string& name, const Json& file);

  const Resources& resources_;
  Random& random_;
  Logger& log_;
  std::map<std::string, std::vector<int>> packs_;  // by file, the spins that haven't been dealt
  std::deque<Json> freeSpins_;
};

}  // namespace velkor::slots
