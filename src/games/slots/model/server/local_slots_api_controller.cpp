/*
 * Plays a slot from JSON resources in place of the server. `CoRead` loads and parses a file and
 * turns a failed read into a default reply, while `Deal` picks the next spin out of the file's
 * content. The parts of a spin with free spins wait in a queue that goes before any new draw.
 * Loading the state empties that queue but keeps the packs.
 */
#include "games/slots/model/server/local_slots_api_controller.h"

#include "base/random.h"
#include "engine/resources.h"

#include <stdexcept>

namespace velkor::slots {

template <class T, class Choose>
auto LocalSlotsApiController::CoRead(std::string name, Choose choose) -> Call<T> {
  co_await NextFrame();
  network::ApiReply<T> reply;
  // Filled before the reading, so that a failed read still returns a reply with a value; the
  // success code is set only once everything has worked.
  reply.value.emplace();
  try {
    // The game id comes from a remote document.
    if (name.find_first_of("/\\") != std::string::npos) throw ConfigException("A game id must not be a path.");
    const std::optional<std::string> text = resources_.Read("Data/" + name, {".json"});
    if (!text) throw ConfigException("There is no such file.");
    reply.value = Read<T>(choose(name, Json::Parse(*text)));
    reply->resultCode = BasicSlotsResponse::kSuccess;
  } catch (const std::runtime_error& error) {
    log_.Error(error, "Cannot read the offline slot's Data/{}.json.", name);
  }
  co_return reply;
}

Json LocalSlotsApiController::Deal(const std::string& name, const Json& file) {
  // While parts of an earlier draw are queued, the content of the file just read is not used.
  if (freeSpins_.empty()) {
    if (!file.IsArray()) return file;
    std::vector<int>& pack = packs_[name];
    // Holds indices into the file. Three spins fill it with 0, 1 and 2; once 1 is drawn, 0 and 2
    // are left, and it is refilled only when all three are gone.
    if (pack.empty()) {
      for (int spin = 0; spin < static_cast<int>(file.Size()); ++spin) pack.push_back(spin);
    }
    // Still empty after the refill means an empty list, for which the draw below would have the
    // range 0 to -1.
    if (pack.empty()) throw ConfigException("The file has no spins.");
    const auto drawn = pack.begin() + random_.Between(0, static_cast<int>(pack.size()) - 1);
    const Json& spin = file[*drawn];
    // Comes after the lookup, because erasing invalidates `drawn`. `spin` stays valid, as it
    // refers to the file and not to the pack.
    pack.erase(drawn);
    if (!spin.IsArray()) return spin;
    for (const Json& part : spin.Items()) freeSpins_.push_back(part);
  }
  // A list of one spin and two free spins is dealt over three calls: the first part now, the
  // others by the next two.
  Json next = std::move(freeSpins_.front());
  freeSpins_.pop_front();
  return next;
}

auto LocalSlotsApiController::DoSpin(std::string gameId, SpinRequest) -> Call<BasicSlotsSpin> {
  const auto deal = [this](const std::string& name, const Json& file) { return Deal(name, file); };
  co_return co_await CoRead<BasicSlotsSpin>(fmt::format("{}Slots_Spin_{}", gameId, random_.Between(1, 2)), deal);
}

auto LocalSlotsApiController::GetState(std::string gameId) -> Call<BasicSlotsState> {
  // Otherwise parts left from before would be dealt as the first spins after this state.
  freeSpins_.clear();
  co_return co_await CoRead<BasicSlotsState>(gameId + "Slots_State", [](auto&, Json file) { return file; });
}

auto LocalSlotsApiController::DoCustomSpin(std::string, SpinRequest) -> Call<BasicSlotsSpin> {
  throw std::logic_error("Offline slots have no cheats.");
  // Makes the function a coroutine, so that the exception arises in the task and not in a plain
  // call.
  co_return {};
}

auto LocalSlotsApiController::DoTumble(std::string, TumbleRequest) -> Call<BasicSlotsTumble> {
  throw std::logic_error("Offline slots don't tumble.");
  co_return {};
}

}  // namespace velkor::slots
