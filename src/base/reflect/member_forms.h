#pragma once

#include "base/reflect/json_forms.h"

#include <cstdint>
#include <string>

namespace velkor {

// JSON forms that single members ask for: `f("Items", sequence.items, AsIdArray)`.

namespace detail {

struct ZeroOrOneForm {
  static void Read(FieldContext&, const Json& json, bool& value) { value = json.AsBool(); }
  static Json Write(FieldContext&, bool value) { return value ? 1 : 0; }
};

struct NumericTextForm {
  static void Read(FieldContext&, const Json& json, std::string& text) { text = json.AsText(); }
  static Json Write(FieldContext& context, const std::string& text);
};

struct RoundedForm {
  static void Read(FieldContext&, const Json& json, int32_t& value) { value = Round(json).AsInt(); }
  static void Read(FieldContext&, const Json& json, int64_t& value) { value = Round(json).AsLong(); }
  static Json Write(FieldContext&, int64_t value) { return value; }
  static Json Round(const Json& json);
};

// Maps as arrays.
extern const FieldType::Functions kIdArrayFunctions, kKeyValueArrayFunctions;

struct IdArrayForm {};
template <class Key, class Value>
inline constexpr FieldType kMemberType<OrderedMap<Key, Value>, IdArrayForm>{kIdArrayFunctions, &kMapType<Key, Value>};

struct KeyValueArrayForm {};
template <class Key, class Value>
inline constexpr FieldType kMemberType<OrderedMap<Key, Value>, KeyValueArrayForm>{kKeyValueArrayFunctions,
                                                                                  &kMapType<Key, Value>};

}  // namespace detail

/// A flag as the number 0 or 1.
inline constexpr detail::ZeroOrOneForm AsZeroOrOne;
/// Text that is written as a number where it is one, and may be anything else, such as an expression.
inline constexpr detail::NumericTextForm AsNumericText;
/// An integer that the server may send with a fraction, which is rounded, halves to even. Null is 0.
inline constexpr detail::RoundedForm AsRounded;
/// A map of records as an array of objects that carry their keys: [{"Id": "a", …}].
inline constexpr detail::IdArrayForm AsIdArray;
/// A map as an array of pairs: [{"Key": "a", "Value": …}].
inline constexpr detail::KeyValueArrayForm AsKeyValueArray;

}  // namespace velkor
