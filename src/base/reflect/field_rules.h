#pragma once

#include "base/reflect/fields.h"
#include "base/reflect/record_check.h"

#include <algorithm>
#include <cstddef>
#include <limits>
#include <string_view>
#include <type_traits>

namespace velkor {

// What a field's values must be like, stated where the record lists it:
//
//   f("Chance", s.chance, Share)("Symbol", s.symbol, Names<"symbol">)("Bets", s.bets, Rising & Positive);
//   f("Symbols", c.symbols, AsKeyValueArray & Defines<"symbol">);
//
// Only a `RecordCheck` looks at them. Numbers stand for all those in a list or map, names for its texts or keys.
// Without rules of its own, a list may have no two records of one "Id", and a time, a delay or a duration can't be
// negative.

namespace detail {

struct RangeRule {
  double least, most = std::numeric_limits<double>::infinity();
  bool excludesLeast = false;
  void Check(const Json& json, RecordCheck& check) const;
};

struct DistinctRule {
  void Check(const Json& json, RecordCheck& check) const;
};

/// A text as a template argument.
template <size_t kSize>
struct FixedText {
  constexpr FixedText(const char (&text)[kSize]) { std::copy_n(text, kSize, characters); }  // NOLINT: wanted
  constexpr std::string_view View() const { return {characters, kSize - 1}; }
  char characters[kSize];
};

struct FilledRule {
  void Check(const Json& json, RecordCheck& check) const;
};

void CheckOrder(const Json& json, std::string_view key, bool mayStay, RecordCheck& check);
template <FixedText kKey, bool kMayStay>
struct OrderRule {
  void Check(const Json& json, RecordCheck& check) const { CheckOrder(json, kKey.View(), kMayStay, check); }
};

void AddNames(const Json& json, std::string_view kind, std::string_view key, RecordCheck::Name::Role role,
              RecordCheck& check);
template <FixedText kKind, FixedText kKey, RecordCheck::Name::Role kRole>
struct NameRule {
  void Check(const Json& json, RecordCheck& check) const { AddNames(json, kKind.View(), kKey.View(), kRole, check); }
};

void AddKeys(const Json& json, std::string_view kind, RecordCheck& check);
template <FixedText kKind>
struct KeyRule {
  void Check(const Json& json, RecordCheck& check) const { AddKeys(json, kKind.View(), check); }
};

/// Reads and writes like `Form`, or like any member if that is `void`.
template <class Form, auto... kRules>
struct RuledForm {
  template <class T>
  static constexpr const FieldType& TypeOf() {
    if constexpr (std::is_void_v<Form>) {
      return kFieldType<T>;
    } else {
      return kMemberType<T, Form>;
    }
  }
  template <class T>
  static void Read(FieldContext& context, const Json& json, T& value) {
    TypeOf<T>().Read(context, json, &value);
    if (RecordCheck* check = RecordCheck::Current()) (kRules.Check(json, *check), ...);
  }
  template <class T>
  static Json Write(FieldContext& context, const T& value) {
    return TypeOf<T>().Write(context, &value);
  }
  template <class T>
  static void Copy(FieldContext& context, const T& from, T& to) {
    TypeOf<T>().Copy(context, &from, &to);
  }
  template <class T>
  static bool IsDefault(const T& value) {
    return TypeOf<T>().IsDefault(&value);
  }
};

}  // namespace detail

template <class Form, auto... kFirst, auto... kSecond>
constexpr auto operator&(detail::RuledForm<Form, kFirst...>, detail::RuledForm<void, kSecond...>) {
  return detail::RuledForm<Form, kFirst..., kSecond...>();
}
template <class Form, auto... kRules>
constexpr auto operator&(Form, detail::RuledForm<void, kRules...>) {
  return detail::RuledForm<Form, kRules...>();
}

template <auto kLeast, auto kMost>
inline constexpr detail::RuledForm<void, detail::RangeRule{double{kLeast}, double{kMost}}> Within;
template <auto kLeast>
inline constexpr detail::RuledForm<void, detail::RangeRule{double{kLeast}}> AtLeast;
inline constexpr auto Share = Within<0, 1>;
inline constexpr auto NotNegative = AtLeast<0>;
inline constexpr detail::RuledForm<void, detail::RangeRule{.least = 0, .excludesLeast = true}> Positive;

/// A list of texts, numbers or lists in which nothing is there twice.
inline constexpr detail::RuledForm<void, detail::DistinctRule{}> Distinct;

/// A list with something in it, or a record with a value other than 0.
inline constexpr detail::RuledForm<void, detail::FilledRule{}> Filled;

/// Numbers of which each is larger than the one before, or records in this order of one of their members. In a map,
/// this holds for each list.
inline constexpr detail::RuledForm<void, detail::OrderRule<"", false>{}> Rising;
template <detail::FixedText kKey>
inline constexpr detail::RuledForm<void, detail::OrderRule<kKey, false>{}> RisingBy;
/// The same, but neighbours may be equal.
inline constexpr detail::RuledForm<void, detail::OrderRule<"", true>{}> NeverFalling;
template <detail::FixedText kKey>
inline constexpr detail::RuledForm<void, detail::OrderRule<kKey, true>{}> NeverFallingBy;

/// The name or number of something of this kind, which must be defined in the same document or for all of them. An
/// empty text names nothing. Lists of records name things by the same member as for `Defines`, maps by their texts or
/// else by their keys.
template <detail::FixedText kKind, detail::FixedText kKey = "">
inline constexpr detail::RuledForm<void, detail::NameRule<kKind, kKey, RecordCheck::Name::Use>{}> Names;
/// The same for the keys of a map, whatever its values are.
template <detail::FixedText kKind>
inline constexpr detail::RuledForm<void, detail::KeyRule<kKind>{}> KeysName;
/// Things that the same document names by the keys of this map, by the "Id" or "Key" of this list's records or by that
/// member, or else by their index. A number is how many there are.
template <detail::FixedText kKind, detail::FixedText kKey = "">
inline constexpr detail::RuledForm<void, detail::NameRule<kKind, kKey, RecordCheck::Name::Definition>{}> Defines;
/// The same for all documents and rules.
template <detail::FixedText kKind, detail::FixedText kKey = "">
inline constexpr detail::RuledForm<void, detail::NameRule<kKind, kKey, RecordCheck::Name::GlobalDefinition>{}>
    DefinesForAll;

}  // namespace velkor
