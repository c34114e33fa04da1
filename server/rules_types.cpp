#include "server/rules_types.h"

#include "base/files.h"
#include "base/reflect/unknown_keys.h"
#include "server/areas.h"

#include <set>

namespace velkor::server {

namespace fs = std::filesystem;

ConfigException MistakeInRules(std::string_view name, const JsonError& error) {
  return ConfigException(fmt::format("rules/{}.json: {}", name, error.what()));
}

RulesTypes::Reader RulesTypes::Find(const fs::path& name) const {
  for (const auto& [known, read] : types_) {
    if (name == known || name.parent_path() / "*" == known) return read;
  }
  return nullptr;
}

std::vector<RulesTypes::Mistake> RulesTypes::Check(const fs::path& rules) const {
  std::set<fs::path> names;
  std::error_code absent;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(rules, absent)) {
    if (entry.is_regular_file()) names.insert(entry.path().lexically_relative(rules));
  }
  std::vector<Mistake> mistakes;
  for (const fs::path& name : names) {
    const std::string file = ("rules" / name).string();
    const Reader read = Find(fs::path(name).replace_extension());
    if (!read) {
      mistakes.push_back({file, "the server reads no file of this name"});
      continue;
    }
    UnknownKeys unknown;
    try {
      read(Json::Parse(ReadFile(rules / name).value_or("")));
    } catch (const JsonError& error) {
      mistakes.push_back({file, error.what()});
    }
    for (const UnknownKeys::Key& key : unknown.keys) mistakes.push_back({file, key.path + ": " + key.message});
  }
  return mistakes;
}

std::vector<RulesTypes::Mistake> CheckRules(const fs::path& content) {
  const DeviceClock clock;
  Routes routes;
  World world{.clock = ServerClock(clock)};  // without rules, so that a mistake in them doesn't end this here
  AddAllAreas(routes, world);
  return world.rulesTypes.Check(content / "rules");
}

}  // namespace velkor::server
