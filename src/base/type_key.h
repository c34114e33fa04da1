#pragma once

#include <string_view>

namespace velkor {

namespace detail {

/// The type's name as the compiler writes it, with its namespaces.
template <class T>
constexpr std::string_view NameOfType() {
  std::string_view name = __PRETTY_FUNCTION__;
  name.remove_prefix(name.find("T = ") + 4);
  return name.substr(0, name.rfind(']'));
}

struct TypeInfo {
  std::string_view name;
};

template <class T>
inline constexpr TypeInfo kTypeInfo{NameOfType<T>()};

}  // namespace detail

/// Tells types apart without run-time type information; the address is the identity.
using TypeKey = const detail::TypeInfo*;

template <class T>
constexpr TypeKey KeyOf() {
  return &detail::kTypeInfo<T>;
}

/// "velkor::network::Session"
template <class T>
constexpr std::string_view TypeName() {
  return detail::kTypeInfo<T>.name;
}

}  // namespace velkor
