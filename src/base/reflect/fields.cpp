#include "base/reflect/fields.h"

#include "base/decimal.h"
#include "base/reflect/accepted_defaults.h"
#include "base/reflect/field_rules.h"
#include "base/text/letter_case.h"
#include "base/text/nearest_name.h"
#include "base/time/date_time.h"

#include <fmt/format.h>

#include <charconv>

namespace velkor {

template struct detail::FunctionsOf<bool, JsonForm<bool>>;
template struct detail::FunctionsOf<int, JsonForm<int>>;
template struct detail::FunctionsOf<int64_t, JsonForm<int64_t>>;
template struct detail::FunctionsOf<float, JsonForm<float>>;
template struct detail::FunctionsOf<double, JsonForm<double>>;
template struct detail::FunctionsOf<std::string, JsonForm<std::string>>;
template struct detail::FunctionsOf<Json, JsonForm<Json>>;
template struct detail::ListAccess<std::vector<int>>;
template struct detail::ListAccess<std::vector<std::string>>;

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

void JsonForm<std::vector<bool>>::Read(FieldContext&, const Json& json, std::vector<bool>& list) {
  list.clear();
  for (const Json& item : json.Items()) list.push_back(item && item.AsBool());
}
Json JsonForm<std::vector<bool>>::Write(FieldContext&, const std::vector<bool>& list) {
  Json array = Json::Array();
  for (const bool item : list) array.Append(item);
  return array;
}

void Fields::Add(std::string_view key, void* place, const FieldType& type, bool required) {
  static_cast<FieldVisitor*>(this)->OnField({key, place, &type, required});
}

void Fields::AddMessage(std::string_view name, const velkor::Message& message) {
  static_cast<FieldVisitor*>(this)->OnMessage(name, message);
}

static constinit thread_local RecordCheck* recordCheck = nullptr;
static constinit thread_local bool acceptsDefaults = false;

AcceptedDefaults::AcceptedDefaults() : outer_(std::exchange(acceptsDefaults, true)) {}
AcceptedDefaults::~AcceptedDefaults() { acceptsDefaults = outer_; }

RecordCheck::RecordCheck() : outer_(std::exchange(recordCheck, this)) {}
RecordCheck::~RecordCheck() { recordCheck = outer_; }
RecordCheck* RecordCheck::Current() { return recordCheck; }

void RecordCheck::AddUnknownKey(std::string_view key, const std::vector<std::string_view>& known) {
  mistakes.push_back({std::string(key), "there is no such key" + SuggestName(key, known)});
}

void RecordCheck::Add(std::string_view place, const RecordCheck& inner) {
  for (const Mistake& mistake : inner.mistakes) {
    mistakes.push_back(mistake);
    mistakes.back().path = JoinJsonPath(place, mistake.path);
  }
  for (const Name& name : inner.names) {
    names.push_back(name);
    names.back().path = JoinJsonPath(place, name.path);
  }
}

namespace detail {

namespace {

void AddPlace(const JsonPlace& place, std::string& path) { path = JoinJsonPath(place.ToText(), path); }

void CollectUnknownKeys(const Json& json, const std::vector<std::string_view>& known) {
  for (const auto& [key, value] : json.Members()) {
    const auto matches = [&key](std::string_view other) { return EqualIgnoringCase(key, other); };
    if (std::ranges::none_of(known, matches)) recordCheck->AddUnknownKey(key, known);
  }
}

bool IsAbove(const Json& value, const Json& bound) {
  if (value.IsNumber() && bound.IsNumber()) return value.AsDecimal() > bound.AsDecimal();
  const auto first = DateTime::Parse(value.AsText("")), last = DateTime::Parse(bound.AsText(""));
  return first && last && *first > *last;
}

/// No minimum is above its maximum, and nothing ends before it starts.
void CheckBounds(const Json& json) {
  for (const auto& [key, value] : json.Members()) {
    for (const auto& [low, high] : {std::pair<std::string_view, std::string_view>("Min", "Max"), {"Start", "End"}}) {
      const size_t place = key.find(low);
      if (place == key.npos) continue;
      const std::string other = std::string(key).replace(place, low.size(), high);
      if (const bool hasAngles = low == "Start" && value.IsNumber(); hasAngles || !IsAbove(value, json[other]))
        continue;
      recordCheck->mistakes.push_back(
          {std::string(key), fmt::format("{} is above {}, {}", value.ToText(), other, json[other].ToText())});
    }
  }
}

/// What holds without a word.
void CheckNumberByKey(std::string_view key, const Json& json) {
  constexpr std::string_view kTimes[] = {"Time", "Delay", "Duration", "Interval", "INTERVAL", "MS", "Seconds"};
  constexpr std::string_view kShares[] = {"Chance", "Volume", "Alpha"};
  const auto endsKey = [key](std::string_view end) { return key.ends_with(end); };
  const bool isShare = std::ranges::any_of(kShares, endsKey);
  if (!isShare && std::ranges::none_of(kTimes, endsKey)) return;
  if (!isShare && json.IsNumber() && json.AsDouble() == -1) return;  // usual for "never"
  RecordCheck& outer = *recordCheck;
  RecordCheck check;
  (isShare ? RangeRule{0, 1} : RangeRule{0}).Check(json, check);
  outer.Add(key, check);
}

/// Inline, for lists with many items.
[[gnu::always_inline]] inline void ReadHere(const JsonPlace& place, FieldContext& context, const Json& json,
                                            void* field, const FieldType& type) {
  const size_t missing = context.missing.size();
  const size_t mistakes = recordCheck ? recordCheck->mistakes.size() : 0;
  const size_t names = recordCheck ? recordCheck->names.size() : 0;
  try {
    type.Read(context, json, field);
  } catch (const JsonError& error) {
    throw error.Within(place.ToText());
  }
  for (size_t i = missing; i < context.missing.size(); ++i) AddPlace(place, context.missing[i]);
  if (!recordCheck) return;
  for (size_t i = mistakes; i < recordCheck->mistakes.size(); ++i) AddPlace(place, recordCheck->mistakes[i].path);
  for (size_t i = names; i < recordCheck->names.size(); ++i) AddPlace(place, recordCheck->names[i].path);
}

class RecordReader final : public FieldVisitor {
 public:
  RecordReader(FieldContext& context, const Json& json) : context_(context), json_(json) {
    if (recordCheck) said = json;
  }

  Json said;  // while it is checked: the JSON without accepted defaults

 private:
  void OnField(const Field& field) override {
    const Json& value = json_.Find(field.key, position_);
    if (value.IsMissing()) {
      if (!field.required) return;
      context_.missing.emplace_back(field.key);
      if (recordCheck) recordCheck->mistakes.push_back({std::string(field.key), "is missing, but required"});
      return;
    }
    if (!recordCheck) return ReadHere({field.key}, context_, value, field.place, *field.type);
    const bool mayBeDefault = acceptsDefaults && value.IsNumber() && !field.required;
    const Json before = mayBeDefault ? field.type->Write(context_, field.place) : Json();
    const size_t mistakes = recordCheck->mistakes.size(), names = recordCheck->names.size();
    ReadHere({field.key}, context_, value, field.place, *field.type);
    CheckNumberByKey(field.key, value);
    if (!mayBeDefault || field.type->Write(context_, field.place) != before) return;
    recordCheck->mistakes.resize(mistakes);
    recordCheck->names.resize(names);
    said.Remove(field.key);
  }

  FieldContext& context_;
  const Json& json_;
  size_t position_ = 0;
};

class RecordWriter final : public FieldVisitor {
 public:
  explicit RecordWriter(FieldContext& context) : context_(context) {}
  Json json = Json::Object();

 private:
  void OnField(const Field& field) override {
    if (context_.omitDefaults && field.type->IsDefault(field.place)) return;
    json.Set(field.key, field.type->Write(context_, field.place));
  }

  FieldContext& context_;
};

/// Fields are members of their record, so the same field of the target lies at the same distance.
class RecordCopier final : public FieldVisitor {
 public:
  RecordCopier(FieldContext& context, const void* from, void* to, size_t size)
      : context_(context), from_(static_cast<const char*>(from)), to_(static_cast<char*>(to)), size_(size) {}

 private:
  void OnField(const Field& field) override {
    const auto distance = static_cast<size_t>(static_cast<const char*>(field.place) - from_);
    if (distance >= size_) throw std::logic_error(fmt::format("the field {} isn't a member of its record", field.key));
    field.type->Copy(context_, field.place, to_ + distance);
  }

  FieldContext& context_;
  const char* from_;
  char* to_;
  size_t size_;
};

class KeyCollector final : public FieldVisitor {
 public:
  std::vector<std::string_view> keys;

 private:
  void OnField(const Field& field) override { keys.push_back(field.key); }
};

}  // namespace

void ReadAt(const JsonPlace& place, FieldContext& context, const Json& json, void* field, const FieldType& type) {
  ReadHere(place, context, json, field, type);
}

// `Describe` takes a record that can be changed, since reading needs one; writing and copying only look.

std::vector<std::string_view> KeysOf(const void* record, const RecordType& type) {
  KeyCollector collector;
  type.describe(collector, const_cast<void*>(record));
  return std::move(collector.keys);
}

constinit const FieldType::Functions kRecordFunctions{
    [](FieldContext& context, const Json& json, void* record, const void* details) {
      if (!json.IsObject()) json.Members();  // says what it is instead
      RecordReader reader(context, json);
      static_cast<const RecordType*>(details)->describe(reader, record);
      if (!recordCheck) return;
      CollectUnknownKeys(json, KeysOf(record, *static_cast<const RecordType*>(details)));
      CheckBounds(reader.said);
    },
    [](FieldContext& context, const void* record, const void* details) {
      RecordWriter writer(context);
      static_cast<const RecordType*>(details)->describe(writer, const_cast<void*>(record));
      return std::move(writer.json);
    },
    [](FieldContext& context, const void* from, void* to, const void* details) {
      const auto& type = *static_cast<const RecordType*>(details);
      RecordCopier copier(context, from, to, type.size);
      type.describe(copier, const_cast<void*>(from));
    },
    [](const void*, const void*) { return false; }};

/// Saves the indirect call for each item, as these lists are long in the replies of slots.
static void ReadNumbers(FieldContext& context, const Json* items, size_t size, int* numbers) {
  size_t index = 0;
  try {
    for (; index < size; ++index) {
      if (items[index]) JsonForm<int>::Read(context, items[index], numbers[index]);
    }
  } catch (const JsonError& error) {
    throw error.Within(JsonPlace{{}, index}.ToText());
  }
}

constinit const FieldType::Functions kListFunctions{
    [](FieldContext& context, const Json& json, void* list, const void* details) {
      const auto& type = *static_cast<const ListType*>(details);
      if (!json.IsArray()) json.Items();  // says what it is instead
      const size_t size = json.Size();
      char* place = type.renew(list, size).first;
      const Json* item = &json[0];
      if (type.item == &kFieldType<int>) return ReadNumbers(context, item, size, reinterpret_cast<int*>(place));
      for (size_t index = 0; index < size; ++index, ++item, place += type.itemSize)
        ReadHere({{}, index}, context, *item, place, *type.item);
      if (recordCheck && json[0].IsObject()) DistinctRule().Check(json, *recordCheck);
    },
    [](FieldContext& context, const void* list, const void* details) {
      const auto& type = *static_cast<const ListType*>(details);
      const auto [first, count] = type.items(const_cast<void*>(list));
      Json array = Json::Array();
      for (size_t i = 0; i < count; ++i) array.Append(type.item->Write(context, first + i * type.itemSize));
      return array;
    },
    [](FieldContext& context, const void* from, void* to, const void* details) {
      const auto& type = *static_cast<const ListType*>(details);
      const auto [first, count] = type.items(const_cast<void*>(from));
      char* place = type.renew(to, count).first;
      for (size_t i = 0; i < count; ++i) {
        type.item->Copy(context, first + i * type.itemSize, place + i * type.itemSize);
      }
    },
    [](const void* list, const void* details) {
      return static_cast<const ListType*>(details)->items(const_cast<void*>(list)).count == 0;
    }};

constinit const FieldType::Functions kMapFunctions{
    [](FieldContext& context, const Json& json, void* map, const void* details) {
      const auto& type = *static_cast<const MapType*>(details);
      const JsonMembers members = json.Members();
      char* entry = type.renew(map, json.Size()).first;
      for (const auto& [name, member] : members) {
        const auto [key, value] = type.partsOf(entry);
        type.key->Read(context, name, key);
        ReadAt({name}, context, member, value, *type.value);
        entry += type.entrySize;
      }
      type.finish(map);
    },
    [](FieldContext& context, const void* map, const void* details) {
      const auto& type = *static_cast<const MapType*>(details);
      const auto [first, count] = type.entries(const_cast<void*>(map));
      Json object = Json::Object();
      for (size_t i = 0; i < count; ++i) {
        const auto [key, value] = type.partsOf(first + i * type.entrySize);
        object.Set(type.key->Write(context, key).AsText(), type.value->Write(context, value));
      }
      return object;
    },
    [](FieldContext& context, const void* from, void* to, const void* details) {
      const auto& type = *static_cast<const MapType*>(details);
      const auto [first, count] = type.entries(const_cast<void*>(from));
      char* place = type.renew(to, count).first;
      for (size_t i = 0; i < count; ++i) {
        const auto [key, value] = type.partsOf(first + i * type.entrySize);
        const auto [toKey, toValue] = type.partsOf(place + i * type.entrySize);
        type.key->Copy(context, key, toKey);
        type.value->Copy(context, value, toValue);
      }
      type.finish(to);
    },
    [](const void* map, const void* details) {
      return static_cast<const MapType*>(details)->entries(const_cast<void*>(map)).count == 0;
    }};

constinit const FieldType::Functions kHolderFunctions{
    [](FieldContext& context, const Json& json, void* holder, const void* details) {
      const auto& type = *static_cast<const HolderType*>(details);
      type.clear(holder);
      if (json) type.value->Read(context, json, type.renew(holder));
    },
    [](FieldContext& context, const void* holder, const void* details) {
      const auto& type = *static_cast<const HolderType*>(details);
      const void* value = type.get(holder);
      return value ? type.value->Write(context, value) : Json(nullptr);
    },
    [](FieldContext& context, const void* from, void* to, const void* details) {
      const auto& type = *static_cast<const HolderType*>(details);
      if (type.share) return type.share(from, to);
      type.clear(to);
      if (const void* value = type.get(from)) type.value->Copy(context, value, type.renew(to));
    },
    [](const void* holder, const void* details) { return !static_cast<const HolderType*>(details)->get(holder); },
    true};

int64_t ReadWholeNumber(const Json& json, int64_t smallest, int64_t largest) {
  const int64_t value = json.AsLong();
  if (value >= smallest && value <= largest) return value;
  throw JsonError(fmt::format("expected a whole number from {} to {}, found {}", smallest, largest, value));
}

uint64_t ReadLargeNumber(const Json& json) {
  const std::string_view text = json.AsText();
  uint64_t value = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  if (error == std::errc() && end == text.end()) return value;
  return static_cast<uint64_t>(ReadWholeNumber(json, 0, std::numeric_limits<int64_t>::max()));
}

int64_t ReadEnum(const Json& json, const EnumTable& table, std::string_view typeName, int64_t smallest,
                 int64_t largest) {
  const auto value = table.Parse(json.AsText(), LetterCase::Ignored);
  if (!value) throw JsonError(fmt::format("expected a name of {}, found {}", typeName, json.Describe()));
  return ReadWholeNumber(*value, smallest, largest);
}

Json WriteEnum(int64_t value, const EnumTable& table) {
  const std::string_view name = table.NameOf(value);
  return name.empty() ? Json(value) : Json(name);
}

}  // namespace detail
}  // namespace velkor
