#pragma once

#include "base/decimal.h"
#include "base/json/json.h"

#include <string_view>

/// The player's counters and consumables, and what running boosters do. The rules are in rules/Boosters.json.
namespace velkor::server {

class Player;
class RulesTypes;
struct World;
enum class Currency;

void AddBoosterRules(RulesTypes& types);

// Counts stop at zero. The reply's common block reports the change.
void AddToCounter(Player& player, std::string_view id, int delta);
void SetCounter(Player& player, std::string_view id, int count);
void AddConsumable(Player& player, std::string_view id, int delta);
/// Whether a booster is made of it.
bool IsConsumable(const World& world, std::string_view id);
int CountConsumable(const Player& player, std::string_view id);

/// Spends one and starts its effect; a running one lasts longer. Refuses when the player has none.
void TriggerConsumable(Player& player, std::string_view id);
/// Returns the running item as replies show it; a missing value when it has ended.
Json SetConsumablePaused(Player& player, std::string_view itemId, bool isPaused);

/// Pays what the running boosts add to a spin or tumble. `bet` is 0 unless it was paid for.
void BoostSpin(Player& player, const Decimal& bet, const Decimal& win);
/// Pays what one boost adds to an amount, whether or not it runs.
void ApplyBoost(Player& player, std::string_view boostId, Currency currency, const Decimal& amount);

// For replies.
Json CountersBlock(Player& player);
Json ConsumablesBlock(Player& player);
Json ActiveGlobalBoosts(const Player& player);
/// Adds the blocks of what this call has changed.
void AddInventoryChanges(Player& player, Json& common);

}  // namespace velkor::server
