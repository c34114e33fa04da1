#pragma once

#include "base/exceptions.h"
#include "base/reflect/fields.h"
#include "base/reflect/record_check.h"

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
  /// What one file below the folder says wrongly, and the names in it.
  struct File {
    std::string name;  // "rules/Store.json"
    std::vector<std::string> mistakes;
    std::vector<RecordCheck::Name> names;
  };

  /// "Store", or all files of a folder: "Draws/*". `Json` accepts any content. `kind` is what documents and other rules
  /// can name here: the entries of the file, or the files of the folder.
  template <class T>
  void Add(std::string name, std::string_view kind = {}) {
    types_.push_back({std::move(name), kind, [](const Json& json) { ReadRecord<T>(json); }});
  }

  /// Something that documents and rules can name, but that only code knows.
  void Define(std::string_view kind, std::string name) {
    builtIn_.push_back({{}, kind, std::move(name), RecordCheck::Name::GlobalDefinition});
  }

  std::vector<File> Check(const std::filesystem::path& rules) const;

 private:
  struct Type {
    std::string name;
    std::string_view kind;
    void (*read)(const Json& json);
  };
  const Type* Find(const std::filesystem::path& name) const;

  std::vector<Type> types_;
  std::vector<RecordCheck::Name> builtIn_;
};

/// The rules of a content folder.
std::vector<RulesTypes::File> CheckRules(const std::filesystem::path& content);

}  // namespace velkor::server
