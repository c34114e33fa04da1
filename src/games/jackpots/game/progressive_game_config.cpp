/*
 * Maps the fields of the jackpot document to their structs and answers questions about its pools:
 * which ones a bet tier qualifies for, whether a tier is the highest, and which asset bundles the
 * game needs. The answers are worked out from the pool list on each call, so there is no derived
 * state to keep in step.
 */
#include "games/jackpots/game/progressive_game_config.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"

namespace velkor::jackpots {

// A reel may be listed only once, and counting from 0 is allowed.
void Describe(Fields& f, ProgressiveWinRuleConfig& c) { f("Reels", c.reels, Distinct & NotNegative); }

void Describe(Fields& f, PoolGameConfig& c) {
  f("ProgressivePoolId", c.progressivePoolId, Names<"jackpot pool">);
  f("QualifyingBetTiers", c.qualifyingBetTiers, Distinct & Names<"bet tier">);
  f("CounterGameObjectName", c.counterGameObjectName)("NotificationGameObjectName", c.notificationGameObjectName);
  f("SubSymbolPrefab", c.subSymbolPrefab)("ProgressiveWinRule", c.progressiveWinRule);
}

void Describe(Fields& f, SpinButtonProgressiveConfig& c) {
  f("Color", c.color)("EffectId", c.effectId)("Offset", c.offset);
}

void Describe(Fields& f, ProgressiveGameConfig& c) {
  // The cast selects the overload for the base; without it, this function would call itself
  // forever.
  Describe(f, static_cast<sequencer::OmbrantConfig&>(c));
  f("ProgressivePools", c.progressivePools)("SpinButton", c.spinButton)("ProgressiveCheats", c.cheats);
  f("Popsicle", c.popsicle)("Anticipation", c.anticipation)("PopsicleOpenerGameObjectNames",
                                                            c.popsicleOpenerGameObjectNames);
  f("HelpButtonGameObjectNames", c.helpButtonGameObjectNames)("HelpButtonAction", c.helpButtonAction);
  f("Screens", c.screens, AsIdArray)("DefaultInitSettingId", c.defaultInitSettingId);
}

// Gives the first match. The pointer leads into this config's own list, so it must not outlive the
// config.
const PoolGameConfig* ProgressiveGameConfig::FindPool(std::string_view poolId) const {
  const auto pool = std::ranges::find(progressivePools, poolId, &PoolGameConfig::progressivePoolId);
  return pool == progressivePools.end() ? nullptr : &*pool;
}

std::vector<std::string> ProgressiveGameConfig::GetActivePoolIds(int bettingTier) const {
  std::vector<std::string> ids;
  for (const PoolGameConfig& pool : progressivePools) {
    // With pool A for tiers 3 and 4 and pool B for tier 4, tier 3 gives A, tier 4 gives A and B,
    // and tier 5 gives none.
    if (Contains(pool.qualifyingBetTiers, bettingTier)) ids.push_back(pool.progressivePoolId);
  }
  return ids;
}

bool ProgressiveGameConfig::IsMaxTier(int bettingTier) const {
  std::optional<int> highest;
  for (const PoolGameConfig& pool : progressivePools) {
    // The first tier seen is compared with itself and so becomes the starting value, which makes
    // negative tiers work too.
    for (const int tier : pool.qualifyingBetTiers) highest = std::max(tier, highest.value_or(tier));
  }
  // False when no pool lists a tier. With 4 as the highest, tiers 4 and 5 count as the maximum and
  // 3 doesn't.
  return highest && bettingTier >= *highest;
}

std::set<std::string> ProgressiveGameConfig::GetRequiredBundles() const {
  std::set<std::string> bundles = OmbrantConfig::GetRequiredBundles();
  // Init sequences are kept apart from the ordinary event sequences, so their bundles are added
  // here.
  for (const auto& [name, sequence] : initSequences) bundles.merge(sequence.GetRequiredBundles());
  std::vector<std::optional<config::AssetData>> assets;
  if (popsicle) {
    assets = {popsicle->plusButtonSound, popsicle->minusButtonSound, popsicle->autoSpinButtonSound,
              popsicle->maxButtonSound, popsicle->lockedButtonSound};
  }
  for (const PoolGameConfig& pool : progressivePools) assets.push_back(pool.subSymbolPrefab);
  for (const auto& asset : assets) {
    // Sounds and prefabs are optional, and bundles that several assets share enter the set once.
    if (asset) bundles.insert(asset->bundle);
  }
  // Filtered last, so that it also covers the names that came from the base class and the init
  // sequences.
  std::erase_if(bundles, [](const std::string& bundle) { return bundle.empty() || Contains(bundle, '@'); });
  return bundles;
}

}  // namespace velkor::jackpots
