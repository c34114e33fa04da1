#pragma once

#include "base/reflect/enum_names.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

/// Tells the content check what documents can name, but only code defines. A table of `FeatureRegistry`; it has no
/// effect on the running game.
struct KnownNames {
  void Add(std::string_view kind, std::initializer_list<std::string> ofKind) {
    for (const std::string& name : ofKind) names.emplace_back(kind, name);
  }
  /// All values of an enumeration.
  template <NamedEnum T>
  void Add(std::string_view kind) {
    for (const T value : EnumValues<T>()) names.emplace_back(kind, EnumName(value));
  }

  std::vector<std::pair<std::string_view, std::string>> names;  // by kind
};

}  // namespace velkor::config
