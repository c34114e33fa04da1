/*
 * Maps names to component types; one type may have several names.
 */
#include "engine/scene/components.h"

#include <fmt/format.h>

namespace velkor {

void Components::Add(std::string_view name, const ComponentType& type) {
  // An existing entry stays as it is, so adding the same pair twice is harmless.
  if (const auto [place, isNew] = types_.emplace(name, &type); !isNew && place->second != &type) {
    throw std::logic_error(
        fmt::format("the component name {} stands for {} and {}", name, place->second->key->name, type.key->name));
  }
}

const ComponentType* Components::Find(std::string_view name) const {
  const auto found = types_.find(name);
  return found == types_.end() ? nullptr : found->second;
}

std::string_view Components::NameOf(const ComponentType& type) const {
  for (const auto& [name, other] : types_) {
    // Of several names, the first in the map's sorted order wins.
    if (other == &type) return name;
  }
  return {};
}

}  // namespace velkor
