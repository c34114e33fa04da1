#pragma once

#include "base/reflect/enum_names.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace velkor::sequencer {

/// Tells the content check which events the program raises, for sequences, scripts or campaigns. A table of
/// `FeatureRegistry`; it has no effect on the running game.
struct EventNames {
  void Add(std::initializer_list<std::string> events) { names.insert(names.end(), events); }
  /// All events of an enumeration.
  template <NamedEnum T>
  void Add() {
    for (const T event : EnumValues<T>()) names.emplace_back(EnumName(event));
  }

  std::vector<std::string> names;
};

}  // namespace velkor::sequencer
