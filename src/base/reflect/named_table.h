#pragma once

#include "base/reflect/inject.h"
#include "base/text/letter_case.h"

#include <fmt/core.h>

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// What configuration picks by name. Each feature adds its rows in a function that the start-up calls:
///
///   void AddLobbyModules(NamedTable<ContextBindingModule>& modules) { modules.Add<InboxModule>("inbox"); }
template <class Base>
class NamedTable {
 public:
  using MakeObject = std::unique_ptr<Base> (*)(Services&);

  /// Letter case doesn't matter; a name given twice is an error.
  void Add(std::string_view name, MakeObject make) {
    if (!rows_.emplace(name, make).second) throw std::logic_error(fmt::format("\"{}\" is in the table already", name));
  }
  template <class T>
  void Add(std::string_view name) {
    Add(name, [](Services& services) -> std::unique_ptr<Base> { return velkor::Make<T>(services); });
  }
  /// A new object, its constructor's parameters taken from the context. Null for a name that nobody added.
  std::unique_ptr<Base> Make(std::string_view name, Services& services) const {
    const auto row = rows_.find(name);
    return row == rows_.end() ? nullptr : row->second(services);
  }
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& [name, make] : rows_) names.push_back(name);
    return names;
  }

 private:
  std::map<std::string, MakeObject, LessIgnoringCase> rows_;
};

}  // namespace velkor
