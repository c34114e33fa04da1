#include "ui/hud/currency_awards_dialog.h"

#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "network/i_consumables.h"
#include "ui/effects/effects_manager.h"
#include "ui/sound/sound_manager.h"

namespace velkor::ui {
namespace {

constexpr double kSecondsBetweenFlights = 0.3;
constexpr size_t kPotionRows = 2;

}  // namespace

void CurrencyAwardsDialog::Inject(Services& services, IMainView& hud, EffectsManager& effects,
                                  const network::IConsumables& consumables) {
  Dialog::Inject(services);
  hud_ = &hud;
  effects_ = &effects;
  consumables_ = &consumables;
}

void CurrencyAwardsDialog::SetBalances(const network::Balances& balances, network::DeltaReason deltaReason) {
  using enum network::DeltaCurrencyType;
  ShowRow("Chip", numChips_ = balances.GetDeltaTotal(Credits, deltaReason));
  ShowRow("Loyalty", loyaltyPoints_ = balances.GetDeltaTotal(Loyalty, deltaReason));
  ShowRow("Premium", numPremium_ = balances.GetDeltaTotal(Premium, deltaReason));
  ShowRow("PremiumSilver", balances.GetDeltaTotal(PremiumSilver, deltaReason));
  ShowRow("PremiumGold", balances.GetDeltaTotal(PremiumGold, deltaReason));
  ShowBoosters();

  GameObject* list = BodyObject() ? BodyObject()->Find("Deltas") : nullptr;
  const auto rows = list ? std::ranges::count_if(list->Children(), &GameObject::IsActive) : 0;
  if (mostRows_ > 0 && rows > mostRows_) {
    list->SetLocalScale(Vector3(1, 1, 1) * (static_cast<float>(mostRows_) / static_cast<float>(rows)));
  }
}

void CurrencyAwardsDialog::ShowBoosters() {
  Decimal boosters;
  std::vector<network::IConsumables::Consumable> potions;
  for (const auto& consumable : consumables_->GetConsumables()) {
    if (!consumable.HasTag("Purchasable")) continue;
    if (!consumable.HasTag("Widgetable")) {
      boosters += consumable.delta;
    } else if (consumable.delta > 0) {
      potions.push_back(consumable);
    }
  }
  ShowRow("Booster", boosters);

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
  if (amount > 0) {
    SetRowText(row, "Text", std::string(prefix) + Texts().GetFormattedNumber(amount));
  } else if (GameObject* object = FindRow(row)) {
    object->SetActive(false);
  }
}

void CurrencyAwardsDialog::SetRowText(std::string_view row, std::string_view path, std::string text) {
  const GameObject* object = FindRow(fmt::format("{}/{}", row, path));
  if (Text* label = object ? object->GetComponent<Text>() : nullptr) label->SetText(std::move(text));
}

GameObject* CurrencyAwardsDialog::FindRow(std::string_view path) const {
  return BodyObject() ? BodyObject()->Find(fmt::format("Deltas/{}", path)) : nullptr;
}

void CurrencyAwardsDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  Sounds().PlaySoundEffect({"main", SoundList::SFX_level_window_appear});
}

Task<> CurrencyAwardsDialog::CoAnimateOut() {
  struct Flight {
    std::string_view icon;
    Decimal amount;
    int (IMainView::*addClaim)(Decimal);
    void (EffectsManager::*launch)(Vector3, int, EffectsManager::DooberComplete);
  };
  const Flight flights[] = {
      {"Premium/Icon", numPremium_, &IMainView::AddPremiumClaim, &EffectsManager::CreatePremium},
      {"Loyalty/Icon", loyaltyPoints_, &IMainView::AddLoyaltyClaim, &EffectsManager::CreateLoyalty},
      {"Chip/Icon", numChips_, &IMainView::AddChipClaim, &EffectsManager::CreateChip}};
  for (const Flight& flight : flights) {
    if (flight.amount <= 0) continue;
    GameObject* icon = FindRow(flight.icon);
    const int claimId = (hud_->*flight.addClaim)(flight.amount.Truncate());
    (effects_->*flight.launch)((icon ? *icon : Object()).Position(), claimId, {});
    if (icon) icon->SetActive(false);
    co_await RealSeconds(kSecondsBetweenFlights);
  }
  co_await Dialog::CoAnimateOut();
}

void Describe(Fields& f, CurrencyAwardsDialog& dialog) {
  Describe(f, static_cast<Dialog&>(dialog));
  f("MostRows", dialog.mostRows_);
}

}  // namespace velkor::ui
