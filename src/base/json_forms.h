/*
 * Converts C++ values to and from JSON and copies them, by a form chosen for each type at compile
 * time. JsonForm holds the typed functions; kFieldType wraps them into a table of plain function
 * pointers, through which records, lists and maps are handled by shared code that sees untyped
 * pointers. A struct takes part by having a Describe function, which presents its members to a
 * Fields object. Lists and maps pass on the table of their item type, so nested types work without
 * further code. One FieldContext goes along through all levels of an operation.
 */
#pragma once

#include "base/date_time.h"
#include "base/enum_names.h"
#include "base/json.h"
#include "base/ordered_map.h"
#include "base/type_key.h"

#include <array>
#include <concepts>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace velkor {

class Fields;

/// Goes with one reading, writing or copying to every field. Derive it to give your own forms what they need, such as
/// the scene in which references are looked up.
class FieldContext {
 public:
  FieldContext() = default;
  // Contexts are meant to be derived from, and this lets one be destroyed through a pointer to the
  // base.
  virtual ~FieldContext() = default;

  bool omitDefaults = false;         // when writing
  std::vector<std::string> missing;  // after reading: paths of required members that weren't there
};

/// How a type stands in JSON. Specialise it for a type of your own, or write a struct like it for single members:
///
///   template <> struct JsonForm<Color> {
///     static void Read(FieldContext& context, const Json& json, Color& color);
///     static Json Write(FieldContext& context, const Color& color);
///   };
///
/// It may also have `Copy(context, from, to)` where assignment isn't enough, `IsDefault(value)`, and
/// `kReadsNull = true` to be called for null, which otherwise leaves the value as it is.
template <class T>
struct JsonForm;

/// The functions of one field type, compiled once.
struct FieldType {
  // The table doesn't check what a pointer refers to: each function casts it to the type that the
  // table was made for, so field and table must be kept together.
  void (*read)(FieldContext& context, const Json& json, void* field);
  Json (*write)(FieldContext& context, const void* field);
  void (*copy)(FieldContext& context, const void* from, void* to);
  bool (*isDefault)(const void* field);
  bool readsNull;
  TypeKey type;
};

namespace detail {

// The untyped pointer must have come from a T itself. One to a base class or to an optional around
// the T would be cast wrongly without notice.
template <class T, class Form>
void ReadAs(FieldContext& context, const Json& json, void* field) {
  Form::Read(context, json, *static_cast<T*>(field));
}

template <class T, class Form>
Json WriteAs(FieldContext& context, const void* field) {
  return Form::Write(context, *static_cast<const T*>(field));
}

// Prefers the form's own Copy and otherwise assigns. Assignment is what makes shared pointers
// share their record, as their form has no Copy, while a unique pointer has one that makes a new
// object.
template <class T, class Form>
void CopyAs(FieldContext& context, const void* from, void* to) {
  if constexpr (requires(const T& a, T& b) { Form::Copy(context, a, b); }) {
    Form::Copy(context, *static_cast<const T*>(from), *static_cast<T*>(to));
  } else {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
  }
}

// Asks the form first, then compares with a fresh T, and answers no where neither is possible. The
// fresh value is that of the type: for an int it is 0, even if the struct gives the member another
// initial value.
template <class T, class Form>
bool IsDefaultAs(const void* field) {
  const T& value = *static_cast<const T*>(field);
  if constexpr (requires { Form::IsDefault(value); }) {
    return Form::IsDefault(value);
  } else if constexpr (std::equality_comparable<T> && std::default_initializable<T>) {
    return value == T();
  } else {
    return false;
  }
}

}  // namespace detail

template <class T, class Form = JsonForm<T>>
inline constexpr FieldType kFieldType{&detail::ReadAs<T, Form>, &detail::WriteAs<T, Form>, &detail::CopyAs<T, Form>,
                                      &detail::IsDefaultAs<T, Form>, requires {Form::kReadsNull;
}  // namespace velkor
, KeyOf<T>()
}
;

/// Reads a value into the field unless it is missing, or null where that isn't a value.
void ReadField(FieldContext& context, const Json& json, void* field, const FieldType& type);

namespace detail {

// The compiled core of the forms below.

/// Where a value stands in its array or object.
struct JsonPlace {
  std::string_view key;  // null for items
  size_t index = 0;
  // Goes by the pointer and not by the length, so an empty key that points to characters is still
  // a key. The third item of a list becomes "[2]".
  std::string ToText() const { return key.data() ? std::string(key) : "[" + std::to_string(index) + "]"; }
};
/// `ReadField` that adds the place to the paths of errors and missing members.
void ReadFieldAt(const JsonPlace& place, FieldContext& context, const Json& json, void* field, const FieldType& type);

using Describer = void (*)(Fields& fields, void* record);
// A record arrives without its type, so the describer must be the one made for that type; it turns
// the pointer back and names the members. Copying also needs the size in bytes.
void ReadRecord(FieldContext& context, const Json& json, void* record, Describer describe);
Json WriteRecord(FieldContext& context, const void* record, Describer describe);
void CopyRecord(FieldContext& context, const void* from, void* to, size_t size, Describer describe);
std::vector<std::string_view> KeysOf(const void* record, Describer describe);

// The limits are those of the target type, so that the caller may narrow the result.
int64_t ReadWholeNumber(const Json& json, int64_t smallest, int64_t largest);
// Separate from the above because values over 9223372036854775807 don't fit into a signed 64-bit
// number.
uint64_t ReadLargeNumber(const Json& json);
int64_t ReadEnum(const Json& json, const EnumTable& table, std::string_view typeName);
Json WriteEnum(int64_t value, const EnumTable& table);

/// What the core needs to know of a list or map type.
struct ListType {
  // Table for one item; at returns addresses that fit it.
  const FieldType* item;
  void (*resize)(void* list, size_t size);  // to that many fresh items
  size_t (*size)(const void* list);
  void* (*at)(void* list, size_t index);
};
void ReadList(FieldContext& context, const Json& json, void* list, const ListType& type);
Json WriteList(FieldContext& context, const void* list, const ListType& type);
void CopyList(FieldContext& context, const void* from, void* to, const ListType& type);

// Entries are reached by number and not by key, which keeps the key type out of the shared code.
// Keys have a table of their own, as they too are read and written by a form.
struct MapType {
  const FieldType* key;
  const FieldType* value;
  void (*clear)(void* map);
  void* (*add)(void* map, FieldContext& context, const Json& key);  // returns the place of the value
  size_t (*size)(const void* map);
  const void* (*keyAt)(const void* map, size_t index);
  void* (*valueAt)(void* map, size_t index);
};
void ReadMap(FieldContext& context, const Json& json, void* map, const MapType& type);
Json WriteMap(FieldContext& context, const void* map, const MapType& type);
void CopyMap(FieldContext& context, const void* from, void* to, const MapType& type);

// Gives the Describe function of a type the plain signature that the core calls. Describe is found
// by its arguments, so it may stand in the namespace of the type that it describes.
template <class T>
void DescribeAny(Fields& fields, void* record) {
  Describe(fields, *static_cast<T*>(record));
}

// Works for containers whose items lie one behind the other, since an item's address is computed
// from data().
template <class T>
constexpr ListType kListType{&kFieldType<typename T::value_type>,
                             [](void* list, size_t size) {
                               // Clearing first makes all items new. With resize alone, reading
                               // two records into a list of three would leave old contents in
                               // members that the JSON doesn't mention.
                               static_cast<T*>(list)->clear();
                               static_cast<T*>(list)->resize(size);
                             },
                             [](const void* list) { return static_cast<const T*>(list)->size(); },
                             [](void* list, size_t index) -> void* { return static_cast<T*>(list)->data() + index; }};

// One table for each combination of key, value and map type, from functions without captures,
// which turn into plain pointers.
template <class Key, class Value, class Map = OrderedMap<Key, Value>>
constexpr MapType kMapType{
    &kFieldType<Key>,
    &kFieldType<Value>,
    [](void* map) { static_cast<Map*>(map)->Clear(); },
    [](void* map, FieldContext& context, const Json& json) -> void* {
      // The key is read completely before the map is touched, so a key that can't be read adds no
      // entry.
      Key key{};
      JsonForm<Key>::Read(context, json, key);
      return &(*static_cast<Map*>(map))[key];
    },
    [](const void* map) { return static_cast<const Map*>(map)->Size(); },
    [](const void* map, size_t index) -> const void* { return &static_cast<const Map*>(map)->EntryAt(index).first; },
    [](void* map, size_t index) -> void* { return &static_cast<Map*>(map)->EntryAt(index).second; }};

}  // namespace detail

// Asks only whether the call compiles. Limited to classes, so that enums and numbers stay with
// their own forms.
template <class T>
concept Described = std::is_class_v<T> && requires(Fields& fields, T& record) { Describe(fields, record); };

// Hands the address of the record over with the describer for exactly this type; the two must not
// be mixed.
template <Described T>
struct JsonForm<T> {
  static void Read(FieldContext& context, const Json& json, T& record) {
    detail::ReadRecord(context, json, &record, &detail::DescribeAny<T>);
  }
  static Json Write(FieldContext& context, const T& record) {
    return detail::WriteRecord(context, &record, &detail::DescribeAny<T>);
  }
  static void Copy(FieldContext& context, const T& from, T& to) {
    detail::CopyRecord(context, &from, &to, sizeof(T), &detail::DescribeAny<T>);
  }
  // A record doesn't count as default, whatever its members hold. Without this, one that has ==
  // would be compared with a fresh record.
  static bool IsDefault(const T&) { return false; }
};

// Serves all integer types, with bool picked out first because it counts as an integral type too.
template <std::integral T>
struct JsonForm<T> {
  static void Read(FieldContext&, const Json& json, T& value) {
    if constexpr (std::same_as<T, bool>) {
      value = json.AsBool();
    } else if constexpr (std::unsigned_integral<T> && sizeof(T) == 8) {
      // The upper limit of such a type doesn't fit the signed parameters used below.
      value = detail::ReadLargeNumber(json);
    } else {
      using Limits = std::numeric_limits<T>;
      // For uint8_t the limits are 0 and 255, for uint32_t 0 and 4294967295; both pairs fit
      // int64_t. The cast relies on the result lying between them.
      value = static_cast<T>(detail::ReadWholeNumber(json, Limits::min(), Limits::max()));
    }
  }
  static Json Write(FieldContext&, T value) { return value; }
};

// Numbers are read as double; for a float the cast then rounds to the nearest one it can hold.
template <std::floating_point T>
struct JsonForm<T> {
  static void Read(FieldContext&, const Json& json, T& value) { value = static_cast<T>(json.AsDouble()); }
  static Json Write(FieldContext&, T value) { return value; }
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

// Takes the JSON over as it is, for members whose content is open.
template <>
struct JsonForm<Json> {
  // Null is a value here like others and must replace what was in the field.
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext&, const Json& json, Json& value) { value = json; }
  static Json Write(FieldContext&, const Json& value) { return value; }
  static bool IsDefault(const Json& value) { return !value; }
};

// Converts between enum value and JSON by way of int64_t, so the code behind the table is the same
// for all enums.
template <NamedEnum T>
struct JsonForm<T> {
  static void Read(FieldContext&, const Json& json, T& value) {
    // The table holds names and values, while the type's name is passed separately.
    value = static_cast<T>(detail::ReadEnum(json, detail::TableOfEnum<T>(), TypeName<T>()));
  }
  static Json Write(FieldContext&, T value) {
    return detail::WriteEnum(static_cast<int64_t>(value), detail::TableOfEnum<T>());
  }
};

namespace detail {

// Puts an optional around another form: null stands for empty, and everything else is left to the
// inner form.
template <class T, class Form>
struct OptionalForm {
  // Otherwise null would leave the old value standing instead of clearing it.
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext& context, const Json& json, std::optional<T>& value) {
    // Emptied first, then filled from a fresh T, so nothing of the old value shows through where
    // the JSON lacks a member. If the inner form throws, the optional holds what was read so far.
    value.reset();
    if (json) Form::Read(context, json, value.emplace());
  }
  static Json Write(FieldContext& context, const std::optional<T>& value) {
    return value ? Form::Write(context, *value) : Json(nullptr);
  }
  // Source and target must be two objects: with one and the same, the reset would empty it before
  // it is looked at.
  static void Copy(FieldContext& context, const std::optional<T>& from, std::optional<T>& to) {
    to.reset();
    // Goes through CopyAs and not Form::Copy, because the inner form may have none.
    if (from) CopyAs<T, Form>(context, &*from, &to.emplace());
  }
  // Only empty is default. An optional that holds 0 is not, which keeps "not set" and "set to 0"
  // apart.
  static bool IsDefault(const std::optional<T>& value) { return !value; }
};

/// The form that a member names, which may be optional where its form isn't.
template <class T, class Form>
struct MemberForm {
  using Type = Form;
};
// The named form is made for the T inside, so it is wrapped; the member's form needs to know
// nothing of null.
template <class T, class Form>
struct MemberForm<std::optional<T>, Form> {
  using Type = OptionalForm<T, Form>;
};

}  // namespace detail

template <class T>
struct JsonForm<std::optional<T>> : detail::OptionalForm<T, JsonForm<T>> {};

// The pointer owns its record, and reading and copying make a new one each time. T must be default
// constructible.
template <class T>
struct JsonForm<std::unique_ptr<T>> {
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext& context, const Json& json, std::unique_ptr<T>& value) {
    // The old record is gone before the new one is read, so pointers to it become invalid. If
    // reading throws, the pointer already owns the partly read record.
    value = json ? std::make_unique<T>() : nullptr;
    if (value) JsonForm<T>::Read(context, json, *value);
  }
  static Json Write(FieldContext& context, const std::unique_ptr<T>& value) {
    return value ? JsonForm<T>::Write(context, *value) : Json(nullptr);
  }
  static void Copy(FieldContext& context, const std::unique_ptr<T>& from, std::unique_ptr<T>& to) {
    // As with optionals, source and target must differ, since this replaces the target's record
    // before the source is read.
    to = from ? std::make_unique<T>() : nullptr;
    // The table picks the form's Copy or plain assignment, whichever T has.
    if (from) kFieldType<T>.copy(context, from.get(), to.get());
  }
  static bool IsDefault(const std::unique_ptr<T>& value) { return !value; }
};

/// Copies share the record.
template <class T>
struct JsonForm<std::shared_ptr<T>> {
  using Record = std::remove_const_t<T>;
  // Null makes the pointer empty rather than leaving the old record in it.
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext& context, const Json& json, std::shared_ptr<T>& value) {
    value.reset();
    if (!json) return;
    // Read into a local first: the pointer may be to const, which allows no filling in, and so it
    // never refers to a half-read record. After an error it is empty, because of the reset above.
    auto record = std::make_shared<Record>();
    JsonForm<Record>::Read(context, json, *record);
    value = std::move(record);
  }
  static Json Write(FieldContext& context, const std::shared_ptr<T>& value) {
    return value ? JsonForm<Record>::Write(context, *value) : Json(nullptr);
  }
  static bool IsDefault(const std::shared_ptr<T>& value) { return !value; }
};

// Passes the list on with the table for its item type. Copying goes item by item, so items that
// need more than assignment get it.
template <class T>
struct JsonForm<std::vector<T>> {
  static void Read(FieldContext& context, const Json& json, std::vector<T>& list) {
    detail::ReadList(context, json, &list, detail::kListType<std::vector<T>>);
  }
  static Json Write(FieldContext& context, const std::vector<T>& list) {
    return detail::WriteList(context, &list, detail::kListType<std::vector<T>>);
  }
  static void Copy(FieldContext& context, const std::vector<T>& from, std::vector<T>& to) {
    detail::CopyList(context, &from, &to, detail::kListType<std::vector<T>>);
  }
  // Answers without looking at items. The general comparison with a fresh vector would need == for
  // T, which records often lack.
  static bool IsDefault(const std::vector<T>& list) { return list.empty(); }
};

// Needs functions of its own, as this vector packs its items into bits and has no addresses for
// them to give to the shared code.
template <>
struct JsonForm<std::vector<bool>> {
  static void Read(FieldContext& context, const Json& json, std::vector<bool>& list);
  static Json Write(FieldContext& context, const std::vector<bool>& list);
};

/// A shorter JSON array leaves the items behind its end as they are; a longer one is an error.
template <class T, size_t kSize>
struct JsonForm<std::array<T, kSize>> {
  static void Read(FieldContext& context, const Json& json, std::array<T, kSize>& list) {
    detail::ReadList(context, json, &list, kType);
  }
  static Json Write(FieldContext& context, const std::array<T, kSize>& list) {
    return detail::WriteList(context, &list, kType);
  }

 private:
  // Differs from the table for vectors in that nothing can be resized: the function merely rejects
  // too many items. Items are reached by taking the array's address for that of its first item.
  static constexpr detail::ListType kType{
      &kFieldType<T>,
      [](void*, size_t size) {
        // For an array of 3, two numbers in JSON pass and the third item stays as it was; four
        // numbers throw.
        if (size > kSize) throw JsonError("expected at most " + std::to_string(kSize) + " items");
      },
      [](const void*) { return kSize; },
      [](void* list, size_t index) -> void* { return static_cast<T*>(list) + index; }};
};

// Keys need a form as well as values, because both are converted by tables of their own.
template <class Key, class Value>
struct JsonForm<OrderedMap<Key, Value>> {
  using Map = OrderedMap<Key, Value>;
  static void Read(FieldContext& context, const Json& json, Map& map) {
    detail::ReadMap(context, json, &map, detail::kMapType<Key, Value>);
  }
  static Json Write(FieldContext& context, const Map& map) {
    return detail::WriteMap(context, &map, detail::kMapType<Key, Value>);
  }
  // Copies through the tables and not by assigning the map, so that values with a Copy of their
  // own, such as unique pointers, work too.
  static void Copy(FieldContext& context, const Map& from, Map& to) {
    detail::CopyMap(context, &from, &to, detail::kMapType<Key, Value>);
  }
  // Looks at the size alone, so neither keys nor values need a comparison for this.
  static bool IsDefault(const Map& map) { return map.IsEmpty(); }
};

}  // namespace velkor
