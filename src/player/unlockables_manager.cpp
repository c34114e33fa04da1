/*
 * Loads the unlock and price documents and answers questions about them by level or by key. CoLoad
 * fetches them one after another, and a listener set up in the constructor loads a document again
 * when its key is reported as unloaded. Queries by key go through FindItem and test the level
 * range, while queries by level go through UnlockingAt and compare only the first level of each
 * item. Bet queries join two documents: the unlock item's key gives a tier number, which selects a
 * row of the betting tiers.
 */
#include "player/unlockables_manager.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "config/configs_map.h"
#include "framework/config_manager.h"
#include "player/player_progress_manager.h"

#include <algorithm>

namespace velkor::player {

using config::ConfigKey;
using config::ConfigKeys;

namespace {

using Items = UnlockablesManager::Items;

template <class Document>
const Document& OrEmpty(const std::shared_ptr<const Document>& document) {
  // One empty document per type, alive until the program ends, so the getters can return
  // references even before anything has loaded.
  static const Document kEmpty;
  return document ? *document : kEmpty;
}

// Matches the first level exactly and ignores LevelMax. An item with the range 5 to 20 is returned
// for level 5 but not for 6, although it is still unlocked there. The results are copies in the
// order of the lists, so they stay valid when a document is replaced.
Items UnlockingAt(int level, std::initializer_list<const Items*> lists) {
  Items items;
  for (const Items* list : lists) {
    std::ranges::copy_if(*list, std::back_inserter(items),
                         [level](const auto& item) { return item.levelMin == level; });
  }
  return items;
}

std::vector<std::string> ItemKeys(const Items& items) {
  std::vector<std::string> keys;
  for (const UnlockableItemInfo& item : items) keys.push_back(item.key);
  return keys;
}

std::optional<std::string> First(const std::vector<std::string>& keys) {
  return keys.empty() ? std::nullopt : std::optional(keys.front());
}

}  // namespace

UnlockablesManager::UnlockablesManager(CoroutineRunner& runner, config::ConfigsMap& configs, ConfigManager& config,
                                       const PlayerProgressManager& player, Named<Logger, "UNLOCK"> log)
    : configs_(configs), config_(config), player_(player), log_(log), tasks_(runner) {
  reloading_ = configs.ConfigsAndConfigKeysUnloadedSignal().AddListener(
      [this](const std::vector<std::string>&, const std::vector<ConfigKey>& keys) {
        // Each key gets its own task in tasks_, so several documents can reload without waiting
        // for one another. The names in the first argument are not needed.
        for (ConfigKey key : keys) tasks_.Start(CoLoadDocument(key));
      });
}

Task<> UnlockablesManager::CoLoad() {
  co_await CoLoadDocument(ConfigKeys::FeaturesUnlock);
  co_await CoLoadDocument(ConfigKeys::BettingTiers);
  co_await CoLoadDocument(ConfigKeys::DiceCostTiers);
  // Only the initial load looks at this switch; a reload through the listener loads whichever key
  // it is given.
  if (config_.Config().gachaEnabled) co_await CoLoadDocument(ConfigKeys::GachaCostTiers);
}

// Each key selects the member that receives its document. A key that matches none finishes without
// loading, which lets the listener pass on every unloaded key unfiltered.
Task<> UnlockablesManager::CoLoadDocument(ConfigKey key) {
  if (key == ConfigKeys::FeaturesUnlock) co_await configs_.CoLoadInto(key, unlockables_);
  if (key == ConfigKeys::BettingTiers) co_await configs_.CoLoadInto(key, bettingTiers_);
  if (key == ConfigKeys::DiceCostTiers) co_await configs_.CoLoadInto(key, diceCostTiers_);
  if (key == ConfigKeys::GachaCostTiers) co_await configs_.CoLoadInto(key, gachaCostTiers_);
}

const FeaturesUnlockConfig& UnlockablesManager::GetUnlockables() const { return OrEmpty(unlockables_); }

const std::vector<BettingTierConfig>& UnlockablesManager::GetBettingTiers() const {
  return OrEmpty(bettingTiers_).bettingTiers;
}

const std::vector<DiceCostTierInfo>& UnlockablesManager::GetDiceCostTiers() const {
  return OrEmpty(diceCostTiers_).diceCostTiers;
}

const std::vector<GachaCostTierInfo>& UnlockablesManager::GetGachaCostTiers() const {
  return OrEmpty(gachaCostTiers_).gachaCostTiers;
}

// Games are searched before meta features, so a game wins if both lists contain the key. Bet tiers
// and custom unlocks are not searched. The result points into the loaded document and must not be
// kept across a wait; it is null if nothing matches.
const UnlockableItemInfo* UnlockablesManager::FindItem(std::string_view key, bool includeGames, bool isOptional) const {
  const auto find = [key](const Items& items) {
    const auto item = std::ranges::find(items, key, &UnlockableItemInfo::key);
    return item == items.end() ? nullptr : &*item;
  };
  const UnlockableItemInfo* item = includeGames ? find(GetUnlockables().slotGames) : nullptr;
  if (!item) item = find(GetUnlockables().metaFeatures);
  if (!item && !isOptional) log_.Warn("No item key exists for:{}", key);
  return item;
}

bool UnlockablesManager::IsUnlocked(const UnlockableItemInfo* item, std::optional<int> level) const {
  // The null test covers unknown keys, which count as locked. Without a level the displayed one is
  // used, so a feature can stay closed while a suppressed level-up is waiting.
  return item && item->IsUnlockedAt(level.value_or(player_.CurrentLevel()));
}

bool UnlockablesManager::IsGameOrMetaFeatureUnlock(std::string_view key, std::optional<int> level) const {
  return IsUnlocked(FindItem(key, true), level);
}

bool UnlockablesManager::IsMetaFeatureUnlock(std::string_view key, std::optional<int> level) const {
  return IsUnlocked(FindItem(key, false), level);
}

int UnlockablesManager::GetUnlockLevelForGameOrMetaFeature(std::string_view key) const {
  const UnlockableItemInfo* item = FindItem(key, true);
  // The large number for an unknown key lets callers compare it with a level as usual: level 50 is
  // below 99999, so the item appears locked.
  return item ? item->levelMin : kNeverUnlocked;
}

bool UnlockablesManager::IsOptionalFeatureUnlock(std::string_view key) const {
  // Searches games as well as meta features. The third argument of FindItem silences the warning,
  // and the empty level selects the current one.
  return IsUnlocked(FindItem(key, true, true), {});
}

Items UnlockablesManager::GetAllUnlockedItems(int level) const {
  const FeaturesUnlockConfig& all = GetUnlockables();
  return UnlockingAt(level, {&all.metaFeatures, &all.slotGames, &all.betTiers, &all.customLevelUnlocks});
}

std::vector<std::string> UnlockablesManager::GetUnlockingGamesOrMetaFeatures(int level) const {
  return ItemKeys(UnlockingAt(level, {&GetUnlockables().slotGames, &GetUnlockables().metaFeatures}));
}

std::optional<std::string> UnlockablesManager::GetUnlockingGameOrMetaFeature(int level) const {
  // If several items unlock at this level, the first game is returned, and a meta feature only if
  // no game does.
  return First(GetUnlockingGamesOrMetaFeatures(level));
}

std::vector<std::string> UnlockablesManager::GetUnlockingMetaFeatures(int level) const {
  return ItemKeys(UnlockingAt(level, {&GetUnlockables().metaFeatures}));
}

std::optional<std::string> UnlockablesManager::GetUnlockingMetaFeature(int level) const {
  return First(GetUnlockingMetaFeatures(level));
}

Items UnlockablesManager::GetUnlockingBetLines(int level) const {
  return UnlockingAt(level, {&GetUnlockables().betTiers});
}

// Only the first matching tier counts. An item with the key "3" gives 3; a key that is not a
// number is logged and gives -1, the same as a level without a tier.
int UnlockablesManager::GetUnlockingBetTier(int level) const {
  const Items tiers = GetUnlockingBetLines(level);
  if (tiers.empty()) return -1;
  const std::optional<int> index = ParseInteger<int>(tiers.front().key);
  if (!index) log_.Warn("The key '{}' of a bet tier is not a number.", tiers.front().key);
  return index.value_or(-1);
}

Decimal UnlockablesManager::GetUnlockingBetLine(int level) const {
  const int index = GetUnlockingBetTier(level);
  // Stops here for a level that unlocks no tier, so that this ordinary case does not reach the
  // lookup and log a missing tier.
  return index < 0 ? Decimal(-1) : GetLineBetByTierIndex(index);
}

Decimal UnlockablesManager::GetLineBetByTierIndex(int index) const {
  const std::vector<BettingTierConfig>& tiers = GetBettingTiers();
  // Searches by the tier's own number, not its position: index 3 finds the row whose bettingTier
  // is 3, wherever it stands. Before the betting tiers have loaded the list is empty, so the
  // result is -1 with a warning.
  const auto tier = std::ranges::find(tiers, index, &BettingTierConfig::bettingTier);
  if (tier != tiers.end()) return tier->lineBetCredits;
  log_.Warn("No BettingTier exists for index:{}", index);
  return -1;
}

}  // namespace velkor::player
