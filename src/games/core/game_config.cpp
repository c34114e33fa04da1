/*
 * Maps the fields of game documents to their structs, each `Describe` naming the keys of one
 * struct. `AddRequiredBundle` collects the bundles that assets need, without duplicates.
 */
#include "games/core/game_config.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"

namespace velkor::games {

void Describe(Fields& f, CheatConfig& c) { f("MenuText", c.menuText)("CheatCall", c.cheatApiCall); }

void Describe(Fields& f, TierConfig& c) {
  f("WinCelebrationTier", c.winCelebrationTier)("MinMultiplier", c.minMultiplier);
  f("MinimumWinCycles", c.minimumWinCycles, NotNegative);
}

void Describe(Fields& f, WinCelebrationTiersConfig& c) {
  f("MinimumFreeSpinWinCycles", c.minimumFreeSpinWinCycles)("Tiers", c.tiers,
                                                            Defines<"win tier", "WinCelebrationTier">);
}

void AddRequiredBundle(std::set<std::string>& bundles, const std::optional<config::AssetData>& asset) {
  // A name with '@' is skipped: "wheel" is added, "wheel@x" isn't. A missing asset or an empty
  // name adds nothing either.
  if (asset && !asset->bundle.empty() && asset->bundle.find('@') == std::string::npos) bundles.insert(asset->bundle);
}

void Describe(Fields& f, GameConfig& c) {
  // The cast selects the base's overload, which adds the inherited fields. Without it this
  // function would call itself without end.
  Describe(f, static_cast<sequencer::OmbrantConfig&>(c));
  f("Screens", c.screens, AsIdArray)("Cheats", c.cheats)("WinCelebrationTiers", c.winCelebrationTiers);
  f("Transitions", c.transitions);
}

void Describe(Fields& f, ChildViewConfig& c) {
  f("GameObjectName", c.gameObjectName)("InstantiatableId", c.instantiatableId)("Active", c.active);
  f("Offset", c.offset)("Rotation", c.rotation)("Scale", c.scale)("SortingLayer", c.sortingLayer)("Color", c.color);
}

}  // namespace velkor::games
