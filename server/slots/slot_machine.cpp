/*
 * Runs every round through the same steps. `Start` makes a fresh `round_` and calls `OnStart`,
 * `Spin` or `Tumble` supplies the grid and stops, and `Finish` lets the mechanisms change symbols,
 * finds wins, applies the multiplier and calls `OnEnd`. Mechanisms work on the shared `round_`,
 * one after another in the order of `mechanisms_`, so a later one sees what an earlier one did.
 */
#include "server/slots/slot_machine.h"

#include "base/random.h"
#include "base/reflect/fields.h"

#include <algorithm>

namespace velkor::server {

// Both arguments are kept by reference and must outlive the machine.
SlotMachine::SlotMachine(const SlotRules& rules, Random& random) : rules_(rules), random_(random) {
  for (const auto& [name, settings] : rules.mechanisms) mechanisms_[name] = MakeMechanism(name, rules, settings);
}

const Round& SlotMachine::Spin(const Decimal& betMultiplier, std::vector<int> stops) {
  Start(false, betMultiplier);
  if (stops.empty()) {
    stops.reserve(round_.strips->size());
    // Uses the strips of the round and not those of the rules, so that strips which a mechanism
    // sets in `OnStart` count.
    for (const auto& strip : *round_.strips) stops.push_back(random_.Between(0, static_cast<int>(strip.size()) - 1));
  }
  round_.grid = Grid(rules_, *round_.strips, stops);
  round_.stops = std::move(stops);
  return Finish();
}

const Round& SlotMachine::Tumble() {
  // `Start` resets `round_`, so the old round is moved out first. Its grid goes on with the
  // winning symbols still in it; removing them is left to `OnLanded`.
  Round before = std::move(round_);
  Start(true, before.betMultiplier);
  round_.grid = std::move(before.grid);
  round_.stops = std::move(before.stops);
  return Finish();
}

// The multiplier is taken by value, so it survives the reset of `round_` even when the caller
// passed a reference into it.
void SlotMachine::Start(bool isTumble, Decimal betMultiplier) {
  round_ = {};
  round_.isTumble = isTumble;
  round_.betMultiplier = betMultiplier;
  round_.strips = &rules_.strips;
  for (auto& [name, mechanism] : mechanisms_) mechanism->OnStart(round_);
}

const Round& SlotMachine::Finish() {
  for (auto& [name, mechanism] : mechanisms_) mechanism->OnLanded(round_, random_);

  round_.wins = FindWins(rules_, round_.grid);
  for (auto& [name, mechanism] : mechanisms_) mechanism->OnWins(round_);
  // Must follow `OnWins`, which settles `tumblesAgain`. Scatters thus pay once, on the grid that
  // the last tumble leaves.
  if (!round_.tumblesAgain) round_.scatterWin = FindScatterWin(rules_, round_.grid);
  // Applied after `OnWins`, so a mechanism can replace the wins with bare ones from `FindWins`,
  // and before `OnEnd`, which sees the final pays.
  for (Win& win : round_.wins) win.pay *= round_.winMultiplier;
  if (round_.scatterWin) round_.scatterWin->pay *= round_.winMultiplier;

  for (auto& [name, mechanism] : mechanisms_) mechanism->OnEnd(round_, random_);
  return round_;
}

bool SlotMachine::NeedsWin() const {
  return std::ranges::any_of(mechanisms_, [](const auto& entry) { return entry.second->NeedsWin(); });
}

void SlotMachine::Report(Json& reply) const {
  for (const auto& [name, mechanism] : mechanisms_) mechanism->Report(round_, reply);
}

Json SlotMachine::Save() const {
  Json saved = Json::Object({{"Reels", round_.grid.ToJson()},
                             {"Stops", Write(round_.stops)},
                             {"BetMultiplier", round_.betMultiplier},
                             {"TumblesAgain", round_.tumblesAgain}});
  for (const auto& [name, mechanism] : mechanisms_) saved.Set(name, mechanism->Save());
  return saved;
}

void SlotMachine::Load(const Json& saved) {
  round_ = {};
  if (std::optional<Grid> grid = Grid::FromJson(rules_, saved["Reels"])) {
    round_.grid = *std::move(grid);
    ReadInto(saved["Stops"], round_.stops);
    // Gives each reel a stop even if the saved list is shorter; added ones are 0.
    round_.stops.resize(rules_.strips.size());
    round_.betMultiplier = saved["BetMultiplier"].AsDecimal();
    round_.tumblesAgain = saved["TumblesAgain"].AsBool();
  }
  // Mechanisms load their state even when the grid was dropped.
  for (auto& [name, mechanism] : mechanisms_) mechanism->Load(saved[name]);
}

}  // namespace velkor::server
