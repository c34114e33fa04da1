/*
 * Lets players list, trigger and pause boosters, and has cheats for boosters and counters. Besides
 * its routes it registers rules and adds parts to the common block and the start-up reply. Calls
 * that may change balances answer with the whole common block, the others with a smaller one that
 * has just the inventory and the loyalty meter.
 */
#include "server/awards.h"
#include "server/inventory.h"
#include "server/world.h"

namespace velkor::server {

namespace {

/// The common block of calls that leave the balances alone.
Json InventoryReply(Player& player) {
  Json common = Json::Object({{"Counters", CountersBlock(player)}, {"Consumables", ConsumablesBlock(player)}});
  // A client takes a common block without the loyalty meter to mean that loyalty is unavailable.
  const Json whole = player.Common();
  // Copied only where the whole block has them, so the smaller reply never claims more than the
  // full one.
  for (const char* key : {"IsLoyaltyAvailable", "LoyaltyAccumulator"}) {
    if (whole[key]) common.Set(key, whole[key]);
  }
  return Json::Object({{"Common", common}});
}

Json CommonReply(Player& player) { return Json::Object({{"Common", player.Common()}}); }

// Makes the handler for both routes; the flag is copied into it, as the parameter is gone by the
// time a call arrives.
CallHandler SetPaused(bool isPaused) {
  return [isPaused](Call& call) {
    const Json item = SetConsumablePaused(*call.player, call.arguments[0], isPaused);
    Json reply = InventoryReply(*call.player);
    // Without an item the reply still has the inventory, just no TriggeredConsumable.
    if (item) reply.Set("TriggeredConsumable", item);
    return reply;
  };
}

}  // namespace

/// Boosters and counters.
void AddConsumables(Routes& routes, World& world) {
  AddBoosterRules(world.rulesTypes);
  AddCollectionRules(world.rulesTypes);
  // Registered once with the world, so these parts aren't tied to the routes below.
  world.commonParts.push_back(&AddInventoryChanges);
  world.startUpParts.push_back([](Player& player, Json&) {
    for (const char* area : {"Counters", "Consumables"}) {
      // Fills in only areas without changes, so that those already noted for this reply aren't
      // lost.
      if (!player.Changes(area)) player.Changes(area) = Json::Object();  // so that the reply lists them
    }
  });

  routes.On("GET consumables", [](Call& call) {
    // Adds the boosts beside the Common block, not inside it.
    return InventoryReply(*call.player).Set("ActiveGlobalBoosts", ActiveGlobalBoosts(*call.player));
  });
  routes.On("POST consumables/*/trigger", [](Call& call) {
    TriggerConsumable(*call.player, call.arguments[0]);
    return CommonReply(*call.player);
  });
  routes.On("POST consumables/item/*/pause", SetPaused(true));
  routes.On("POST consumables/item/*/unpause", SetPaused(false));

  routes.On("POST consumables/cheat", [&world](Call& call) {
    const std::string_view id = call.body["ConsumableInitializerId"].AsText();
    // Checked before anything is added, so an unknown id leaves the inventory as it was.
    if (!IsConsumable(world, id)) throw Refusal(400, fmt::format("There is no booster called \"{}\".", id));
    AddConsumable(*call.player, id, call.body["Amount"].AsInt());
    return CommonReply(*call.player);
  });
  routes.On("POST consumables/cheat/action", [](Call& call) {
    // Uses the value given in the call, which lets a boost be tried without a real win or purchase
    // behind it.
    ApplyBoost(*call.player, call.body["BoostDefinitionId"].AsText(), ReadCurrency(call.body["CurrencyType"].AsText()),
               call.body["OriginalValue"].AsDecimal());
    return CommonReply(*call.player);
  });
  routes.On("POST counters/cheat", [](Call& call) {
    // Delta is a change to the counter, not its new value.
    AddToCounter(*call.player, call.body["CounterId"].AsText(), call.body["Delta"].AsInt());
    return CommonReply(*call.player);
  });
}

}  // namespace velkor::server
