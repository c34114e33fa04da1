#pragma once

#include "base/exceptions.h"
#include "base/reflect/fields.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::server {

/// Records with a `Parse` of their own also check what the fields say together.
template <class T>
T ReadRecord(const Json& json) {
  if constexpr (requires { T::Parse(json); }) {
    return T::Parse(json);
  } else {
    return Read<T>(json);
  }
}

/// "rules/Store.json: Packages[2].Price: expected a number, found …"
ConfigException MistakeInRules(std::string_view name, const JsonError& error);

/// Tells the content check which record each file of rules/ is read as. Each area adds its own.
class RulesTypes {
 public:
  struct Mistake {
    std::string file, message;
  };

  /// "Store", or all files of a folder: "Draws/*". `Json` accepts any content.
  template <class T>
  void Add(std::string name) {
    types_.emplace_back(std::move(name), [](const Json& json) { ReadRecord<T>(json); });
  }

  /// Of all files below the folder. Their names begin with "rules/".
  std::vector<Mistake> Check(const std::filesystem::path& rules) const;

 private:
  using Reader = void (*)(const Json& json);
  Reader Find(const std::filesystem::path& name) const;

  std::vector<std::pair<std::string, Reader>> types_;
};

/// The mistakes in the rules of a content folder.
std::vector<RulesTypes::Mistake> CheckRules(const std::filesystem::path& content);

}  // namespace velkor::server
