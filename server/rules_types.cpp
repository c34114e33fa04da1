/*
 * Checks a folder of rules and gathers the mistakes by file instead of stopping at the first
 * broken one. Each JSON file is matched by its path to a registered type and read as that type's
 * record, and the names in it are collected. The result begins with an entry for the names that
 * only code knows, and the files follow, sorted by path. `CheckRules` fills the registry by adding
 * the areas to a temporary world.
 */
#include "server/rules_types.h"

#include "base/files.h"
#include "base/reflect/field_rules.h"
#include "server/areas.h"
#include "server/world.h"

#include <set>

namespace velkor::server {

namespace fs = std::filesystem;

ConfigException MistakeInRules(std::string_view name, const JsonError& error) {
  return ConfigException(fmt::format("rules/{}.json: {}", name, error.what()));
}

const RulesTypes::Type* RulesTypes::Find(const fs::path& name) const {
  const auto found = std::ranges::find_if(
      types_, [&](const Type& type) { return name == type.name || name.parent_path() / "*" == type.name; });
  return found == types_.end() ? nullptr : &*found;
}

std::vector<RulesTypes::File> RulesTypes::Check(const fs::path& rules) const {
  std::set<fs::path> names;
  // With this, a folder that can't be opened yields no entries rather than an exception.
  std::error_code absent;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(rules, absent)) {
    const bool isSource = entry.path().extension() == ".json";  // rather than an editor's backup or swap file
    if (isSource && entry.is_regular_file()) names.insert(entry.path().lexically_relative(rules));
  }
  std::vector<File> files{{"rules", {}, builtIn_}};
  for (const fs::path& name : names) {
    File& file = files.emplace_back(("rules" / name).string());
    const Type* type = Find(fs::path(name).replace_extension());
    if (!type) {
      file.mistakes.emplace_back("the server reads no file of this name");
      continue;
    }
    RecordCheck check;
    const auto define = [&](const Json& named) {
      if (!type->kind.empty()) detail::AddNames(named, type->kind, "", RecordCheck::Name::GlobalDefinition, check);
    };
    const bool isInFolder = type->name.ends_with('*');
    // Comes before parsing, so that a file with broken JSON still defines its name.
    if (isInFolder) define(name.stem().string());
    try {
      const Json json = Json::Parse(ReadFile(rules / name).value_or(""));
      if (!isInFolder) define(json);
      // The record is dropped; what counts is whether reading it throws.
      type->read(json);
    } catch (const JsonError& error) {
      file.mistakes.emplace_back(error.what());
    }
    for (const RecordCheck::Mistake& mistake : check.mistakes)
      file.mistakes.push_back(mistake.path + ": " + mistake.message);
    file.names = std::move(check.names);
  }
  return files;
}

std::vector<RulesTypes::File> CheckRules(const fs::path& content) {
  const DeviceClock clock;
  Routes routes;
  World world{.clock = ServerClock(clock)};  // without rules, so that a mistake in them doesn't end this here
  AddAllAreas(routes, world);
  return world.rulesTypes.Check(content / "rules");
}

}  // namespace velkor::server
