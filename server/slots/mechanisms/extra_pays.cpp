/*
 * Raises the pays of a round's wins by drawn multipliers. One mechanism draws for each wild and
 * changes the wins through it, the other draws once for the whole round if enough scatters show.
 * Both run in OnEnd and change the wins in place through Multiply, so factors build on each other,
 * and then tell clients by an event. Neither waits for the last tumble: each round with wins is
 * treated by itself.
 */
#include "base/containers/collections.h"
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct WildSettings {
  std::vector<int> multipliers;
};
void Describe(Fields& f, WildSettings& s) { f("Multipliers", s.multipliers); }

struct ScatterSettings {
  int scatters = 0;
  std::vector<int> multipliers;
};
void Describe(Fields& f, ScatterSettings& s) { f("Scatters", s.scatters, Positive)("Multipliers", s.multipliers); }

// Returns its argument so that it can be used in an initializer, where the member copies it. The
// test for an empty list must come first, since the minimum of an empty range is undefined. A 1 is
// allowed, as a draw that changes nothing.
const std::vector<int>& Checked(const std::vector<int>& multipliers) {
  if (multipliers.empty() || std::ranges::min(multipliers) < 1)
    throw JsonError("must list positive numbers", "Multipliers");
  return multipliers;
}

/// Clients read a multiplier as the award of a selected choice.
Json MultiplierChoice(int multiplier) {
  // A choice already made: the list has one entry, and index 0 selects it.
  const Json award = Json::Object({{"Type", "Multiplier"}, {"Value", multiplier}});
  return Json::Object({{"Choices", Json::Array({Json::Object({{"ChoiceId", 0}, {"Awards", Json::Array({award})}})})},
                       {"SelectedChoiceIndices", Json::Array({0})}});
}

// Pay and multiplier change together, so that the multiplier still accounts for the pay.
void Multiply(Win& win, int multiplier) {
  win.pay *= multiplier;
  win.multiplier *= multiplier;
}

/// Each wild in a win draws a multiplier for the wins through it.
class WildMultipliers final : public Mechanism {
 public:
  WildMultipliers(const SlotRules& rules, const WildSettings& settings)
      : rules_(rules), multipliers_(Checked(settings.multipliers)) {}

  void OnEnd(Round& round, Random& random) override {
    if (round.wins.empty()) return;
    Json values = Json::Array();
    // Several wilds in one win compound: a pay of 10 through wilds that draw 2 and 3 becomes 60. A
    // wild that draws 1 or lies in no win has no entry in the event.
    for (const Cell wild : round.grid.Find(rules_.wild)) {
      const int multiplier = random.Pick(multipliers_);
      bool applies = false;
      for (Win& win : round.wins) {
        if (multiplier == 1 || !Contains(win.cells, wild)) continue;
        Multiply(win, multiplier);
        applies = true;
      }
      if (applies) values.Append(MultiplierChoice(multiplier).Set("Pos", ToJson(wild)));
    }
    if (values.Size() > 0) round.AddEvent("WinLineMultiplier", Json::Array({values}));
  }

 private:
  const SlotRules& rules_;
  const std::vector<int> multipliers_;
};

/// Enough scatters draw one multiplier for all other wins.
class ScatterMultiplier final : public Mechanism {
 public:
  ScatterMultiplier(const SlotRules& rules, const ScatterSettings& settings)
      : rules_(rules), least_(settings.scatters), multipliers_(Checked(settings.multipliers)) {}

  void OnEnd(Round& round, Random& random) override {
    if (round.wins.empty()) return;
    const std::vector<Cell> scatters = round.grid.Find(rules_.scatter);
    // The multiplier is drawn only once there are enough scatters. Unlike with wilds, a drawn 1 is
    // still reported.
    if (std::ssize(scatters) < least_) return;
    const int multiplier = random.Pick(multipliers_);
    for (Win& win : round.wins) Multiply(win, multiplier);
    round.AddEvent("ScatterTriggeredAllWinLinesMultiplier",
                   MultiplierChoice(multiplier).Set("TriggerLocations", ToJson(scatters)));
  }

 private:
  const SlotRules& rules_;
  const int least_;
  const std::vector<int> multipliers_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeWildMultipliers(const SlotRules& rules, const Json& settings) {
  return std::make_unique<WildMultipliers>(rules, Read<WildSettings>(settings));
}

std::unique_ptr<Mechanism> MakeScatterMultiplier(const SlotRules& rules, const Json& settings) {
  return std::make_unique<ScatterMultiplier>(rules, Read<ScatterSettings>(settings));
}

}  // namespace velkor::server
