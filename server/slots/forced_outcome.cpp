/*
 * Produces a spin that meets a named outcome, either by setting the stops or by playing spins
 * until one fits. FindOutcome turns the name into a ForcedOutcome; SpinForced tries spins through
 * Measure, Meets and OpenBonusId, then plays the fitting one again. Machine state and random
 * numbers have to be wound back together, or the replay would differ from the trial. SpinForPlayer
 * uses the same search when a machine needs a win.
 */
#include "server/slots/forced_outcome.h"

#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/slot_machine.h"

#include <sstream>

namespace velkor::server {

namespace {

constexpr int kMaximumAttempts = 50'000;

using Measures = OrderedMap<std::string, double>;

/// Plays a spin with all its tumbles.
Measures Measure(SlotMachine& machine, const Decimal& betMultiplier) {
  const SlotRules& rules = machine.Rules();
  Measures measures;
  const Round* round = &machine.Spin(betMultiplier);
  // Counted on the first grid only, while Win and the events add up over all tumbles.
  measures["Combinations"] = static_cast<double>(round->wins.size());
  Pay won = 0;
  for (;; round = &machine.Tumble()) {
    won += round->TotalPay();
    for (const Json& event : round->events) ++measures[event["Type"].AsText()];
    if (!round->tumblesAgain) break;
    ++measures["Tumbles"];
  }
  measures["Win"] = static_cast<double>(won) / rules.costToPlay;
  // Taken from the grid after the last tumble. Find goes reel by reel, so the last cell is on the
  // rightmost reel with a scatter.
  const std::vector<Cell> scatters = round->grid.Find(rules.scatter);
  measures["Scatters"] = static_cast<double>(scatters.size());
  measures["LastScatterReel"] = scatters.empty() ? -1 : scatters.back().reel;
  return measures;
}

// The measures are a copy because looking up a missing name adds it as 0. So a range of [0, 0]
// demands that an event doesn't occur, [2] accepts 2 and more, and [2, 4] nothing above 4.
bool Meets(Measures measures, const ForcedOutcome& outcome) {
  return std::ranges::all_of(outcome.ranges, [&](const auto& entry) {
    const auto& [name, range] = entry;
    const double value = measures[name];
    return (range.empty() || value >= range[0]) && (range.size() < 2 || value <= range[1]);
  });
}

std::string OpenBonusId(const SlotMachine& machine) {
  const auto* games = machine.Find<BonusGames>();
  return games && games->open ? games->open->id : "";
}

/// Empty for any text but "Stops …".
std::optional<ForcedOutcome> ParseStops(std::string_view text) {
  constexpr std::string_view kPrefix = "Stops ";
  if (!text.starts_with(kPrefix)) return std::nullopt;
  std::istringstream numbers{std::string(text.substr(kPrefix.size()))};
  ForcedOutcome outcome;
  // Reading ends at the first thing that isn't a 16-bit number, so "Stops 4 0 x 2" gives the stops
  // 4 and 0.
  for (int16_t stop = 0; numbers >> stop;) outcome.stops.push_back(stop);
  if (outcome.stops.empty()) return std::nullopt;
  return outcome;
}

}  // namespace

void Describe(Fields& f, ForcedBonus& b) { f("Id", b.id)("Prizes", b.prizes)("Played", b.played); }

void Describe(Fields& f, ForcedOutcome& o) {
  f("Stops", o.stops)("Where", o.ranges, NeverFalling & KeysName<"measure">)("State", o.states)("Fault", o.fault)(
      "Bonus", o.bonus);
}

std::optional<ForcedOutcome> FindOutcome(const SlotRules& rules, const ForcedOutcomes& shared,
                                         const std::string& name) {
  if (std::optional<ForcedOutcome> stops = ParseStops(name)) return stops;
  if (const ForcedOutcome* own = rules.outcomes.Find(name)) return *own;
  if (const ForcedOutcome* outcome = shared.Find(name)) return *outcome;
  const Json* games = rules.mechanisms.Find("BonusGames");
  if (!games || !(*games)[name]) return std::nullopt;
  ForcedOutcome bonus;
  bonus.bonus.id = name;
  return bonus;
}

bool SpinForced(SlotMachine& machine, Random& random, const Decimal& betMultiplier, const ForcedOutcome& outcome) {
  // Stops settle the spin by themselves: ranges, states and bonus are not looked at.
  if (!outcome.stops.empty()) {
    if (outcome.stops.size() != machine.Rules().strips.size()) return false;
    machine.Spin(betMultiplier, outcome.stops);
    return true;
  }

  // Trying plays the tumbles too, so the spin that fits is played again from the same random numbers.
  const Json original = machine.Save();
  Json saved = original;
  for (const auto& [mechanism, state] : outcome.states) saved.Set(mechanism, state);
  machine.Load(saved);
  for (int attempt = 0; attempt < kMaximumAttempts; ++attempt) {
    const Random before = random;
    // With an empty bonus id, only spins that open no bonus game fit.
    const bool fits = Meets(Measure(machine, betMultiplier), outcome) && OpenBonusId(machine) == outcome.bonus.id;
    machine.Load(saved);
    if (!fits) continue;
    random = before;
    machine.Spin(betMultiplier);
    return true;
  }
  // Undoes the replaced states as well. The random numbers stay advanced.
  machine.Load(original);
  return false;
}

void SpinForPlayer(SlotMachine& machine, Random& random, const Decimal& betMultiplier) {
  // A spin without a win doesn't fit, nor does one above 4 bets or one that opens a bonus game.
  const ForcedOutcome anyWin{.stops = {}, .ranges = {{"Win", {0.001, 4}}}, .states = {}, .bonus = {}};
  if (!machine.NeedsWin() || !SpinForced(machine, random, betMultiplier, anyWin)) machine.Spin(betMultiplier);
}

}  // namespace velkor::server
