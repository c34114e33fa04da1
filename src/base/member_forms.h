#pragma once

#include "base/json_forms.h"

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

/// Where the key of a map's entry stands in the objects of an array.
enum class EntryForm { WithId, KeyAndValue };
void ReadEntries(FieldContext& context, const Json& json, void* map, const MapType& type, EntryForm form);
Json WriteEntries(FieldContext& context, const void* map, const MapType& type, EntryForm form);

template <EntryForm kForm>
struct EntriesForm {
  template <class Key, class Value>
  static void Read(FieldContext& context, const Json& json, OrderedMap<Key, Value>& map) {
    ReadEntries(context, json, &map, kMapType<Key, Value>, kForm);
  }
  template <class Key, class Value>
  static Json Write(FieldContext& context, const OrderedMap<Key, Value>& map) {
    return WriteEntries(context, &map, kMapType<Key, Value>, kForm);
  }
  template <class Key, class Value>
  static void Copy(FieldContext& context, const OrderedMap<Key, Value>& from, OrderedMap<Key, Value>& to) {
    CopyMap(context, &from, &to, kMapType<Key, Value>);
  }
};

}  // namespace detail

/// A flag as the number 0 or 1.
inline constexpr detail::ZeroOrOneForm AsZeroOrOne;
/// Text that is written as a number where it is one, and may be anything else, such as an expression.
inline constexpr detail::NumericTextForm AsNumericText;
/// A map of records as an array of objects that carry their keys: [{"Id": "a", …}].
inline constexpr detail::EntriesForm<detail::EntryForm::WithId> AsIdArray;
/// A map as an array of pairs: [{"Key": "a", "Value": …}].
inline constexpr detail::EntriesForm<detail::EntryForm::KeyAndValue> AsKeyValueArray;

}  // namespace velkor
