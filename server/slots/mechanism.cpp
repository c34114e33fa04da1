#include "server/slots/mechanism.h"

#include "base/exceptions.h"

namespace velkor::server {

std::unique_ptr<Mechanism> MakeMechanism(std::string_view name, const SlotRules& rules, const Json& settings) {
  static constexpr std::pair<std::string_view, MechanismFactory*> kMechanisms[] = {
      {"FreeSpins", MakeFreeSpins},
      {"Tumble", MakeTumble},
  };
  for (const auto& [known, make] : kMechanisms) {
    if (known == name) return make(rules, settings);
  }
  throw ConfigException(fmt::format("Mechanisms: there is none called \"{}\".", name));
}

}  // namespace velkor::server
