/*
 * Reads C++ values from JSON, writes them back and copies them, knowing each type only through
 * tables of functions. A record's describer hands its fields to one of four visitors, which read,
 * write, copy or list them; lists and maps are reached through their ListType or MapType. Each
 * level calls the functions of the next type down, so nesting is plain recursion. On the way back
 * out, ReadFieldAt puts the path in front of errors and of the missing keys gathered in the shared
 * context.
 */
#include "base/fields.h"

#include "base/decimal.h"

#include <fmt/format.h>

#include <charconv>

namespace velkor {

// A null leaves the field as it was, unless its type asks to see nulls.
void ReadField(FieldContext& context, const Json& json, void* field, const FieldType& type) {
  if (json || (json.IsNull() && type.readsNull)) type.read(context, json, field);
}

void JsonForm<Decimal>::Read(FieldContext&, const Json& json, Decimal& value) { value = json.AsDecimal(); }
Json JsonForm<Decimal>::Write(FieldContext&, const Decimal& value) { return value; }

void JsonForm<DateTime>::Read(FieldContext&, const Json& json, DateTime& value) {
  const auto date = DateTime::Parse(json.AsText());
  if (!date) throw JsonError("expected a date, found " + json.Describe());
  value = *date;
}
Json JsonForm<DateTime>::Write(FieldContext&, const DateTime& value) { return value.ToIso(); }

void JsonForm<TimeSpan>::Read(FieldContext&, const Json& json, TimeSpan& value) {
  const auto span = ParseTimeSpan(json.AsText());
  if (!span) throw JsonError("expected a time span, found " + json.Describe());
  value = *span;
}
Json JsonForm<TimeSpan>::Write(FieldContext&, const TimeSpan& value) { return ToText(value); }

// This list packs its items into bits, so no item has an address that `ListType::at` could return.
// It is therefore read and written item by item here.
void JsonForm<std::vector<bool>>::Read(FieldContext&, const Json& json, std::vector<bool>& list) {
  list.clear();
  // A null item becomes false instead of an error, so the positions of the others don't shift.
  for (const Json& item : json.Items()) list.push_back(item && item.AsBool());
}
Json JsonForm<std::vector<bool>>::Write(FieldContext&, const std::vector<bool>& list) {
  Json array = Json::Array();
  for (const bool item : list) array.Append(item);
  return array;
}

namespace detail {

namespace {

class RecordReader final : public Fields {
 public:
  RecordReader(FieldContext& context, const Json& json) : context_(context), json_(json) {}

 private:
  void OnField(const Field& field) override {
    // `position_` moves to just behind the member last found. When the JSON has its keys in the
    // order of the fields, each lookup hits at the first try: finding member 0 makes the next one
    // start at member 1.
    const Json& value = json_.Find(field.key, position_);
    if (value.IsMissing()) {
      // Not thrown at once, so that one pass gathers the missing keys of the whole tree. The key
      // is bare here; the calls of ReadFieldAt around this record add the path.
      if (field.required) context_.missing.emplace_back(field.key);
      return;
    }
    ReadFieldAt({field.key}, context_, value, field.place, *field.type);
  }

  FieldContext& context_;
  const Json& json_;
  size_t position_ = 0;
};

class RecordWriter final : public Fields {
 public:
  explicit RecordWriter(FieldContext& context) : context_(context) {}
  Json json = Json::Object();

 private:
  void OnField(const Field& field) override {
    // A field left out here counts as missing when read back: its target stays untouched, and the
    // key is reported if the field is required.
    if (context_.omitDefaults && field.type->isDefault(field.place)) return;
    json.Set(field.key, field.type->write(context_, field.place));
  }

  FieldContext& context_;
};

/// Fields are members of their record, so the same field of the target lies at the same distance.
class RecordCopier final : public Fields {
 public:
  RecordCopier(FieldContext& context, const void* from, void* to, size_t size)
      : context_(context), from_(static_cast<const char*>(from)), to_(static_cast<char*>(to)), size_(size) {}

 private:
  void OnField(const Field& field) override {
    // A field that lies before the record gives a negative difference, which wraps to a huge
    // unsigned number. The single comparison below thus catches places on both sides of the
    // record.
    const auto distance = static_cast<size_t>(static_cast<const char*>(field.place) - from_);
    if (distance >= size_) throw std::logic_error(fmt::format("the field {} isn't a member of its record", field.key));
    field.type->copy(context_, field.place, to_ + distance);
  }

  FieldContext& context_;
  const char* from_;
  char* to_;
  size_t size_;
};

class KeyCollector final : public Fields {
 public:
  // Views without characters of their own: they last as long as the keys that the describer
  // passed.
  std::vector<std::string_view> keys;

 private:
  void OnField(const Field& field) override { keys.push_back(field.key); }
};

}  // namespace

void ReadFieldAt(const JsonPlace& place, FieldContext& context, const Json& json, void* field, const FieldType& type) {
  // Entries before this index come from fields read earlier and have their path from this level
  // already. Those added from here on belong to this field: a missing "name" becomes "[2].name" in
  // the list and "items[2].name" one level up.
  const size_t missing = context.missing.size();
  try {
    ReadField(context, json, field, type);
  } catch (const JsonError& error) {
    // `Within` returns a new error with the longer path, so each level that the error passes adds
    // its own place.
    throw error.Within(place.ToText());
  }
  for (size_t i = missing; i < context.missing.size(); ++i) {
    context.missing[i] = JoinJsonPath(place.ToText(), context.missing[i]);
  }
}

// `Describe` takes a record that can be changed, since reading needs one; writing and copying only look.

void ReadRecord(FieldContext& context, const Json& json, void* record, Describer describe) {
  json.Members();  // an error unless it is an object
  RecordReader reader(context, json);
  describe(reader, record);
}

Json WriteRecord(FieldContext& context, const void* record, Describer describe) {
  RecordWriter writer(context);
  describe(writer, const_cast<void*>(record));
  // A member of a local variable isn't moved by a plain return, so without the move the tree would
  // be copied.
  return std::move(writer.json);
}

void CopyRecord(FieldContext& context, const void* from, void* to, size_t size, Describer describe) {
  RecordCopier copier(context, from, to, size);
  describe(copier, const_cast<void*>(from));
}

std::vector<std::string_view> KeysOf(const void* record, Describer describe) {
  KeyCollector collector;
  describe(collector, const_cast<void*>(record));
  return std::move(collector.keys);
}

int64_t ReadWholeNumber(const Json& json, int64_t smallest, int64_t largest) {
  const int64_t value = json.AsLong();
  if (value >= smallest && value <= largest) return value;
  throw JsonError(fmt::format("expected a whole number from {} to {}, found {}", smallest, largest, value));
}

// AsLong ends at 2^63 - 1, so plain digits are parsed as unsigned first. 1e3 stops that parse at
// the "e" and -1 at its sign; both go on to ReadWholeNumber, which accepts the first as 1000 and
// rejects the second.
uint64_t ReadLargeNumber(const Json& json) {
  const std::string_view text = json.AsText();
  uint64_t value = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  if (error == std::errc() && end == text.end()) return value;
  return static_cast<uint64_t>(ReadWholeNumber(json, 0, std::numeric_limits<int64_t>::max()));
}

int64_t ReadEnum(const Json& json, const EnumTable& table, std::string_view typeName) {
  // Numbers aren't looked up in the table. A value without a name, which WriteEnum writes as a
  // number, can so be read back.
  if (json.IsNumber()) return json.AsLong();
  if (const auto value = table.Parse(json.AsText(), LetterCase::Ignored)) return *value;
  throw JsonError(fmt::format("expected a name of {}, found {}", typeName, json.Describe()));
}

Json WriteEnum(int64_t value, const EnumTable& table) {
  const std::string_view name = table.NameOf(value);
  return name.empty() ? Json(value) : Json(name);
}

void ReadList(FieldContext& context, const Json& json, void* list, const ListType& type) {
  // Comes before the resize, so that JSON of the wrong kind throws while the list is still as it
  // was.
  const JsonItems items = json.Items();
  type.resize(list, json.Size());
  size_t index = 0;
  for (const Json& item : items) {
    ReadFieldAt({{}, index}, context, item, type.at(list, index), *type.item);
    ++index;
  }
}

Json WriteList(FieldContext& context, const void* list, const ListType& type) {
  Json array = Json::Array();
  for (size_t index = 0, size = type.size(list); index < size; ++index) {
    array.Append(type.item->write(context, type.at(const_cast<void*>(list), index)));
  }
  return array;
}

void CopyList(FieldContext& context, const void* from, void* to, const ListType& type) {
  const size_t size = type.size(from);
  type.resize(to, size);
  for (size_t index = 0; index < size; ++index) {
    type.item->copy(context, type.at(const_cast<void*>(from), index), type.at(to, index));
  }
}

void ReadMap(FieldContext& context, const Json& json, void* map, const MapType& type) {
  // Checked before the map is cleared, for the same reason as in ReadList.
  const JsonMembers members = json.Members();
  type.clear(map);
  for (const auto& [key, value] : members) {
    ReadFieldAt({key}, context, value, type.add(map, context, key), *type.value);
  }
}

Json WriteMap(FieldContext& context, const void* map, const MapType& type) {
  Json object = Json::Object();
  for (size_t index = 0, size = type.size(map); index < size; ++index) {
    // Keys take the way through JSON because members are named by text: a key written as the
    // number 7 becomes "7". A key type that writes an array or object makes AsText throw.
    const Json key = type.key->write(context, type.keyAt(map, index));
    object.Set(key.AsText(), type.value->write(context, type.valueAt(const_cast<void*>(map), index)));
  }
  return object;
}

void CopyMap(FieldContext& context, const void* from, void* to, const MapType& type) {
  type.clear(to);
  for (size_t index = 0, size = type.size(from); index < size; ++index) {
    // `add` takes its key as JSON, hence the detour; the value is copied directly into the place
    // it returns.
    void* place = type.add(to, context, type.key->write(context, type.keyAt(from, index)));
    type.value->copy(context, type.valueAt(const_cast<void*>(from), index), place);
  }
}

}  // namespace detail
}  // namespace velkor
