/*
 * Converts members whose JSON differs from their usual form: texts that become numbers, and maps
 * that become arrays of objects. The map functions work on untyped pointers through the functions
 * in `MapType`, so one copy serves the templates of every key and value type.
 */
#include "base/member_forms.h"

#include "base/decimal.h"

#include <fmt/format.h>

namespace velkor::detail {

Json NumericTextForm::Write(FieldContext&, const std::string& text) {
  // Only plain numbers: a text like 1e3 stays as it is.
  const bool isPlain = !text.empty() && text.find_first_not_of("+-.0123456789") == text.npos;
  const auto number = isPlain ? Decimal::Parse(text) : std::nullopt;
  // Whatever doesn't parse, such as "1-2" or an empty text, is written unchanged.
  if (!number) return text;
  return *number == number->Truncate() ? number->Truncate() : *number;
}

void ReadEntries(FieldContext& context, const Json& json, void* map, const MapType& type, EntryForm form) {
  const std::string_view keyName = form == EntryForm::WithId ? "Id" : "Key";
  const JsonItems items = json.Items();
  type.clear(map);
  size_t index = 0;
  for (const Json& item : items) {
    const Json& key = item[keyName];
    if (!key) throw JsonError(fmt::format("expected a member \"{}\"", keyName), JsonPlace{{}, index}.ToText());
    void* place = type.add(map, context, key);
    // Each entry must make the map grow by one. At index 2 the size has to become 3; if it is
    // still 2, the key was there before.
    if (type.size(map) == index) {
      throw JsonError(fmt::format("Key {} already exists in the dictionary.", key.AsText()));
    }
    ReadFieldAt({{}, index}, context, form == EntryForm::WithId ? item : item["Value"], place, *type.value);
    ++index;
  }
}

// With `WithId` the value's members are merged into the object that holds the key, so the value
// must be written as an object. `KeyAndValue` takes any value.
Json WriteEntries(FieldContext& context, const void* map, const MapType& type, EntryForm form) {
  // Readers of these arrays expect short entries; the rest of the document follows suit.
  context.omitDefaults = true;
  Json array = Json::Array();
  for (size_t index = 0, size = type.size(map); index < size; ++index) {
    const Json key = type.key->write(context, type.keyAt(map, index));
    const Json value = type.value->write(context, type.valueAt(const_cast<void*>(map), index));
    if (form == EntryForm::KeyAndValue) {
      array.Append(Json::Object({{"Key", key}, {"Value", value}}));
      continue;
    }
    Json entry = Json::Object({{"Id", key}});
    for (const auto& [name, member] : value.Members()) entry.Set(name, member);
    array.Append(std::move(entry));
  }
  return array;
}

}  // namespace velkor::detail
