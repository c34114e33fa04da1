/*
 * Turns cells into wilds after the reels have landed and before `SlotMachine` looks for wins, so
 * the new wilds count. `ExpandingWilds` spreads wilds along their reels, and `OverlayReel` covers
 * one randomly picked reel. Both change cells through `Cover`, which also records the old symbols,
 * and both add an event only if some cell changed.
 */
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

/// Puts the wild on a cell that lacks it, and lists that cell with the symbol that it had.
void Cover(const SlotRules& rules, Round& round, Cell cell, CellKey key, Json& group) {
  // Rows outside the window are ignored, so callers may step past its edges. Skipping cells that
  // are wild already keeps a cell from being listed twice.
  if (cell.row < 0 || cell.row >= rules.rows || round.grid[cell] == rules.wild) return;
  group.Append(round.Substitute(cell, rules.wild, key));
}

void RequireWild(const SlotRules& rules) {
  if (rules.wild == SlotRules::kNoSymbol) throw JsonError("needs a Wild of the machine");
}

struct NoSettings {};
void Describe(Fields&, NoSettings&) {}

struct OverlaySettings {
  std::vector<int> reels;
  double chance = 0;
};
void Describe(Fields& f, OverlaySettings& s) { f("Reels", s.reels, Distinct)("Chance", s.chance, Share); }

/// A wild spreads over its reel, the nearest cells first.
class ExpandingWilds final : public Mechanism {
 public:
  ExpandingWilds(const SlotRules& rules, const NoSettings&) : rules_(rules) { RequireWild(rules); }

  void OnLanded(Round& round, Random&) override {
    Json groups = Json::Array();
    for (const Cell wild : round.grid.Find(rules_.wild)) {
      Json group = Json::Array({Json::Object({{"Pos", ToJson(wild)}, {"Key", EnumName(CellKey::Origin)}})});
      // With 4 rows and a wild on row 1, this covers row 0, then 2, then 3. The greatest distance,
      // `rows - 1`, is enough to reach one end of the window from the other.
      for (int distance = 1; distance < rules_.rows; ++distance) {
        for (const int row : {wild.row - distance, wild.row + distance})
          Cover(rules_, round, {wild.reel, row}, CellKey::Expanded, group);
      }
      // The group starts with the wild itself, so a size of 1 means that nothing was covered. Of
      // two visible wilds on one reel, the first covers the rest and the second gets no group.
      if (group.Size() > 1) groups.Append(std::move(group));
    }
    if (groups.Size() > 0) round.AddEvent("ExpandingSymbol", groups);
  }

 private:
  const SlotRules& rules_;
};

/// Now and then one reel is covered with wilds, from the top.
class OverlayReel final : public Mechanism {
 public:
  OverlayReel(const SlotRules& rules, const OverlaySettings& settings)
      : rules_(rules), reels_(settings.reels), chance_(settings.chance) {
    RequireWild(rules);
    // This also rejects an empty list, so `Pick` has a reel to choose from.
    rules.RequireReels(reels_, "Reels");
  }

  void OnLanded(Round& round, Random& random) override {
    // Only the spin itself can get an overlay. As `isTumble` is tested first, a tumble doesn't
    // draw a random number here.
    if (round.isTumble || !Happens(chance_, random)) return;
    const int reel = random.Pick(reels_);
    Json group = Json::Array();
    for (int row = 0; row < rules_.rows; ++row) Cover(rules_, round, {reel, row}, CellKey::Overlay, group);
    if (group.Size() > 0) round.AddEvent("OverlayingReel", Json::Array({group}));
  }

 private:
  const SlotRules& rules_;
  const std::vector<int> reels_;
  const double chance_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeExpandingWilds(const SlotRules& rules, const Json& settings) {
  return std::make_unique<ExpandingWilds>(rules, Read<NoSettings>(settings));
}

std::unique_ptr<Mechanism> MakeOverlayReel(const SlotRules& rules, const Json& settings) {
  return std::make_unique<OverlayReel>(rules, Read<OverlaySettings>(settings));
}

}  // namespace velkor::server
