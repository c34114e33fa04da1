/*
 * Checks the sequences of a document without playing them and gathers every mistake with its
 * place. One checker goes through all sequences: it collects the item ids, reads each member
 * against its record type, follows the references between items, and compares conditions,
 * expressions and action parameters with what events and actions know. The place of the current
 * sequence and item is shared state that is copied into each mistake, so it has to be set before a
 * check runs. Names that the document uses are gathered on the way for an enclosing check.
 */
#include "sequencer/playback/sequence_check.h"

#include "base/containers/find_cycle.h"
#include "base/decimal.h"
#include "base/reflect/field_rules.h"
#include "base/text/letter_case.h"
#include "base/text/nearest_name.h"
#include "sequencer/params/event_param.h"
#include "sequencer/params/expressions.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>

namespace velkor::sequencer {

namespace {

using Keys = std::vector<std::string_view>;

// Ids must match exactly, while `Contains` below ignores case for keys.
bool IsAmong(const Keys& ids, std::string_view id) { return std::ranges::find(ids, id) != ids.end(); }

bool Contains(const Keys& keys, std::string_view key) {
  return std::ranges::any_of(keys, [key](std::string_view known) { return EqualIgnoringCase(known, key); });
}

/// What the values of events name, by the event's parameter.
constexpr std::pair<std::string_view, std::string_view> kParamKinds[] = {
    {"ActiveDravioTimerTags", "tag"},
    {"BatchedEventId", "batched event"},
    {"BoostTags", "tag"},
    {"ChoiceKey", "choice key"},
    {"ConsumableTags", "tag"},
    {"CounterEventId", "counter event"},
    {"OverlaidSymbol", "symbol"},
    {"PreTumbleSymbol", "symbol"},
    {"PreviousSymbol", "symbol"},
    {"ProgressivePoolId", "jackpot pool"},
    {"ReelStripId", "reel strip"},
    {"StageKey", "stage"},
    {"Symbol", "symbol"},
    {"TimerId", "timer"},
    {"TimerTags", "tag"},
    {"WinCelebrationTier", "win tier"},
};

/// Only the event decides what an expression will be, so it can't be checked; its key can.
Json WithoutExpressions(const Json& json) {
  // An object keeps its key with a null value, so the key can still be checked. An array that
  // directly holds an expression text becomes null as a whole, rather than keeping a null among
  // real entries. An object inside an array is cleaned by itself: only its members with
  // expressions are lost.
  if (!HasExpressions(json)) return json;
  if (json.IsText()) return nullptr;
  Json result = json.IsArray() ? Json::Array() : Json::Object();
  if (json.IsArray()) {
    for (const Json& item : json.Items()) {
      if (item.IsText() && HasExpressions(item)) return nullptr;
      result.Append(WithoutExpressions(item));
    }
  } else {
    for (const auto& [key, value] : json.Members()) result.Set(key, WithoutExpressions(value));
  }
  return result;
}

// The id lists hold views into the JSON, which must outlive the checker.
class Checker {
 public:
  Checker(std::string_view document, const EventSequencerActionMap& actions, const ViewLookup& views)
      : actions_(actions), views_(views), at_{std::string(document), {}, {}, {}} {}

  std::vector<SequenceMistake> mistakes;
  std::vector<RecordCheck::Name> names;

  void CheckSequence(const Json& sequence) {
    at_.sequence = sequence["Id"].AsText("");
    // Mistakes of the sequence itself must not name the last item of the sequence before.
    at_.item.clear();
    if (IsAmong(sequenceIds_, at_.sequence)) Report("Id", "there is more than one such sequence");
    // The view is taken from the JSON, not from `at_.sequence`, which changes with the next
    // sequence. It is added after the test, or each id would count as its own duplicate.
    sequenceIds_.push_back(sequence["Id"].AsText(""));
    itemIds_.clear();
    const Json& items = sequence["Items"];
    if (items && !items.IsArray()) Report("Items", "expected an array, found " + items.Describe());
    // All ids are gathered before any reference is checked, because an item can name one that
    // stands later in the list.
    for (const Json& item : ItemsOf(sequence, "Items")) {
      const std::string_view id = item["Id"].AsText("");
      if (IsAmong(itemIds_, id)) Report("Items", fmt::format("there is more than one item \"{}\"", id));
      itemIds_.push_back(id);
    }
    // "Items" is left out here because `CheckItem` reads each item with its own place.
    CheckMembers<EventSequence>(sequence, "Items");
    CheckItemId("Root", sequence["Root"]);
    for (const Json& flag : ItemsOf(sequence, "DoneFlagList")) CheckItemIds("DoneFlagList", flag);
    for (const Json& item : ItemsOf(sequence, "Items")) CheckItem(item);
    // This moves `at_.item` from item to item, so checks of the sequence as a whole belong before
    // it.
    CheckEnd(sequence);
  }

 private:
  // Only "NextItems" count here, so a loop that passes through a random choice isn't reported. At
  // most one cycle is reported for a sequence.
  void CheckEnd(const Json& sequence) {
    Successors successors;
    for (const Json& item : ItemsOf(sequence, "Items")) {
      for (const Json& next : ItemsOf(item, "NextItems"))
        successors[std::string(item["Id"].AsText(""))].emplace_back(next.AsText(""));
    }
    CheckReached(sequence);
    const std::vector<std::string> cycle = FindCycle(successors);
    if (cycle.empty()) return;
    // For a cycle given as A, B, C the mistake is put on C, and the message names A.
    at_.item = cycle.back();
    Report("NextItems", fmt::format("the sequence never ends: \"{}\" comes before this item, too", cycle.front()));
  }

  /// Items that the sequence never comes to.
  void CheckReached(const Json& sequence) {
    Keys reached{sequence["Root"].AsText("")};
    // A root that names no item has been reported already; going on would report the items as
    // unreached as well.
    if (!IsAmong(itemIds_, reached[0])) return;
    const auto reach = [&reached](const Json& id) {
      if (id.IsText() && !IsAmong(reached, id.AsText())) reached.push_back(id.AsText());
    };
    // `reach` appends to the list during the loop, hence the index. Both fixed and random
    // successors are followed, and an id is added only once, so cycles end.
    for (size_t i = 0; i < reached.size(); ++i) {
      for (const Json& item : ItemsOf(sequence, "Items")) {
        if (item["Id"].AsText("") != reached[i]) continue;
        for (const Json& next : ItemsOf(item, "NextItems")) reach(next);
        for (const Json& group : ItemsOf(item, "RandomNextItems")) {
          for (const Json& next : group.Items()) reach(next["ItemId"]);
        }
      }
    }
    for (const Json& item : ItemsOf(sequence, "Items")) {
      at_.item = item["Id"].AsText("");
      // A document can leave out the beginning of a sequence that it includes.
      const auto isReached = [&](const Json& next) { return IsAmong(reached, next.AsText("")); };
      // An unreached item is excused if it leads directly to a reached one. With root B and X
      // before A before B, A passes, but X is reported because A itself isn't reached.
      if (!IsAmong(reached, at_.item) && std::ranges::none_of(ItemsOf(item, "NextItems"), isReached))
        Report("Id", "no other item leads to this one");
    }
  }

  static JsonItems ItemsOf(const Json& record, std::string_view key) {
    // A missing key or a value that isn't an array gives no items, so callers can loop without a
    // test.
    return (record[key].IsArray() ? record[key] : Json()).Items();
  }

  // The current place is copied, so later changes to `at_` don't alter mistakes already made.
  void Report(std::string message) { mistakes.emplace_back(at_).message = std::move(message); }
  void Report(std::string_view key, std::string_view message) { Report(fmt::format("{}: {}", key, message)); }

  /// The error names the key within that of `outer`.
  template <class Function>
  void TryRead(std::string_view outer, Function read, bool hasExpressions = false) {
    // `read` isn't handed this object: the rules that run inside it find it through
    // `RecordCheck::Current()`, so it must exist before the call.
    RecordCheck check;
    try {
      read();
    } catch (const JsonError& error) {
      // A JSON error ends the reading, and what was gathered before it is dropped.
      return Report((outer.empty() ? error : error.Within(outer)).what());
    }
    TakeNames(outer, check);
    for (const RecordCheck::Mistake& mistake : check.mistakes) {
      if (mistake.isRepeat && hasExpressions) continue;  // entries may differ in them alone
      Report(outer.empty() ? mistake.path : JoinJsonPath(outer, mistake.path), mistake.message);
    }
  }

  /// Reads each member on its own, so that every wrong one is found.
  template <class T>
  void CheckMembers(const Json& record, std::string_view except) {
    if (!record.IsObject()) return Report("expected an object, found " + record.Describe());
    // A default object is enough to learn which keys the type has.
    const Keys known = KeysOf(T());
    for (const auto& [key, value] : record.Members()) {
      if (key == "Id" || key == except) continue;
      if (!Contains(known, key)) {
        Report(key, "there is no such key" + SuggestName(key, known));
      } else {
        // The member is wrapped in an object of its own, so an error in one doesn't hide the next:
        // three wrong members give three mistakes.
        TryRead("", [&] { Read<T>(Json::Object({{key, value}})); });
      }
    }
  }

  void CheckItemId(std::string_view key, const Json& id) {
    // A missing id reads as empty text, so a sequence without "Root" is reported as naming no item
    // "".
    const std::string_view text = id.AsText("");
    if (!IsAmong(itemIds_, text)) Report(key, fmt::format("there is no item \"{}\"", text));
  }
  void CheckItemIds(std::string_view key, const Json& ids) {
    for (size_t i = 0; ids.IsArray() && i < ids.Size(); ++i) CheckItemId(key, ids[i]);
  }

  void CheckItem(const Json& item) {
    // This comes first because mistakes and gathered names both take their place from it.
    at_.item = item["Id"].AsText("");
    CheckMembers<EventSequenceItem>(item, "");
    CheckItemIds("NextItems", item["NextItems"]);
    for (const Json& group : ItemsOf(item, "RandomNextItems")) {
      for (size_t i = 0; group.IsArray() && i < group.Size(); ++i) CheckItemId("RandomNextItems", group[i]["ItemId"]);
    }
    for (const Json& requirement : ItemsOf(item, "RequiredEventParams")) CheckRequirement(requirement);
    CheckExpressions("MethodParams", item["MethodParams"]);
    CheckAction(item["Method"].AsText(""), item["MethodParams"]);
  }

  void CheckRequirement(const Json& requirement) {
    constexpr std::string_view kKey = "RequiredEventParams";
    const std::string_view param = requirement["Key"].AsText("");
    CheckParamName(kKey, param);
    // For these parameters "Args" holds names of symbol groups, which are gathered like other
    // names.
    if (param.ends_with("GroupCount")) AddNames("symbol group", requirement["Args"]);
    // Without a comparison type the requirement compares by "==", so leaving it out is no mistake.
    const std::string_view type = requirement["ComparisonType"].AsText("==");
    const Keys types{"==", "!=", ">", ">=", "<", "<=", "divisible"};
    if (!IsAmong(types, type)) Report(kKey, fmt::format("nothing compares by \"{}\"", type));
    if (const EventParam* found = EventParam::Find(param); found && found->IsGroupCounts() && type != "==")
      Report(kKey, fmt::format("{} ignores \"{}\": list the Values that fit", param, type));
    // Either key may be missing; both go through the same checks.
    for (const std::string_view key : {"Value", "Values"}) {
      CheckExpressions(kKey, requirement[key]);
      AddNames(KindOfEventParam(param), requirement[key]);
    }
    CheckValue(param, requirement["Value"]);
    for (const Json& value : ItemsOf(requirement, "Values")) CheckValue(param, value);
  }

  /// Whether the parameter can have it.
  void CheckValue(std::string_view key, const Json& value) {
    const EventParam* param = EventParam::Find(key);
    if (!param || !param->IsPlain() || !value.IsText() || HasExpressions(value)) return;
    // The value in default parameters shows the type, as no real event is at hand. For a number
    // "12" passes and "many" is reported; for a flag "true" passes, since case is ignored. Only
    // plain parameters and fixed texts are tested.
    const Json usual = param->Read(EventParams());
    const std::string_view text = value.AsText();
    if (usual.IsNumber() && !Decimal::Parse(text))
      Report("RequiredEventParams", fmt::format("{} is a number, never \"{}\"", key, text));
    if (usual.IsBool() && !EqualIgnoringCase(text, "True") && !EqualIgnoringCase(text, "False"))
      Report("RequiredEventParams", fmt::format("{} is True or False, never \"{}\"", key, text));
  }

  void AddNames(std::string_view kind, const Json& values) {
    // An empty kind means that the parameter's values name nothing that is tracked.
    if (kind.empty() || HasExpressions(values)) return;
    RecordCheck check;
    velkor::detail::AddNames(values, kind, "", RecordCheck::Name::Use, check);
    TakeNames("RequiredEventParams", check);
  }

  void TakeNames(std::string_view key, RecordCheck& check) {
    const std::string item = fmt::format("Items[{}]", at_.item);
    for (RecordCheck::Name& name : check.names) {
      // The path is built from the inside out. In sequence Intro and item Show it begins with
      // "[Intro].Items[Show]"; a sequence without an id adds no prefix.
      name.path = JoinJsonPath(item, key.empty() ? name.path : JoinJsonPath(key, name.path));
      if (!at_.sequence.empty()) name.path = fmt::format("[{}].{}", at_.sequence, name.path);
      names.push_back(std::move(name));
    }
  }

  void CheckParamName(std::string_view key, std::string_view name) {
    // A name that is itself an expression can't be looked up and passes here.
    const bool isKnown = PassthroughParamsReplacer::IsExpression(name) || EventParam::Find(name);
    if (isKnown) return;
    Keys names;
    for (const EventParam& param : EventParam::All()) names.push_back(param.Name());
    Report(key, fmt::format("events have no value \"{}\"{}", name, SuggestName(name, names)));
  }

  // Goes down through arrays and objects to each text. Object keys extend the reported path, array
  // positions don't. An expression that can't be parsed becomes a mistake, so the remaining texts
  // are still checked.
  void CheckExpressions(std::string_view key, const Json& json) {
    if (json.IsText() && PassthroughParamsReplacer::IsExpression(json.AsText())) {
      try {
        PassthroughParamsReplacer::VisitValues(json.AsText(),
                                               [&](std::string_view name, bool) { CheckParamName(key, name); });
      } catch (const PassthroughParamsParseException& error) {
        Report(key, error.what());
      }
    } else if (json.IsArray()) {
      for (const Json& item : json.Items()) CheckExpressions(key, item);
    } else if (json.IsObject()) {
      for (const auto& [name, value] : json.Members()) CheckExpressions(JoinJsonPath(key, name), value);
    }
  }

  void CheckAction(std::string_view method, const Json& params) {
    if (method.empty()) return;
    if (!actions_.Contains(method)) {
      const std::vector<std::string> names = actions_.Names();
      return Report("Method", fmt::format("there is no action \"{}\"{}", method,
                                          SuggestName(method, {names.begin(), names.end()})));
    }
    const detail::RecordList records = actions_.RecordsOf(method);
    // Without records nothing is known about the action's parameters, so none is reported.
    if (records.empty() || !params.IsObject()) return;
    for (const auto& [key, value] : params.Members()) {
      const std::string path = JoinJsonPath("MethodParams", key);
      bool isKnown = false;
      Keys known;
      // An action can have several records. A parameter is known if one of them has it, and each
      // that has it reads it by its own rules. Keys of all records are gathered for the
      // suggestion.
      for (const detail::ParamsRecord& record : records) {
        known.insert(known.end(), record.keys.begin(), record.keys.end());
        if (!Contains(record.keys, key)) continue;
        isKnown = true;
        const Json fixed = Json::Object({{key, WithoutExpressions(value)}});
        // The whole value depends on the event, so nothing is left to read. The key has already
        // been marked as known.
        if (!fixed[key]) continue;
        TryRead("MethodParams", [&] { record.read(ActionParams(fixed, views_)); }, HasExpressions(value));
      }
      if (!isKnown) Report(path, fmt::format("{} has no such parameter{}", method, SuggestName(key, known)));
    }
  }

  const EventSequencerActionMap& actions_;
  const ViewLookup& views_;
  SequenceMistake at_;
  Keys sequenceIds_, itemIds_;
};

}  // namespace

std::string_view KindOfEventParam(std::string_view param) {
  // The match is exact, and a parameter outside the table gives an empty kind.
  const auto* kind = std::ranges::find(kParamKinds, param, &std::pair<std::string_view, std::string_view>::first);
  return kind == std::end(kParamKinds) ? std::string_view() : kind->second;
}

std::string SequenceMistake::ToText() const {
  // Gives for example "doc: Intro: item Show: message"; the item part is left out for mistakes of
  // the sequence itself.
  return fmt::format("{}: {}: {}{}", document, sequence, item.empty() ? "" : "item " + item + ": ", message);
}

std::vector<SequenceMistake> CheckSequences(std::string_view document, const Json& sequences,
                                            const EventSequencerActionMap& actions, const ViewLookup& views) {
  // One checker serves the whole document, so that a repeated sequence id is noticed.
  Checker checker(document, actions, views);
  for (const Json& sequence : sequences.Items()) checker.CheckSequence(sequence);
  // The checks made while reading are gone by now, so the current one, if there is one, belongs to
  // the caller.
  if (RecordCheck* outer = RecordCheck::Current()) std::ranges::copy(checker.names, std::back_inserter(outer->names));
  // A member of a local object isn't moved on return by itself, so without the move the list would
  // be copied.
  return std::move(checker.mistakes);
}

}  // namespace velkor::sequencer
