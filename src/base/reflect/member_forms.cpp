/*
 * Converts members whose JSON differs from the usual form of their type: rounded integers, texts
 * that are written as numbers, and maps kept as arrays of objects. Both map tables share
 * `ReadEntries` and `WriteEntries` and differ in the names they pass. "Id" with an empty value
 * name merges each value into the object that carries its key, while "Key" and "Value" keep the
 * two apart. Copying and the test for emptiness go to `kMapFunctions`, since in memory it is the
 * same map.
 */
#include "base/reflect/member_forms.h"

#include "base/decimal.h"
#include "base/reflect/record_check.h"

#include <fmt/format.h>

namespace velkor::detail {

// Rounds as a decimal, without a detour through double that could change long numbers. What is
// neither null nor a number passes through, and the conversion in `Read` decides about it.
Json RoundedForm::Round(const Json& json) {
  if (json.IsNull()) return 0;
  return json.IsNumber() ? Json(json.AsDecimal().Round()) : json;
}

Json NumericTextForm::Write(FieldContext&, const std::string& text) {
  // Only plain numbers: a text like 1e3 stays as it is.
  const bool isPlain = !text.empty() && text.find_first_not_of("+-.0123456789") == text.npos;
  // The filter looks only at the characters, so "1-2" gets this far too. A text from which no
  // number results is written as it is.
  const auto number = isPlain ? Decimal::Parse(text) : std::nullopt;
  if (!number) return text;
  // A whole number loses its fraction digits: 5.00 equals its truncated value, which is written
  // instead. 2.5 doesn't, and is written as parsed.
  return *number == number->Truncate() ? number->Truncate() : *number;
}

namespace {

/// `keyName` is the member that holds the key. Values are beside their keys, or in `valueName` if it has one.
void ReadEntries(FieldContext& context, const Json& json, void* map, const MapType& type, std::string_view keyName,
                 std::string_view valueName) {
  const JsonItems items = json.Items();
  // All entries are made at once, so this pointer stays valid through the loop and can step by
  // `entrySize`.
  char* entry = type.renew(map, json.Size()).first;
  // Serves as the set of keys seen so far.
  Json keys = Json::Object();
  size_t index = 0;
  for (const Json& item : items) {
    const Json& id = item[keyName];
    if (!id) throw JsonError(fmt::format("expected a member \"{}\"", keyName), JsonPlace{{}, index}.ToText());
    // Only checkers get places named by key, such as "[hat]"; otherwise the index serves and no
    // text is built. The string must outlive `place`, which only views it.
    const std::string name = RecordCheck::Current() ? fmt::format("[{}]", id.AsText()) : "";
    // The null view is needed for `ToText` to fall back to the index, as an empty string would
    // count as a key. The increment makes `index` the number of items up to and including this
    // one.
    const JsonPlace place{name.empty() ? std::string_view() : name, index++};
    // A repeated key doesn't make the set grow. For a, b, a the third item has `index` 3 but the
    // set has 2 members, so it throws.
    if (keys.Set(id.AsText(), true).Size() < index) {
      throw JsonError(fmt::format("Key {} already exists in the dictionary.", id.AsText()));
    }
    const auto [key, value] = type.partsOf(entry);
    type.key->Read(context, id, key);
    ReadAt(place, context, valueName.empty() ? item : item[valueName], value, *type.value);
    if (RecordCheck* check = RecordCheck::Current()) {
      const std::string keyPath = JoinJsonPath(place.ToText(), keyName);
      // A value read from the whole item also meets the member with the key, which its record may
      // not list. What was noted at that path is no mistake, so it is taken out again.
      std::erase_if(check->mistakes, [&](const RecordCheck::Mistake& key) { return key.path == keyPath; });
    }
    entry += type.entrySize;
  }
  type.finish(map);
}

Json WriteEntries(FieldContext& context, const void* map, const MapType& type, std::string_view keyName,
                  std::string_view valueName) {
  // Readers of these arrays expect short entries; the rest of the document follows suit.
  context.omitDefaults = true;
  // `entries` takes a pointer without const because reading uses it too; nothing is changed
  // through it here.
  const auto [first, count] = type.entries(const_cast<void*>(map));
  Json array = Json::Array();
  for (size_t i = 0; i < count; ++i) {
    const auto [key, value] = type.partsOf(first + i * type.entrySize);
    Json entry = Json::Object({{keyName, type.key->Write(context, key)}});
    Json written = type.value->Write(context, value);
    if (valueName.empty()) {
      // The value must write an object here, whose members follow the key in the same object. They
      // share one set of names with it.
      for (const auto& [name, member] : written.Members()) entry.Set(name, member);
    } else {
      entry.Set(valueName, std::move(written));
    }
    array.Append(std::move(entry));
  }
  return array;
}

void CopyEntries(FieldContext& context, const void* from, void* to, const void* details) {
  kMapFunctions.copy(context, from, to, details);
}
bool HasNoEntries(const void* map, const void* details) { return kMapFunctions.isDefault(map, details); }

}  // namespace

// The details must be a `MapType`, as `kMemberType` for `IdArrayForm` provides. The member names
// are fixed inside the functions, hence one table for each form.
constinit const FieldType::Functions kIdArrayFunctions{
    [](FieldContext& context, const Json& json, void* map, const void* details) {
      ReadEntries(context, json, map, *static_cast<const MapType*>(details), "Id", "");
    },
    [](FieldContext& context, const void* map, const void* details) {
      return WriteEntries(context, map, *static_cast<const MapType*>(details), "Id", "");
    },
    &CopyEntries, &HasNoEntries};

constinit const FieldType::Functions kKeyValueArrayFunctions{
    [](FieldContext& context, const Json& json, void* map, const void* details) {
      ReadEntries(context, json, map, *static_cast<const MapType*>(details), "Key", "Value");
    },
    [](FieldContext& context, const void* map, const void* details) {
      return WriteEntries(context, map, *static_cast<const MapType*>(details), "Key", "Value");
    },
    &CopyEntries, &HasNoEntries};

}  // namespace velkor::detail
