/*
 * Turns gains into award items and packs them into one container. For a set of balances it
 * collects the currencies that rose for the given reason, then the consumables with a positive
 * delta, and hands the list to CreateAwardInfo. A consumable that can't be looked up gives an
 * empty result, which the list leaves out.
 */
#include "network/award_info_utils.h"

#include "base/log/log.h"
#include "network/i_consumables.h"

#include <utility>

namespace velkor::network {

AwardInfo AwardInfoUtils::CreateAwardItemFromBalances(const Balances& balances, DeltaReason reason) const {
  // Pairs the currency an award shows with the one the balances count, which differ in name for
  // chips and credits. The order here is the order of the items.
  constexpr std::pair<MetaCurrencyTypes, DeltaCurrencyType> kCurrencies[] = {
      {MetaCurrencyTypes::Chips, DeltaCurrencyType::Credits},
      {MetaCurrencyTypes::Premium, DeltaCurrencyType::Premium},
      {MetaCurrencyTypes::PremiumSilver, DeltaCurrencyType::PremiumSilver},
      {MetaCurrencyTypes::PremiumGold, DeltaCurrencyType::PremiumGold},
  };
  std::vector<AwardItemInfo> items;
  for (const auto& [shown, changed] : kCurrencies) {
    const Decimal gain = balances.GetDeltaTotal(changed, reason);
    // Losses and zero are left out: changes of 500 credits and -20 premium give a single item of
    // 500 chips.
    if (gain.Sign() > 0) items.push_back(CreateAwardItemInfoCurrency(shown, gain));
  }

  const std::vector<IConsumables::Consumable> consumables = consumables_.GetConsumables();
  for (const auto& consumable : consumables) {
    if (consumable.delta <= 0 || !consumable.HasTag("Purchasable") || !consumable.HasTag("Widgetable")) continue;
    // A consumable without an initializer id is skipped, and the rest of the award still appears.
    if (auto item = CreateAwardItemInfoConsumableFromConsumableId(consumable.id, consumable.delta)) {
      items.push_back(*std::move(item));
    }
  }
  // A second pass puts these behind all the widgetable ones. They carry the consumable's own id
  // and need no initializer id, so none is dropped for lack of one.
  for (const auto& consumable : consumables) {
    if (consumable.delta <= 0 || !consumable.HasTag("Purchasable") || consumable.HasTag("Widgetable")) continue;
    items.push_back(CreateAwardItemInfoConsumableQuest(consumable.id, consumable.delta));
  }
  return CreateAwardInfo(std::move(items));
}

std::optional<AwardItemInfo> AwardInfoUtils::CreateAwardItemInfoConsumableFromConsumableId(
    const std::string& consumableId, int amount) const {
  if (consumableId.empty()) {
    log_.Error("Award Item couldn't be created because consumable Id is Empty or null.");
    return std::nullopt;
  }
  std::optional<std::string> initializerId = consumables_.GetConsumableInitializerId(consumableId);
  if (!initializerId) return std::nullopt;
  return AwardItemInfo{
      .id = *std::move(initializerId), .type = std::string(AwardItemInfo::kConsumable), .amount = amount};
}

std::optional<AwardItemInfo> AwardInfoUtils::CreateAwardItemInfoConsumableFromConsumableShortId(
    const std::string& consumableShortId, int amount) const {
  if (consumableShortId.empty()) {
    log_.Error("Award Item couldn't be created because consumable short Id is Empty or null.");
    return std::nullopt;
  }
  // If this lookup gives an empty id, the called method logs that and returns nothing.
  return CreateAwardItemInfoConsumableFromConsumableId(consumables_.GetConsumableIdFromShortId(consumableShortId),
                                                       amount);
}

AwardItemInfo AwardInfoUtils::CreateAwardItemInfoCurrency(MetaCurrencyTypes subtype, const Decimal& amount) {
  return {.type = std::string(AwardItemInfo::kCurrency), .subtype = std::string(EnumName(subtype)), .amount = amount};
}

AwardItemInfo AwardInfoUtils::CreateAwardItemInfoConsumableQuest(std::string name, const Decimal& amount) {
  const std::string type(AwardItemInfo::kConsumableQuest);
  return {.id = std::move(name), .type = type, .subtype = type, .amount = amount};
}

AwardInfo AwardInfoUtils::CreateAwardInfo(std::vector<AwardItemInfo> items) {
  AwardItemInfo container;
  // No item or one gives kNone, two or more give kGiftbox. The items lie inside the container in
  // either case, so whoever reads the award has to look there even for a single one.
  container.type = items.size() < 2 ? AwardItemInfo::kNone : AwardItemInfo::kGiftbox;
  container.items = std::move(items);
  return {.sourceType = "Gacha", .items = {std::move(container)}};
}

}  // namespace velkor::network
