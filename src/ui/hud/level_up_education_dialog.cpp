/*
 * Fills the dialog about the next level from values that its opener sets one by one. The setters
 * don't depend on each other, and they skip parts that the template lacks; the number of awards
 * decides how the content area is laid out.
 */
#include "ui/hud/level_up_education_dialog.h"

#include "network/models/common_response.h"
#include "ui/hud/vip_widgets.h"

namespace velkor::ui {

void LevelUpEducationDialog::SetNextLevelNumber(int nextLevel) {
  nextLevel_ = nextLevel;
  for (VIPIcon* badge : Object().GetComponentsInChildren<VIPIcon>(true)) badge->SetLevel(nextLevel);
}

void LevelUpEducationDialog::SetExperienceToNextLevel(Decimal percentToGo) {
  SetNumber(FindBodyPart("InnerContentArea/XPToLevelText"), percentToGo);
}

void LevelUpEducationDialog::SetAwards(const network::LevelInfo& level) {
  const std::pair<std::string_view, Decimal> awards[] = {{"Chip", level.creditsAwardedForCompletion},
                                                         {"Loyalty", level.loyaltyAwardedForCompletion},
                                                         {"Premium", level.premiumAwardedForCompletion},
                                                         {"PremiumSilver", level.premiumSilverAwardedForCompletion},
                                                         {"PremiumGold", level.premiumGoldAwardedForCompletion}};
  // Only whole units count, as only these are displayed: an award of 0.4 hides its row like an
  // award of 0.
  const auto count = std::ranges::count_if(awards, [](const auto& award) { return award.second.Truncate() != 0; });
  for (const auto& [currency, amount] : awards) {
    GameObject* row = FindBodyPart(fmt::format("InnerContentArea/CurrencyAward/{}Award", currency));
    if (!row) continue;
    row->SetActive(amount.Truncate() != 0);
    SetNumber(row->Find(fmt::format("{}AmountText", currency)), amount.Truncate());
    // One or two awards keep the template's scale, three shrink to 0.9, four or five to 0.7.
    if (count >= 3) row->SetLocalScale(Vector3(1, 1, 1) * (count == 3 ? 0.9f : 0.7f));
  }

  SetPartActive("InnerContentArea/NoAwardLabel", count == 0);
  // The centre line shows without awards and is hidden from three on; with one or two it stays as
  // the template has it.
  if (count == 0 || count >= 3) SetPartActive("LineCenter", count == 0);
  // What follows adapts the background to the missing rows and is not undone by a later call that
  // has awards.
  if (count > 0) return;
  SetPartActive("InnerContentArea/Divider", false);
  SetPartActive("InnerContentArea/InnerBackgroundBottom", false);
  SetPartActive("InnerContentArea/NP-awardText", false);
  SetPartActive("InnerContentArea/InnerBackgroundTopMirror", true);
}

bool LevelUpEducationDialog::OnAndroidBackButtonPressed() {
  OnOk();
  return true;
}

void LevelUpEducationDialog::SetPartActive(std::string_view path, bool isActive) const {
  if (GameObject* part = FindBodyPart(path)) part->SetActive(isActive);
}

}  // namespace velkor::ui
