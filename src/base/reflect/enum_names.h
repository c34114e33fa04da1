#pragma once

#include "base/text/letter_case.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

/// The names of an enumeration, written once beside it, outside of classes:
///
///   enum class StoreType { Unknown, Apple = 4, Google };
///   ENUM_NAMES(StoreType, Unknown, Apple, Google)
#define ENUM_NAMES(Type, ...)                                    \
  [[maybe_unused]] inline auto NamesOfEnum(Type) {               \
    using enum Type;                                             \
    static constexpr Type kAll[] = {__VA_ARGS__};                \
    return ::velkor::detail::EnumList<Type>{kAll, #__VA_ARGS__}; \
  }

namespace velkor {

namespace detail {

template <class T>
struct EnumList {
  std::span<const T> values;
  std::string_view names;  // with commas between them
};

/// The names and values of one enumeration, made on first use.
class EnumTable {
 public:
  EnumTable(std::string_view names, int64_t (*valueAt)(size_t index));
  std::string_view NameOf(int64_t value) const;
  std::optional<int64_t> Parse(std::string_view text, LetterCase letterCase) const;

 private:
  struct Entry {
    std::string_view name;
    int64_t value;
  };
  std::vector<Entry> entries_;
};

template <class T>
const EnumTable& TableOfEnum() {
  static const EnumTable table(NamesOfEnum(T{}).names,
                               [](size_t index) { return static_cast<int64_t>(NamesOfEnum(T{}).values[index]); });
  return table;
}

}  // namespace detail

template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) { NamesOfEnum(value); };

/// Empty for a value without a name; the first name of a value with several.
template <NamedEnum T>
std::string_view EnumName(T value) {
  return detail::TableOfEnum<T>().NameOf(static_cast<int64_t>(value));
}

/// From a name, or from a number, which may be one without a name.
template <NamedEnum T>
std::optional<T> ParseEnum(std::string_view text, LetterCase letterCase = LetterCase::Exact) {
  const std::optional<int64_t> value = detail::TableOfEnum<T>().Parse(text, letterCase);
  if (!value || static_cast<int64_t>(static_cast<T>(*value)) != *value) return std::nullopt;
  return static_cast<T>(*value);
}

/// All named values, in the order of their names.
template <NamedEnum T>
std::span<const T> EnumValues() {
  return NamesOfEnum(T{}).values;
}

}  // namespace velkor
