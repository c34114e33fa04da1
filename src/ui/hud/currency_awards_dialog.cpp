/*
 * Turns the balance deltas of one reason, and the consumables of a recent reply, into rows, then
 * flies three of the amounts out on closing. SetBalances must run before the dialog closes,
 * because CoAnimateOut takes the totals that it stored. Rows are found by name below "Deltas", and
 * a prefab that lacks one simply doesn't show that amount.
 */
#include "ui/hud/currency_awards_dialog.h"

#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "network/i_consumables.h"
#include "ui/hud/award_flights.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {
namespace {

constexpr size_t kPotionRows = 2;

}  // namespace

void CurrencyAwardsDialog::SetBalances(const network::Balances& balances, network::DeltaReason deltaReason,
                                       std::optional<DateTime> requestTime) {
  using enum network::DeltaCurrencyType;
  // The first three totals are stored as well as shown, since their tokens fly later. Silver and
  // gold premium are only shown.
  ShowRow("Chip", numChips_ = balances.GetDeltaTotal(Credits, deltaReason));
  ShowRow("Loyalty", loyaltyPoints_ = balances.GetDeltaTotal(Loyalty, deltaReason));
  ShowRow("Premium", numPremium_ = balances.GetDeltaTotal(Premium, deltaReason));
  ShowRow("PremiumSilver", balances.GetDeltaTotal(PremiumSilver, deltaReason));
  ShowRow("PremiumGold", balances.GetDeltaTotal(PremiumGold, deltaReason));
  ShowBoosters(requestTime);

  // Rows can be counted only now that the calls above have hidden the empty ones. With mostRows_ 4
  // and 5 active rows, the list shrinks to 4/5 = 0.8 of its size.
  GameObject* list = FindBodyPart("Deltas");
  const auto rows = list ? std::ranges::count_if(list->Children(), &GameObject::IsActive) : 0;
  if (mostRows_ > 0 && rows > mostRows_) {
    list->SetLocalScale(Vector3(1, 1, 1) * (static_cast<float>(mostRows_) / static_cast<float>(rows)));
  }
}

void CurrencyAwardsDialog::ShowBoosters(std::optional<DateTime> requestTime) {
  Decimal boosters;
  std::vector<network::IConsumables::Consumable> potions;
  for (const auto& consumable : services_.Get<network::IConsumables>().GetConsumables()) {
    // Without a request time nothing counts as new, so the booster rows are all hidden.
    if (!requestTime || consumable.requestTime < *requestTime || !consumable.HasTag("Purchasable")) continue;
    if (!consumable.HasTag("Widgetable")) {
      boosters += consumable.delta;
    } else if (consumable.delta > 0) {
      potions.push_back(consumable);
    }
  }
  ShowRow("Booster", boosters);

  // Exactly two entries remain: a single potion is followed by an empty one, whose zero delta
  // hides "PotionBooster2", and a third potion is dropped.
  potions.resize(kPotionRows);
  for (size_t i = 0; i < kPotionRows; ++i) {
    const std::string row = fmt::format("PotionBooster{}", i + 1);
    ShowRow(row, potions[i].delta, "x");
    if (potions[i].delta == 0) continue;
    const std::string name = Texts().GetTranslation(potions[i].name);
    SetRowText(row, "BoosterText/Text", name);
    SetRowText(row, "BoosterText/Underlay1", name);
  }
}

void CurrencyAwardsDialog::ShowRow(std::string_view row, Decimal amount, std::string_view prefix) {
  // A positive amount only sets the text, so the row has to be active in the prefab.
  if (amount > 0) {
    SetRowText(row, "Text", std::string(prefix) + Texts().GetFormattedNumber(amount));
  } else if (GameObject* object = FindRow(row)) {
    object->SetActive(false);
  }
}

void CurrencyAwardsDialog::SetRowText(std::string_view row, std::string_view path, std::string text) {
  if (auto* label = ComponentOf<Text>(FindRow(fmt::format("{}/{}", row, path)))) label->SetText(std::move(text));
}

GameObject* CurrencyAwardsDialog::FindRow(std::string_view path) const {
  return FindBodyPart(fmt::format("Deltas/{}", path));
}

// The base class animates the dialog away only after CoFlyAwards has finished, as the flights
// start from icons inside it.
Task<> CurrencyAwardsDialog::CoAnimateOut() {
  using enum network::MetaCurrencyTypes;
  co_await CoFlyAwards(services_, Object().Position(),
                       {{Premium, numPremium_, FindRow("Premium/Icon")},
                        {Loyalty, loyaltyPoints_, FindRow("Loyalty/Icon")},
                        {Chips, numChips_, FindRow("Chip/Icon")}});
  co_await Dialog::CoAnimateOut();
}

void Describe(Fields& f, CurrencyAwardsDialog& dialog) {
  Describe(f, static_cast<Dialog&>(dialog));
  f("MostRows", dialog.mostRows_);
}

}  // namespace velkor::ui
