#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace velkor {

/// The names under which templates know component classes. Each feature adds its own through the `FeatureRegistry`:
///
///   void AddComponents(Components& components) { components.Add<Dialog>("Dialog"); … }
class Components {
 public:
  template <class T>
  void Add(std::string_view name) {
    Add(name, kComponentType<T>);
  }
  /// Throws when the name is taken.
  void Add(std::string_view name, const ComponentType& type);

  /// Null when nobody has added it.
  const ComponentType* Find(std::string_view name) const;
  /// Empty for a class without a name.
  std::string_view NameOf(const ComponentType& type) const;

 private:
  std::map<std::string, const ComponentType*, std::less<>> types_;
};

}  // namespace velkor
