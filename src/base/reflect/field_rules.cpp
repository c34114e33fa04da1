/*
 * Checks the JSON of a field against the rules its record states. The rules run after the value
 * has been read, and only while a `RecordCheck` is current. They don't throw: they add mistakes,
 * each with a path relative to the field, and go on, so one pass finds several. Name rules also
 * collect definitions and uses in `names`, without matching them here.
 */
#include "base/reflect/field_rules.h"

#include "base/decimal.h"
#include "base/time/date_time.h"

#include <fmt/format.h>

#include <set>

namespace velkor::detail {
namespace {

constexpr int kMostCounted = 1000;  // more than there are reels, rows or bets

std::string PlaceOf(size_t index) { return fmt::format("[{}]", index); }

/// All numbers in the value, at any depth and also as texts, and the seconds of time spans.
template <class Visit>
void VisitNumbers(const Json& json, const std::string& path, const Visit& visit) {
  // The path grows on the way down: in {"Bets": [5, -1]} the second number is visited as
  // "Bets[1]".
  if (json.IsNumber()) return visit(path, json.AsDouble());
  if (json.IsText()) {
    const std::string_view text = json.AsText();
    if (const auto number = Decimal::Parse(text)) return visit(path, number->ToDouble());
    // A text without a colon is never tried as a time span.
    const bool isTime = text.find(':') != text.npos;
    if (const auto span = isTime ? ParseTimeSpan(text) : std::nullopt)
      return visit(path, std::chrono::duration<double>(*span).count());
  }
  for (size_t i = 0; json.IsArray() && i < json.Size(); ++i) VisitNumbers(json[i], path + PlaceOf(i), visit);
  if (!json.IsObject()) return;
  for (const auto& [key, value] : json.Members())
    VisitNumbers(value, path.empty() ? std::string(key) : JoinJsonPath(path, key), visit);
}

}  // namespace

void RangeRule::Check(const Json& json, RecordCheck& check) const {
  VisitNumbers(json, "", [&](const std::string& path, double value) {
    // With `least` 0, a value of 0 fails here if `excludesLeast` is set, and passes otherwise.
    if (excludesLeast && value <= least) {
      check.mistakes.push_back({path, fmt::format("{} must be above {}", value, least)});
    } else if (value < least) {
      check.mistakes.push_back({path, fmt::format("{} must be at least {}", value, least)});
    } else if (value > most) {
      check.mistakes.push_back({path, fmt::format("{} must be at most {}", value, most)});
    }
  });
}

void DistinctRule::Check(const Json& json, RecordCheck& check) const {
  std::set<std::string> found;
  for (size_t i = 0; json.IsArray() && i < json.Size(); ++i) {
    const Json& id = json[i].IsObject() ? json[i]["Id"] : json[i];
    // Records without an "Id" and empty texts are no duplicates of each other, however many there
    // are.
    if (id && id != Json("") && !found.insert(id.ToText()).second)
      check.mistakes.push_back({PlaceOf(i), id.ToText() + " is there twice", true});
  }
}

void FilledRule::Check(const Json& json, RecordCheck& check) const {
  bool isEmpty = json.IsObject() || (json.IsArray() && json.Size() == 0) || (json.IsText() && json.AsText().empty());
  if (json.IsObject()) {
    // A single value other than 0 makes the record count as filled: {"a": 0, "b": 2} passes, while
    // {"a": 0} and {} don't.
    for (const auto& [key, value] : json.Members()) isEmpty &= value == Json(0);
  }
  if (isEmpty) check.mistakes.push_back({"", "is empty"});
}

void CheckOrder(const Json& json, std::string_view key, bool mayStay, RecordCheck& check) {
  if (json.IsObject()) {
    for (const auto& [name, list] : json.Members()) {
      // Each list is checked on its own, and its mistakes are passed on together with its name.
      // The order of the map's members doesn't matter.
      RecordCheck inner;
      CheckOrder(list, key, mayStay, inner);
      check.Add(name, inner);
    }
  }
  for (size_t i = 1; json.IsArray() && i < json.Size(); ++i) {
    const Json &before = key.empty() ? json[i - 1] : json[i - 1][key], &value = key.empty() ? json[i] : json[i][key];
    // Only direct neighbours are compared, so a value that isn't a number separates those around
    // it: 5, null, 3 passes.
    if (!before.IsNumber() || !value.IsNumber()) continue;
    const Decimal least = before.AsDecimal(), next = value.AsDecimal();
    if (next > least || (mayStay && next == least)) continue;
    check.mistakes.push_back(
        {JoinJsonPath(PlaceOf(i), key), fmt::format("{} must be {} {}, the value before it", value.ToText(),
                                                    mayStay ? "at least" : "above", before.ToText())});
  }
}

// Gathers names from every shape a field may have: a text, a number, a map or a list. What a
// number or a map means depends on the role, since a definition introduces names and a use refers
// to them.
void AddNames(const Json& json, std::string_view kind, std::string_view key, RecordCheck::Name::Role role,
              RecordCheck& check) {
  const bool isUse = role == RecordCheck::Name::Use;
  std::set<std::string> added;
  const auto add = [&](std::string path, std::string name) {
    if (name.empty()) return;
    // Duplicates are mistakes only where a member was chosen as the key. The name is still
    // recorded, so that uses of it can be matched.
    if (!key.empty() && !added.insert(name).second)
      check.mistakes.push_back({path, fmt::format("there is more than one {} \"{}\"", kind, name)});
    check.names.push_back({std::move(path), kind, std::move(name), role});
  };
  if (json.IsText()) add("", std::string(json.AsText()));
  if (json.IsNumber() && isUse) add("", json.ToText());
  // A lone number that defines is a count: 3 gives the names "0", "1" and "2". The limit keeps a
  // huge number from producing as many names.
  const int count = json.IsNumber() && !isUse ? std::min(json.AsInt(), kMostCounted) : 0;
  for (int i = 0; i < count; ++i) add("", std::to_string(i));
  if (json.IsObject()) {
    for (const auto& [name, value] : json.Members()) {
      // In a use, {"a": "x"} names x, {"a": 3} names a, and {"a": ["x", "y"]} names x and y. A
      // definition takes the key a in all three cases.
      if (!isUse || !value.IsArray()) {
        add("", std::string(isUse && value.IsText() ? value.AsText() : name));
        continue;
      }
      RecordCheck inner;
      AddNames(value, kind, key, role, inner);
      check.Add(name, inner);
    }
  }
  for (size_t i = 0; json.IsArray() && i < json.Size(); ++i) {
    const Json& item = json[i];
    const Json& name = item.IsText() || item.IsNumber() ? item
                       : item[key]                      ? item[key]
                       : item["Id"]                     ? item["Id"]
                                                        : item["Key"];
    if (item.IsArray()) {
      AddNames(item, kind, key, role, check);
    } else if (name.IsText()) {
      add(PlaceOf(i), std::string(name.AsText()));
    } else {
      // Numbers inside a list are names themselves, not counts. A record without a text or number
      // to name it goes by its index, so the third one is "2".
      add(PlaceOf(i), name.IsNumber() ? name.ToText() : std::to_string(i));
    }
  }
}

// Unlike `AddNames`, this ignores the values, even texts, and adds nothing for JSON that isn't an
// object.
void AddKeys(const Json& json, std::string_view kind, RecordCheck& check) {
  if (!json.IsObject()) return;
  for (const auto& [name, value] : json.Members())
    check.names.push_back({std::string(name), kind, std::string(name), RecordCheck::Name::Use});
}

}  // namespace velkor::detail
