/*
 * Keeps a player's counters and consumables in the stored areas "Counters" and "Consumables", and
 * pays what boosts add to spins. A change of a count goes through `Change`, which also notes the
 * delta in the player's `Changes`; the blocks for replies read those notes, so they have to be
 * built after the changes. Triggering a consumable gives its stock a running item, and `BoostSpin`
 * pays a boost when that item or the boost's own schedule is active. The functions that change
 * stocks load them all, alter the copy and store it back.
 */
#include "server/inventory.h"

#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "server/world.h"

namespace velkor::server {

namespace {

constexpr std::string_view kBoostedSpins = "BoostedSpins";  // a counter

enum class Effect { Win, Experience, Refund };
ENUM_NAMES(Effect, Win, Experience, Refund)

struct BoostRules {
  Effect effect = Effect::Win;
  Decimal share;                       // of the win, of the experience, or of a bet that won nothing
  std::string consumable;              // that starts it,
  int seconds = 0;                     // for so long
  std::optional<DateTime> start, end;  // or else when it runs for all players:
  int everySeconds = 0;                // all the time, or for `seconds` at this interval
};
void Describe(Fields& f, BoostRules& b) {
  f("Effect", b.effect)("Share", b.share, Positive);
  f("Consumable", b.consumable, DefinesForAll<"consumable">)("Seconds", b.seconds, AtLeast<10>);
  f("Start", b.start)("End", b.end)("EverySeconds", b.everySeconds, Positive);
}

struct RunningItem {
  std::string id;
  DateTime end;
  std::optional<DateTime> paused = {};
};
void Describe(Fields& f, RunningItem& r) { f("Id", r.id)("End", r.end)("Paused", r.paused); }

// What a player has of one consumable. With `count` 3 and `spent` 2 the items are numbered 2, 3
// and 4; triggering takes number 2, and the other two keep their ids because `spent` rises as
// `count` falls.
struct Stock {
  int count = 0;
  int spent = 0;  // numbers the items
  std::optional<RunningItem> running;
};
void Describe(Fields& f, Stock& s) { f("Count", s.count)("Spent", s.spent)("Running", s.running); }

using Counts = OrderedMap<std::string, int>;
using Stocks = OrderedMap<std::string, Stock>;
using Boosts = OrderedMap<std::string, BoostRules>;

/// For the content check.
struct BoosterFile {
  // Only the checks matter here, so the result is empty. `ReadBoosts` reads the same rules as
  // `Boosts`.
  static BoosterFile Parse(const Json& json) {
    auto boosts = Read<Boosts>(json);
    for (const auto& [id, boost] : boosts) {
      // With a larger share, a spin that wins nothing would bring in more than it cost.
      if (boost.effect == Effect::Refund && boost.share > 1)
        throw JsonError("gives back more than the bet", id + ".Share");
      if (boost.seconds == 0 && (!boost.consumable.empty() || boost.everySeconds > 0))
        throw JsonError("is missing, so that the booster ends at once", id + ".Seconds");
      // Equal values pass: the boost then begins again at the moment it ends, and so runs without
      // a gap.
      if (boost.everySeconds > 0 && boost.everySeconds < boost.seconds)
        throw JsonError("begins again before its end", id + ".EverySeconds");
    }
    return {};
  }
};

DateTime Now(const Player& player) { return player.GetWorld().clock.UtcNow(); }
std::string ToIso(DateTime time) { return time.WithKind(DateTimeKind::Utc).ToIso(); }
const Boosts& ReadBoosts(const Player& player) { return player.GetWorld().Rules<Boosts>("Boosters"); }

/// Empty unless the boost runs for all players now.
std::optional<DateTime> GlobalEnd(const BoostRules& boost, DateTime now) {
  // A missing date counts as fulfilled: the start falls back to now, the end to a second later.
  // The end itself is already outside.
  if (boost.start.value_or(now) > now || boost.end.value_or(now + std::chrono::seconds(1)) <= now) return std::nullopt;
  // Without a start there is nothing to count intervals from, so the interval is ignored. A boost
  // with neither date gives an empty result here and depends on its consumable alone.
  if (!boost.start || boost.everySeconds <= 0) return boost.end;
  // With `everySeconds` 3600 and `seconds` 600, 7500 seconds after the start 300 of the current
  // interval have passed, so 300 are left. After 8000 seconds it is 800, and the boost rests until
  // the next interval.
  const TimeSpan passed = (now - *boost.start) % std::chrono::seconds(boost.everySeconds);
  const TimeSpan left = std::chrono::seconds(boost.seconds) - passed;
  return left > TimeSpan::zero() ? std::optional(now + left) : std::nullopt;
}

/// Without the items that have ended.
Stocks LoadStocks(const Player& player) {
  auto stocks = player.Load<Stocks>("Consumables");
  for (auto& [id, stock] : stocks) {
    // A paused item stays even when its end has passed, since resuming moves the end. The reset
    // affects this copy only; the stored one follows when a caller stores the stocks.
    if (stock.running && !stock.running->paused && stock.running->end <= Now(player)) stock.running.reset();
  }
  return stocks;
}

// `count` has to refer into the copy that the caller has loaded and stores afterwards; nothing is
// stored here.
void Change(Player& player, std::string_view area, std::string_view id, int& count, int delta) {
  // Taking 5 from a count of 3 becomes a delta of -3, so that the reply reports what was really
  // taken.
  delta = std::max(delta, -count);
  count += delta;
  Json& deltas = player.Changes(area);
  // Adds to what is already noted, so that several changes of the same id are reported as their
  // sum.
  deltas.Set(id, deltas[id].AsInt(0) + delta);
}

std::string ItemId(std::string_view consumable, int number) { return fmt::format("{}-{}", consumable, number); }

Json ToJson(const RunningItem& item) {
  Json json = Json::Object({{"ConsumableItem", Json::Object({{"Id", item.id}})}, {"EndDate", ToIso(item.end)}});
  if (item.paused) json.Set("PausedDate", ToIso(*item.paused));
  return json;
}

void Pay(Player& player, std::string_view id, const BoostRules& boost, Currency currency, const Decimal& amount) {
  // Rounded up, so a share of 0.25 of 10 pays 3, and any positive amount pays at least 1.
  const Decimal delta = (amount * boost.share).Ceiling();
  // Without a payment there is no record either, which keeps `BoostSpin` from counting the spin as
  // boosted.
  if (delta.Sign() <= 0) return;
  player.Add(currency, delta, "SlotsGamePlay", id);
  if (currency == Currency::Experience) player.Add(Currency::LevelIndexPoint, delta, "SlotsGamePlay");

  // A refund follows a spin that won nothing, so its original value is 0, not the bet: half of a
  // bet of 100 is shown as 0 boosted to 50.
  const Decimal original = boost.effect == Effect::Refund ? Decimal() : amount;
  Json record = Json::Object({{"BoostDefinitionId", id},
                              {"OriginalValue", original},
                              {"BoostedValue", original + delta},
                              {"Delta", delta},
                              {"ConsumableCountDelta", 0},
                              {"CurrencyType", currency == Currency::Credits ? "Chips" : EnumName(currency)}});
  if (!boost.consumable.empty()) record.Set("ConsumableId", boost.consumable);
  const std::string_view list = boost.consumable.empty() ? "GlobalBoosts" : "TriggeredBoosts";
  Json& boosts = player.Changes("Boosts");
  // The first record finds no list yet and starts one; later records extend a copy that replaces
  // the former list.
  boosts.Set(list, (boosts[list] ? Json(boosts[list]) : Json::Array()).Append(record));
}

}  // namespace

void AddBoosterRules(RulesTypes& types) {
  types.Add<BoosterFile>("Boosters", "boost");
  types.Define("counter", std::string(kBoostedSpins));
}

void AddToCounter(Player& player, std::string_view id, int delta) {
  auto counters = player.Load<Counts>("Counters");
  Change(player, "Counters", id, counters[id], delta);
  player.Store("Counters", counters);
}

// Goes through the delta, so that the reply reports the change: from 5 to 8 it adds 3. An equal
// count stores and reports nothing.
void SetCounter(Player& player, std::string_view id, int count) {
  const int delta = count - player.Load<Counts>("Counters")[id];
  if (delta != 0) AddToCounter(player, id, delta);
}

void AddConsumable(Player& player, std::string_view id, int delta) {
  Stocks stocks = LoadStocks(player);
  Change(player, "Consumables", id, stocks[id].count, delta);
  player.Store("Consumables", stocks);
}

bool IsConsumable(const World& world, std::string_view id) {
  return std::ranges::any_of(world.Rules<Boosts>("Boosters"),
                             [id](const auto& boost) { return boost.second.consumable == id; });
}

int CountConsumable(const Player& player, std::string_view id) { return LoadStocks(player)[id].count; }

// The first boost in the rules that names the consumable decides how long it runs. Nothing is
// stored when the call is refused.
void TriggerConsumable(Player& player, std::string_view id) {
  Stocks stocks = LoadStocks(player);
  Stock& stock = stocks[id];
  if (stock.count <= 0) throw Refusal(409, fmt::format("The player has no {}.", id));
  for (const auto& [boostId, boost] : ReadBoosts(player)) {
    if (boost.consumable != id) continue;
    // A new item ends now, so that the next line can extend new and running items alike: 60
    // seconds left and 300 more make 360. It takes its number before `spent` rises; an item that
    // already runs keeps its id.
    if (!stock.running) stock.running = {ItemId(id, stock.spent), Now(player)};
    stock.running->end = stock.running->end + std::chrono::seconds(boost.seconds);
    ++stock.spent;
    Change(player, "Consumables", id, stock.count, -1);
    return player.Store("Consumables", stocks);
  }
  throw Refusal(400, fmt::format("{} can't be triggered.", id));
}

Json SetConsumablePaused(Player& player, std::string_view itemId, bool isPaused) {
  Stocks stocks = LoadStocks(player);
  for (auto& [id, stock] : stocks) {
    if (!stock.running || stock.running->id != itemId) continue;
    RunningItem& item = *stock.running;
    // Pausing again keeps the first time, from which the remaining duration is measured.
    if (isPaused && !item.paused) item.paused = Now(player);
    // What was left at the pause is counted from now: paused at 12:00 with its end at 12:05 and
    // resumed at 13:00, the item ends at 13:05. The new value has no `paused`, which makes it run
    // again.
    if (!isPaused && item.paused) item = {item.id, Now(player) + (item.end - *item.paused)};
    player.Store("Consumables", stocks);
    return ToJson(item);
  }
  return {};
}

void BoostSpin(Player& player, const Decimal& bet, const Decimal& win) {
  const Stocks stocks = LoadStocks(player);
  for (const auto& [id, boost] : ReadBoosts(player)) {
    const Stock* stock = stocks.Find(boost.consumable);
    // Either reason is enough, and a boost with both still pays once. A paused item doesn't count.
    if (!(stock && stock->running && !stock->running->paused) && !GlobalEnd(boost, Now(player))) continue;
    if (boost.effect == Effect::Win) {
      Pay(player, id, boost, Currency::Credits, win);
    } else if (boost.effect == Effect::Experience) {
      // The share is taken of the points that the bet earns, not of the bet itself.
      Pay(player, id, boost, Currency::Experience, player.GetWorld().levels.PointsForBet(bet));
    } else if (win.Sign() == 0) {
      // For a spin that wasn't paid for, `bet` is 0 and `Pay` does nothing.
      Pay(player, id, boost, Currency::Credits, bet);
    }
  }
  // `Pay` has left a record if anything was paid. The counter rises by one, however many boosts
  // took part.
  if (player.Changes("Boosts")) AddToCounter(player, kBoostedSpins, 1);
}

// The caller chooses the currency; the boost's effect only decides which original value is
// recorded.
void ApplyBoost(Player& player, std::string_view boostId, Currency currency, const Decimal& amount) {
  const Boosts& boosts = ReadBoosts(player);
  if (!boosts.Contains(boostId)) throw Refusal(404, fmt::format("There is no boost {}.", boostId));
  Pay(player, boostId, boosts.At(boostId), currency, amount);
}

Json CountersBlock(Player& player) {
  Json inventory = Json::Object(), updated = Json::Array();
  // The inventory lists all counters, "Updated" only those with a noted change.
  for (const auto& [id, count] : player.Load<Counts>("Counters")) {
    inventory.Set(id, Json::Object({{"Count", count}}));
    if (const Json& delta = player.Changes("Counters")[id])
      updated.Append(Json::Object({{"CounterId", id}, {"Delta", delta}}));
  }
  return Json::Object({{"Inventory", inventory}, {"Updated", updated}});
}

Json ConsumablesBlock(Player& player) {
  Json inventory = Json::Object();
  for (const auto& [id, stock] : LoadStocks(player)) {
    Json items = Json::Array(), triggered = Json::Array();
    // Numbered from `spent`, so the first id listed is the one that `TriggerConsumable` gives to
    // the next new running item.
    for (int i = 0; i < stock.count; ++i) items.Append(Json::Object({{"Id", ItemId(id, stock.spent + i)}}));
    if (stock.running) triggered.Append(ToJson(*stock.running));
    inventory.Set(id, Json::Object({{"Count", stock.count},
                                    {"Delta", player.Changes("Consumables")[id].AsInt(0)},
                                    {"Items", items},
                                    {"TriggeredItems", triggered}}));
  }
  return Json::Object({{"Inventory", inventory}});
}

Json ActiveGlobalBoosts(const Player& player) {
  Json active = Json::Array();
  for (const auto& [id, boost] : ReadBoosts(player)) {
    if (const auto end = GlobalEnd(boost, Now(player)))
      active.Append(Json::Object({{"BoostDefinitionId", id}, {"EndDate", ToIso(*end)}}));
  }
  return active;
}

void AddInventoryChanges(Player& player, Json& common) {
  if (player.Changes("Counters")) common.Set("Counters", CountersBlock(player));
  if (player.Changes("Boosts")) common.Set("Boosts", player.Changes("Boosts"));
  if (player.Changes("Consumables")) common.Set("Consumables", ConsumablesBlock(player));
}

}  // namespace velkor::server
