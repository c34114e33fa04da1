#pragma once

#include <cstddef>
#include <string_view>

namespace velkor {

namespace detail {

template <class T>
constexpr std::string_view Signature() {
  return __PRETTY_FUNCTION__;
}

/// What the compiler writes before the type's name; after it comes one bracket.
inline constexpr size_t kBeforeName = Signature<void>().find("T = ") + 4;

/// The type's name with its namespaces.
template <class T>
constexpr std::string_view NameOfType() {
  std::string_view signature = Signature<T>();
  return {signature.data() + kBeforeName, signature.size() - kBeforeName - 1};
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
consteval TypeKey KeyOf() {
  return &detail::kTypeInfo<T>;
}

/// "velkor::network::Session"
template <class T>
constexpr std::string_view TypeName() {
  return detail::kTypeInfo<T>.name;
}

}  // namespace velkor
