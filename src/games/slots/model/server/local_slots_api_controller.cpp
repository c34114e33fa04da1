#include "games/slots/model/server/local_slots_api_controller.h"

#include "base/random.h"
#include "engine/resources.h"

#include <stdexcept>

namespace velkor::slots {

template <class T>
auto LocalSlotsApiController::CoRead(std::string name) -> Call<T> {
  co_await NextFrame();
  network::ApiReply<T> reply;
  reply.value.emplace();
  try {
    // The game id comes from a remote document.
    if (name.find_first_of("/\\") != std::string::npos) throw ConfigException("A game id must not be a path.");
    const std::optional<std::string> text = resources_.Read("Data/" + name, {".json"});
    if (!text) throw ConfigException("There is no such file.");
    reply.value = Read<T>(Json::Parse(*text));
    reply->resultCode = BasicSlotsResponse::kSuccess;
  } catch (const std::runtime_error& error) {
    log_.Error(error, "Cannot read the offline slot's Data/{}.json.", name);
  }
  co_return reply;
}

auto LocalSlotsApiController::DoSpin(std::string gameId, SpinRequest) -> Call<BasicSlotsSpin> {
  co_return co_await CoRead<BasicSlotsSpin>(fmt::format("{}Slots_Spin_{}", gameId, random_.Between(1, 2)));
}

auto LocalSlotsApiController::GetState(std::string gameId) -> Call<BasicSlotsState> {
  co_return co_await CoRead<BasicSlotsState>(gameId + "Slots_State");
}

auto LocalSlotsApiController::DoCustomSpin(std::string, SpinRequest) -> Call<BasicSlotsSpin> {
  throw std::logic_error("Offline slots have no cheats.");
  co_return {};
}

auto LocalSlotsApiController::DoTumble(std::string, TumbleRequest) -> Call<BasicSlotsTumble> {
  throw std::logic_error("Offline slots don't tumble.");
  co_return {};
}

}  // namespace velkor::slots
