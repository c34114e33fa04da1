// Reads the array of a reply's spin events: [{"Type": "NudgingReel", "Id": …, "Value": …}, …].

#include "base/containers/stable_sort.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/core/spins/spin_event_data.h"

#include <algorithm>
#include <stdexcept>

namespace velkor::games {

void Describe(Fields& f, SymbolOverlay& o) { f("Pos", o.pos)("Orig", o.orig); }
void Describe(Fields& f, TransformSymbolSubstitution& s) { f("From", s.from)("To", s.to); }
void Describe(Fields& f, SymbolEvent& e) {
  // Adds "Pos" and "Orig" to the same field list, so they are read from the same JSON object as
  // "Key" and the rest, not from a nested one.
  Describe(f, static_cast<SymbolOverlay&>(e));
  f("Key", e.key)("Value", e.value)("Id", e.id)("Action", e.action);
  f("TransformSymbolSubstitutions", e.transformSymbolSubstitutions);
}
void Describe(Fields& f, NudgingReel& n) { f("Reel", n.reel)("Steps", n.steps); }

void Describe(Fields& f, SymbolTumble& t) { f("From", t.from)("To", t.to); }
void Describe(Fields& f, SymbolRefill& r) { f("Pos", r.pos)("Target", r.target); }
void Describe(Fields& f, TumbleSummaryInfo& s) {
  f("AmountWonInTumbles", s.amountWonInTumbles)("TotalTumbles", s.totalTumbles);
}
void Describe(Fields& f, TumbleEvent& e) {
  f("Reels", e.reels)("SymbolRemovals", e.symbolRemovals)("SymbolTumbles", e.symbolTumbles);
  f("SymbolRefills", e.symbolRefills)("TumbleSummary", e.tumbleSummary);
}

void Describe(Fields& f, ProgressiveWinSpinEventData::SingleValue& v) {
  f("JackpotWon", v.jackpotWon)("AmountWon", v.amountWon)("PoolId", v.poolId)("IsSubSymbol", v.isSubSymbol);
  f("SymbolPositions", v.symbolPositions);
}

void Describe(Fields& f, VelkorCounterEventData::TriggerValue& t) {
  f("Positions", t.positions)("VelkorCounterIds", t.velkorCounterIds);
}
void Describe(Fields& f, VelkorCounterEventData::SingleValue& v) {
  f("EventId", v.eventId)("Id", v.id)("CounterDeltaValue", v.counterDeltaValue)("Trigger", v.trigger);
}

void Describe(Fields& f, ReelStripSwapperEventData::StripValue& s) { f("ReelId", s.reelId)("StripId", s.stripId); }
void Describe(Fields& f, ReelStripSwapperEventData::SingleValue& v) { f("EventId", v.eventId)("Strips", v.strips); }

namespace {

using Events = std::vector<SpinEvent>;

// Appends a record of type `T` and fills what all events share. The reference points into the
// vector, so it is valid only until the next event is appended.
template <class T>
T& Add(Events& events, const Json& object) {
  T& event = std::get<T>(events.emplace_back(std::in_place_type<T>));
  event.eventId = object["Value"]["EventId"].AsText("");
  // Keeps the server's own name, because the event type alone can't tell "WheelBonusInstant" from
  // "PickBonusInstant": both become a `BonusGame` event.
  event.trigger = object["Type"].AsText();
  event.bonusId = object["Id"].AsText("");
  return event;
}

// For events that can't do without a payload. The caller has already appended its record when this
// throws, which does no harm because the whole list is then abandoned.
const Json& GetValue(const Json& object) {
  if (!object["Value"]) throw JsonError("expected a member \"Value\"");
  return object["Value"];
}

// Ends the recursion of the overload below, which flattens lists of any depth in payload order:
// [[a, b], [c]] gives a, b, c. A `SymbolEvent` is cut down to its `pos` and `orig` here.
void AddOverlays(std::vector<SymbolOverlay>& overlays, const SymbolOverlay& overlay) { overlays.push_back(overlay); }
template <class T>
void AddOverlays(std::vector<SymbolOverlay>& overlays, const std::vector<T>& list) {
  for (const T& item : list) AddOverlays(overlays, item);
}

template <class T>
void ReadWithoutPayload(Events& events, const Json& object) {
  Add<T>(events, object);
}

/// For an event whose "Value" is one of its members.
template <class T, auto kMember>
void ReadMember(Events& events, const Json& object) {
  T& event = Add<T>(events, object);
  ReadInto(GetValue(object), event.*kMember);
  // Has to be `if constexpr`: for a member such as the `int` of an accumulator there is no
  // matching `AddOverlays`, and the call wouldn't compile.
  if constexpr (std::derived_from<T, SymbolOverlaySpinEventData>) AddOverlays(event.symbolOverlays, event.*kMember);
}

void ReadTransform(Events& events, const Json& object) {
  using T = TransfromSymbolEventData;
  ReadMember<T, &T::transformSymbolEvents>(events, object);
  // `ReadMember` has made an overlay of every transform, so those without `orig` are taken out
  // again. Of three transforms of which one has an "Orig", `transformSymbolEvents` keeps three and
  // `symbolOverlays` one.
  std::erase_if(std::get<T>(events.back()).symbolOverlays, [](const SymbolOverlay& overlay) { return !overlay.orig; });
}

void ReadInteraction(Events& events, const Json& object) {
  auto& event = Add<SymbolInteractionSpinEventData>(events, object);
  // The payload is a list of groups but the record holds one flat list, so `ReadMember` doesn't
  // fit. Groups are joined in order, and their borders are lost.
  for (const std::vector<SymbolEvent>& group : Read<SymbolEventGroups>(GetValue(object))) {
    event.symbolEvents.insert(event.symbolEvents.end(), group.begin(), group.end());
  }
  AddOverlays(event.symbolOverlays, event.symbolEvents);
}

// Resolves zero-based indices into the choices themselves, in the order of the indices: choices A,
// B, C with indices [2, 0] give C, A. An index that occurs twice gives its choice twice.
std::vector<Choice> ReadSelectedChoices(const Json& item) {
  const auto choices = Read<std::vector<Choice>>(item["Choices"]);
  std::vector<Choice> selected;
  for (const int index : Read<std::vector<int>>(item["SelectedChoiceIndices"])) {
    // `std::ssize` is signed, so the comparison with an `int` index doesn't convert it to
    // unsigned.
    if (index < 0 || index >= std::ssize(choices)) throw JsonError(fmt::format("there is no choice {}", index));
    selected.push_back(choices[index]);
  }
  return selected;
}

/// The multiplier events give the row as the last number.
SymbolCoordinate ReadFirstAndLast(const Json& json) {
  if (!json.IsArray() || json.Size() == 0) throw JsonError("expected a cell, found " + json.Describe());
  // Drops whatever lies between: [2, 5, 1] becomes reel 2, row 1. A single number serves as both,
  // so [3] becomes [3, 3]. The size check above keeps the last index from falling below zero.
  return Read<SymbolCoordinate>(Json::Array({json[0], json[json.Size() - 1]}));
}

void ReadWinLineMultiplier(Events& events, const Json& object) {
  auto& event = Add<WinLineMultiplierSpinEventData>(events, object);
  if (!GetValue(object).IsArray()) throw JsonError("expected an array", "Value");
  // The items lie one level deeper, in the first element of the array; elements after it aren't
  // read.
  for (const Json& item : object["Value"][0].Items()) {
    event.values.push_back({ReadSelectedChoices(item), ReadFirstAndLast(item["Pos"])});
  }
}

void ReadScatterMultiplier(Events& events, const Json& object) {
  auto& event = Add<ScatterWinMultiplierSpinEventData>(events, object);
  const Json& value = GetValue(object);
  // Unlike the win line form, this payload is a single object: one selection of choices applies to
  // all of its trigger cells.
  if (!value.IsObject()) throw JsonError("expected an object", "Value");
  event.selectedChoices = ReadSelectedChoices(value);
  for (const Json& cell : value["TriggerLocations"].Items()) event.triggerLocations.push_back(ReadFirstAndLast(cell));
}

template <bool kIsLegacy>
void ReadProgressive(Events& events, const Json& object) {
  auto& event = Add<ProgressiveWinSpinEventData>(events, object);
  event.isLegacyEvent = kIsLegacy;
  const Json& payload = object[kIsLegacy ? "Value" : "Values"];
  // The record was appended before this check, so such an event still shows up in the results,
  // with an empty `progressiveWins`.
  if (payload.IsMissing()) return QvLog::LogError("No ProgressiveWin Values!");
  // The legacy form carries one win as a bare object. Wrapping it in an array lets both forms fill
  // the same list, so readers needn't tell them apart.
  ReadInto(kIsLegacy ? Json::Array({payload}) : payload, event.progressiveWins);
  for (auto& win : event.progressiveWins) StableSortBy(win.symbolPositions, &SymbolEvent::pos);
}

void ReadQuests(Events& events, const Json& object) {
  // Appends one event for each quest, not one for the array: three quests give three events with
  // the same `trigger` and `bonusId`, and an empty array gives none.
  for (const Json& quest : object["Value"].Items()) {
    auto& event = Add<QuestSpinEventData>(events, object);
    // Names the base explicitly, so only the quest's part of the record is read and the members
    // that `Add` has set are left alone.
    ReadInto<meta::QuestSpinEvent>(quest, event);
    // Each position starts out as an empty optional and is kept in a list beside the deltas, at
    // the same index.
    for (const Json& delta : quest["Deltas"].Items()) ReadInto(delta["Position"], event.deltaPositions.emplace_back());
    // Pads with empty positions or cuts the surplus, so that an index into `deltas` is valid here
    // too.
    event.deltaPositions.resize(event.deltas.size());
  }
}

void ReadCounters(Events& events, const Json& object) {
  // Only adds a log entry: for the same condition `ReadMember` goes on to throw a `JsonError`
  // through `GetValue`.
  if (!object["Value"]) QvLog::LogError("VelkorCounter Values should not be null");
  ReadMember<VelkorCounterEventData, &VelkorCounterEventData::velkorCounterValues>(events, object);
}

// These pointers are named because more than one row of the table uses them, or because the row
// would get too long.
constexpr auto ReadBonusGame = ReadWithoutPayload<BonusGameSpinEventData>;
constexpr auto ReadAccumulator = ReadMember<AccumulatorSpinEventData, &AccumulatorSpinEventData::amount>;
constexpr auto ReadRandomSymbol =
    ReadMember<RandomSymbolSubstitutionSpinEventData, &RandomSymbolSubstitutionSpinEventData::randomSymbolEvents>;

struct Reader {
  std::string_view type;
  void (*read)(Events& events, const Json& object);
};

// Maps the server's type names to readers. Names are compared whole and case-sensitively, and
// `SpinEventTypes` lists them in this order. A new kind needs a row here and its record among the
// alternatives of `SpinEvent`.
constexpr Reader kReaders[] = {
    {"Game", ReadBonusGame},
    {"BonusGame", ReadBonusGame},
    {"WheelBonusInstant", ReadBonusGame},
    {"PickBonusInstant", ReadBonusGame},
    {"RacingBonus", ReadBonusGame},
    {"Accumulator", ReadAccumulator},
    {"FreeSpinBonusAccumulate", ReadAccumulator},
    {"FreeSpinBonusInstant", ReadWithoutPayload<FreeSpinSpinEventData>},
    {"SubstituteSymbolInRandomPosition", ReadRandomSymbol},
    {"RandomSymbol", ReadRandomSymbol},
    {"AnchoredOverlayingSymbol", ReadRandomSymbol},
    {"TransformSymbol", ReadTransform},
    {"ConnectSymbol", ReadMember<ConnectSymbolsEventData, &ConnectSymbolsEventData::connectSymbolSubstitutions>},
    {"ExpandingSymbol",
     ReadMember<ExpandingSymbolsEventData, &ExpandingSymbolsEventData::expandingSymbolSubstitutions>},
    {"ScatterTriggeredAllWinLinesMultiplier", ReadScatterMultiplier},
    {"WinLineMultiplier", ReadWinLineMultiplier},
    {"StickySymbol", ReadMember<StickySymbolSpinEventData, &StickySymbolSpinEventData::stickySymbolEvents>},
    {"StickySymbolUpdate",
     ReadMember<StickySymbolUpdateSpinEventData, &StickySymbolUpdateSpinEventData::stickySymbolEvents>},
    {"NudgingReel", ReadMember<NudgingReelsSpinEventData, &NudgingReelsSpinEventData::nudgingReels>},
    {"OverlayingReel", ReadInteraction},
    {"TumblingReel", ReadMember<TumblingReelSpinEventData, &TumblingReelSpinEventData::tumbleEvent>},
    {"Progressive", ReadProgressive<true>},
    {"ProgressiveWin", ReadProgressive<false>},
    {"Quest", ReadQuests},
    {"Quests", ReadQuests},
    {"VelkorCounter", ReadCounters},
    {"ReelStripSwapper", ReadMember<ReelStripSwapperEventData, &ReelStripSwapperEventData::reelStripSwapperValues>},
};

void ReadEvent(Events& events, const Json& object) {
  // An event without a type is malformed and fails the whole reply, whereas an unknown type is
  // only logged and skipped, so a server can introduce new kinds before the client knows them.
  if (!object["Type"]) throw JsonError("expected a member \"Type\"");
  const std::string_view type = object["Type"].AsText();
  const Reader* reader = std::ranges::find(kReaders, type, &Reader::type);
  if (reader == std::end(kReaders))
    return QvLog::LogWarning("SpinEventFactory:: SpinEventData Type: {} Not Found. It lacks a row of kReaders.", type);
  reader->read(events, object);
}

/// A server may send one jackpot win in both forms.
void DropLegacyProgressive(Events& events) {
  const auto find = [&](bool isLegacy) {
    return std::ranges::find_if(events, [=](const SpinEvent& event) {
      const auto* win = std::get_if<ProgressiveWinSpinEventData>(&event);
      return win && win->isLegacyEvent == isLegacy;
    });
  };
  // Erases the first legacy event, and only if the newer form is there too: "Progressive",
  // "NudgingReel", "ProgressiveWin" becomes "NudgingReel", "ProgressiveWin". A legacy event on its
  // own stays.
  if (find(true) != events.end() && find(false) != events.end()) events.erase(find(true));
}

}  // namespace

std::vector<std::string_view> SpinEventTypes() {
  std::vector<std::string_view> types;
  for (const Reader& reader : kReaders) types.push_back(reader.type);
  return types;
}

}  // namespace velkor::games

namespace velkor {

void JsonForm<games::ReelSpinEvents>::Read(FieldContext&, const Json& json, games::ReelSpinEvents& events) {
  games::Events list;
  // Counts array elements, not the events made from them, since a quest array can add several and
  // an unknown type adds none. An error in the third element is reported under [2].
  size_t index = 0;
  for (const Json& object : json.Items()) {
    try {
      games::ReadEvent(list, object);
    } catch (const JsonError& error) {
      throw error.Within(fmt::format("[{}]", index));
    }
    ++index;
  }
  games::DropLegacyProgressive(list);
  // Assigned last, so a read that throws leaves the caller's events unchanged. The list must be
  // final by now, because lookups hand out pointers into it.
  events = games::ReelSpinEvents(std::move(list));
}

Json JsonForm<games::ReelSpinEvents>::Write(FieldContext&, const games::ReelSpinEvents&) {
  throw std::logic_error("No need to write JSON for SpinEventSerializer");
}

}  // namespace velkor
