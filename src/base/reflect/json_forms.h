/*
 * Maps C++ types to their JSON forms at compile time. A `JsonForm` specialization gives either
 * typed `Read` and `Write` functions or a constant `FieldType`, which pairs a shared function
 * table with a details record such as `ListType` or `MapType`. The table's functions get the
 * object and the details as untyped pointers and cast them back, so a table must be paired with
 * details of its own kind. Details point to the `kFieldType` of what they contain, which makes
 * nested types a chain that is followed at run time.
 */
#pragma once

#include "base/containers/ordered_map.h"
#include "base/forward.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/field_type.h"
#include "base/reflect/type_key.h"
#include "base/time/date_time.h"

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// The JSON forms of the types that fields commonly have. Templates here only hand out functions that tell the compiled
// core how to reach the parts of a list, a map or a record.

namespace velkor {

namespace detail {

/// Where a value is in its array or object.
struct JsonPlace {
  // A view, so the text of the key must outlive the place.
  std::string_view key;  // null for items
  size_t index = 0;
  // Tests the pointer and not the length: a member whose name is the empty text still counts as a
  // member, while a default-constructed view gives the index, as "[2]" for {{}, 2}.
  std::string ToText() const { return key.data() ? std::string(key) : "[" + std::to_string(index) + "]"; }
};
/// Reads the value and adds its place to the paths of errors and missing members.
void ReadAt(const JsonPlace& place, FieldContext& context, const Json& json, void* field, const FieldType& type);

// What the compiled core needs to handle a record without knowing its class. `describe` must get
// the address of exactly the class it was made for.
struct RecordType {
  void (*describe)(Fields& fields, void* record);
  size_t size;
};
extern const FieldType::Functions kRecordFunctions;

// `Describe` is looked up in the namespace of T when this is instantiated, so the overload belongs
// beside the record.
template <class T>
void DescribeAny(Fields& fields, void* record) {
  Describe(fields, *static_cast<T*>(record));
}
template <class T>
inline constexpr RecordType kRecordType{&DescribeAny<T>, sizeof(T)};

/// The items of a list, the entries of a map.
struct Items {
  // Counted in bytes: item i lies at `first + i * size`, with the size taken from the list's or
  // map's type. May be null when `count` is 0.
  char* first;
  size_t count;
};

struct ListType {
  const FieldType* item;
  size_t itemSize;
  // Pointers taken from the list before this call must not be used after it.
  Items (*renew)(void* list, size_t size);  // makes so many new items
  Items (*items)(void* list);
};
extern const FieldType::Functions kListFunctions;

template <class T>
struct ListAccess {
  static Items Renew(void* list, size_t size);
  static Items All(void* list);
};
// Assigns a fresh list, so old items are destroyed and nothing of them shows through where the
// JSON is silent. The parentheses matter: for a vector of int, T(3) is three zeros, while T{3}
// would be one item, 3.
template <class T>
Items ListAccess<T>::Renew(void* list, size_t size) {
  *static_cast<T*>(list) = T(size);
  return All(list);
}
// Needs a container whose items lie in one block, since callers step from the first item by
// `itemSize`.
template <class T>
Items ListAccess<T>::All(void* list) {
  return {reinterpret_cast<char*>(static_cast<T*>(list)->data()), static_cast<T*>(list)->size()};
}
template <class T>
inline constexpr ListType kListType{&kFieldType<typename T::value_type>, sizeof(typename T::value_type),
                                    &ListAccess<T>::Renew, &ListAccess<T>::All};

// Reading goes in a fixed order: `renew` makes the entries, `partsOf` gives the places where each
// key and value is stored, and `finish` comes last. `entries` gives what is in the map, for
// writing.
struct MapType {
  const FieldType* key;
  const FieldType* value;
  size_t entrySize;
  Items (*renew)(void* map, size_t size);  // makes so many new entries
  void (*finish)(void* map);               // when their keys are there
  Items (*entries)(void* map);
  std::pair<void*, void*> (*partsOf)(void* entry);  // key and value
};
extern const FieldType::Functions kMapFunctions;

template <class Key, class Value>
struct MapAccess {
  using Map = OrderedMap<Key, Value>;
  using Entry = typename Map::Entry;
  // The entries have no keys from the JSON yet. They are filled in place, and `Finish` follows.
  static Items Renew(void* map, size_t size) {
    return {reinterpret_cast<char*>(static_cast<Map*>(map)->Renew(size).data()), size};
  }
  static void Finish(void* map) { static_cast<Map*>(map)->TakeUpKeys(); }
  // The first entry of an empty map can't be dereferenced, hence the null. Otherwise its address
  // stands for the whole block, which works because the entries lie next to each other.
  static Items Entries(void* map) {
    Map& entries = *static_cast<Map*>(map);
    return {entries.IsEmpty() ? nullptr : reinterpret_cast<char*>(&*entries.begin()), entries.Size()};
  }
  static std::pair<void*, void*> PartsOf(void* entry) {
    return {&static_cast<Entry*>(entry)->first, &static_cast<Entry*>(entry)->second};
  }
};
// The step is the size of a whole entry, padding included, and not the sum of the sizes of key and
// value.
template <class Key, class Value, class Access = MapAccess<Key, Value>>
inline constexpr MapType kMapType{&kFieldType<Key>, &kFieldType<Value>, sizeof(typename Access::Entry),
                                  &Access::Renew,   &Access::Finish,    &Access::Entries,
                                  &Access::PartsOf};

/// A value that may be absent: optional or pointer.
struct HolderType {
  const FieldType* value;
  // Replaces a value that is there already. The result is valid until the holder is renewed,
  // cleared or destroyed.
  void* (*renew)(void* holder);  // puts a new value into it
  void (*clear)(void* holder);
  const void* (*get)(const void* holder);               // null when there is none
  // Set for shared pointers only. It stays null for optionals and unique pointers, whose values
  // belong to one holder.
  void (*share)(const void* from, void* to) = nullptr;  // where copies share the value
};
extern const FieldType::Functions kHolderFunctions;

// An optional builds the value in itself with `emplace`. The smart pointers have no such method,
// so they are given a new object through `reset`. Other shared pointers to the old record keep it
// unchanged.
template <class T>
void* RenewHolder(void* holder) {
  T& place = *static_cast<T*>(holder);
  if constexpr (requires { place.emplace(); }) {
    return &place.emplace();
  } else {
    // A pointer to const still needs a value that can be filled in, so the object is created
    // without const and only the holder sees it as const. The empty parentheses set plain numbers
    // to zero.
    auto* value = new std::remove_const_t<typename T::element_type>();
    place.reset(value);
    return value;
  }
}
template <class T>
void ClearHolder(void* holder) {
  static_cast<T*>(holder)->reset();
}
// Tests whether there is a value, not what it is: an optional bool that holds false gives a
// pointer, not null.
template <class T>
const void* GetFromHolder(const void* holder) {
  const T& place = *static_cast<const T*>(holder);
  return place ? &*place : nullptr;
}
// Afterwards both holders own the same record, and a change made through one shows in the other.
template <class T>
void ShareHolder(const void* from, void* to) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}
// The type of the value is a parameter of its own because it may use another form than the usual
// one for its C++ type, as in `kMemberType` below.
template <class T, const FieldType* kValue>
inline constexpr HolderType kHolderType{kValue, &RenewHolder<T>, &ClearHolder<T>, &GetFromHolder<T>};
template <class T, const FieldType* kValue>
inline constexpr HolderType kSharedType{kValue, &RenewHolder<T>, &ClearHolder<T>, &GetFromHolder<T>, &ShareHolder<T>};

/// The type of a member with a form of its own, which may be optional where the form isn't.
template <class T, class Form>
inline constexpr FieldType kMemberType = kFieldType<T, Form>;
// Puts the holder around the form, so that a form written for bool also serves an optional bool:
// the holder deals with absence, and the form sees a plain value.
template <class T, class Form>
inline constexpr FieldType kMemberType<std::optional<T>, Form>{kHolderFunctions,
                                                               &kHolderType<std::optional<T>, &kFieldType<T, Form>>};

std::vector<std::string_view> KeysOf(const void* record, const RecordType& type);

int64_t ReadWholeNumber(const Json& json, int64_t smallest, int64_t largest);
uint64_t ReadLargeNumber(const Json& json);
/// Numbers must lie in the range of the enumeration's type.
int64_t ReadEnum(const Json& json, const EnumTable& table, std::string_view typeName, int64_t smallest,
                 int64_t largest);
Json WriteEnum(int64_t value, const EnumTable& table);

}  // namespace detail

template <class T>
concept Described = std::is_class_v<T> && requires(Fields& fields, T& record) { Describe(fields, record); };

template <Described T>
struct JsonForm<T> {
  static constexpr FieldType kType{detail::kRecordFunctions, &detail::kRecordType<T>};
};

template <class T>
struct JsonForm<std::vector<T>> {
  static constexpr FieldType kType{detail::kListFunctions, &detail::kListType<std::vector<T>>};
};

// This vector packs its items as bits. They have no addresses and there is no `data()`, so
// `ListType` can't describe it.
template <>
struct JsonForm<std::vector<bool>> {
  static void Read(FieldContext& context, const Json& json, std::vector<bool>& list);
  static Json Write(FieldContext& context, const std::vector<bool>& list);
};

/// A shorter JSON array leaves the items behind its end as they are; a longer one is an error.
template <class T, size_t kSize>
struct JsonForm<std::array<T, kSize>> {
  // Nothing is constructed here, so items still have their old contents when reading starts. With
  // room for 3, an array of 2 touches the first two items and one of 4 throws. The second function
  // gives all `kSize` items, however few were read.
  static constexpr detail::ListType kList{&kFieldType<T>, sizeof(T),
                                          [](void* list, size_t size) {
                                            if (size > kSize)
                                              throw JsonError("expected at most " + std::to_string(kSize) + " items");
                                            return detail::Items{static_cast<char*>(list), size};
                                          },
                                          [](void* list) { return detail::Items{static_cast<char*>(list), kSize}; }};
  static constexpr FieldType kType{detail::kListFunctions, &kList};
};

template <class Key, class Value>
struct JsonForm<OrderedMap<Key, Value>> {
  static constexpr FieldType kType{detail::kMapFunctions, &detail::kMapType<Key, Value>};
};

template <class T>
struct JsonForm<std::optional<T>> {
  static constexpr FieldType kType{detail::kHolderFunctions, &detail::kHolderType<std::optional<T>, &kFieldType<T>>};
};

template <class T>
struct JsonForm<std::unique_ptr<T>> {
  static constexpr FieldType kType{detail::kHolderFunctions, &detail::kHolderType<std::unique_ptr<T>, &kFieldType<T>>};
};

/// Copies share the record.
template <class T>
struct JsonForm<std::shared_ptr<T>> {
  // The record is read through a pointer without const, to match what `RenewHolder` creates.
  static constexpr FieldType kType{detail::kHolderFunctions,
                                   &detail::kSharedType<std::shared_ptr<T>, &kFieldType<std::remove_const_t<T>>>};
};

template <std::integral T>
struct JsonForm<T> {
  // The order of the cases matters: bool counts as an unsigned integer too and would otherwise be
  // read as a number from 0 to 1.
  static void Read(FieldContext&, const Json& json, T& value) {
    if constexpr (std::same_as<T, bool>) {
      value = json.AsBool();
    } else if constexpr (std::unsigned_integral<T> && sizeof(T) == 8) {
      // The largest of these numbers doesn't fit the signed 64-bit bounds that the other integers
      // use.
      value = detail::ReadLargeNumber(json);
    } else {
      using Limits = std::numeric_limits<T>;
      // The limits of T go along, 0 and 255 for a uint8_t, because the cast alone would silently
      // wrap a larger number.
      value = static_cast<T>(detail::ReadWholeNumber(json, Limits::min(), Limits::max()));
    }
  }
  static Json Write(FieldContext&, T value) { return value; }
};

template <std::floating_point T>
struct JsonForm<T> {
  static void Read(FieldContext&, const Json& json, T& value) { value = static_cast<T>(json.AsDouble()); }
  static Json Write(FieldContext&, T value) { return value; }
};

template <NamedEnum T>
struct JsonForm<T> {
  static void Read(FieldContext&, const Json& json, T& value) {
    using Limits = std::numeric_limits<std::underlying_type_t<T>>;
    // The bounds travel as int64_t, so an enumeration based on uint64_t doesn't compile here.
    static_assert(std::in_range<int64_t>(Limits::max()));
    value =
        static_cast<T>(detail::ReadEnum(json, detail::TableOfEnum<T>(), TypeName<T>(), Limits::min(), Limits::max()));
  }
  static Json Write(FieldContext&, T value) {
    return detail::WriteEnum(static_cast<int64_t>(value), detail::TableOfEnum<T>());
  }
};

template <>
struct JsonForm<std::string> {
  static void Read(FieldContext&, const Json& json, std::string& text) { text = json.AsText(); }
  static Json Write(FieldContext&, const std::string& text) { return text; }
};

template <>
struct JsonForm<Decimal> {
  static void Read(FieldContext& context, const Json& json, Decimal& value);
  static Json Write(FieldContext& context, const Decimal& value);
};

/// ISO 8601.
template <>
struct JsonForm<DateTime> {
  static void Read(FieldContext& context, const Json& json, DateTime& value);
  static Json Write(FieldContext& context, const DateTime& value);
};

/// "[-][d.]hh:mm:ss[.fffffff]"
template <>
struct JsonForm<TimeSpan> {
  static void Read(FieldContext& context, const Json& json, TimeSpan& value);
  static Json Write(FieldContext& context, const TimeSpan& value);
};

template <>
struct JsonForm<Json> {
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext&, const Json& json, Json& value) { value = json; }
  static Json Write(FieldContext&, const Json& value) { return value; }
  static bool IsDefault(const Json& value) { return !value; }
};

// Compiled once, in fields.cpp.
extern template struct detail::FunctionsOf<bool, JsonForm<bool>>;
extern template struct detail::FunctionsOf<int, JsonForm<int>>;
extern template struct detail::FunctionsOf<int64_t, JsonForm<int64_t>>;
extern template struct detail::FunctionsOf<float, JsonForm<float>>;
extern template struct detail::FunctionsOf<double, JsonForm<double>>;
extern template struct detail::FunctionsOf<std::string, JsonForm<std::string>>;
extern template struct detail::FunctionsOf<Json, JsonForm<Json>>;
// A type added to these lines needs its matching instantiation in a source file, or linking fails.
// Types not listed are instantiated wherever they are used.
extern template struct detail::ListAccess<std::vector<int>>;
extern template struct detail::ListAccess<std::vector<std::string>>;

}  // namespace velkor
