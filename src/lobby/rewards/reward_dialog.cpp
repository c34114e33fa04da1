/*
 * Fills the dialog for one reward and decides whether its "Ok" buys, signs in or is hidden. Show
 * writes the texts, asks GetObstacle for a reason against buying, and chooses between form, reason
 * and button by that and the sign-in state. With a form on show, each edit of a field runs
 * UpdateOkButton. The caller reads the fields with GetBuyer when "Ok" is pressed.
 */
#include "lobby/rewards/reward_dialog.h"

#include "base/containers/collections.h"
#include "base/text/text.h"
#include "config/localizer.h"
#include "framework/server_time.h"
#include "network/account/i_sign_in_flow.h"
#include "player/player_progress_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/hyper_link_text.h"
#include "ui/widgets/text/input_textfield.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

void ShowRewardLink(const ui::Dialog& dialog, const std::vector<commerce::RewardLink>& links,
                    commerce::RewardLinkType type) {
  GameObject* place = dialog.BodyObject() ? dialog.BodyObject()->Find("Link") : nullptr;
  const commerce::RewardLink* link = FindBy(links, type, &commerce::RewardLink::type);
  ui::ShowPart(place, link != nullptr);
  auto* text = ui::ComponentOf<ui::HyperLinkTextWithDesc>(place);
  // A link without a label shows its address as the text.
  if (text && link) text->SetHyperLink(link->label.empty() ? link->url : link->label, link->url, link->description);
}

bool RewardDialog::Show(const commerce::RewardDetails& reward, const commerce::RewardRestriction* restriction,
                        const commerce::RewardBuyer& buyer) {
  SetTitle(false, reward.name);
  SetMessage(false, reward.description);
  SetNumber(FindBodyPart("Cost"), reward.cost);

  // Either a fixed last day or a number of days, as the reward decides for the server's time, not
  // the device's.
  std::string terms =
      reward.ShouldUseRedemptionDeadline(services_.Get<ServerTime>().GetServerTime())
          ? Texts().GetTranslation("REWARDS/USE_UNTIL", {Texts().GetShortDate(reward.redemptionEndDate)})
          : Texts().GetTranslation("REWARDS/USE_WITHIN", {reward.durationDays});
  // Wraps what is there and the new sentence in one translation, which so decides how they are
  // joined. A, B and C become SENTENCES(SENTENCES(A, B), C). An empty sentence changes nothing.
  const auto add = [&](const std::string& sentence) {
    if (!sentence.empty()) terms = Texts().GetTranslation("REWARDS/SENTENCES", {terms, sentence});
  };
  if (reward.HasPlayerPurchaseLimitations())
    add(Texts().GetTranslation(reward.GetPlayerPurchaseLimitationsText(), {reward.playerLimit}));
  add(reward.termsAndConditionsExtended);
  ui::SetLabelText(FindBodyPart("Terms"), terms);
  ShowRewardLink(*this, reward.links, commerce::RewardLinkType::Pre);

  const std::string obstacle = GetObstacle(reward, restriction);
  // An obstacle comes first: a guest who couldn't buy the reward anyway is told why and isn't sent
  // to sign in.
  const bool needsSignIn = obstacle.empty() && !services_.Get<network::ISignInFlow>().IsLoggedIn();
  const bool canBuy = obstacle.empty() && !needsSignIn;
  GameObject* form = FindBodyPart("Form");
  ui::ShowPart(form, canBuy);
  // When the player can buy and there is a form, `obstacle` is empty and so clears the text.
  ui::SetLabelText(FindBodyPart("Reason"), needsSignIn       ? Texts().GetTranslation("REWARDS/NEEDS_SIGN_IN")
                                           : canBuy && !form ? reward.redemptionInstructionsSummary
                                                             : obstacle);
  ui::ShowPart(OkButton(), obstacle.empty());
  if (needsSignIn) ui::SetLabelKey(FindBodyPart("Ok/Text"), "META/UI_LOGIN_BUTTON");
  // A guest leaves here too, with "Ok" still usable. UpdateOkButton would disable it for empty
  // fields in a form that is hidden.
  if (!canBuy) return false;
  for (const auto& [name, text] :
       {std::pair("FirstName", &buyer.firstName), {"LastName", &buyer.lastName}, {"Email", &buyer.email}}) {
    ui::InputTextfield* field = Field(name);
    if (!field) continue;
    // Set before the listener is added, so filling in the known values doesn't trigger it. The
    // call after the loop checks them all once.
    field->SetText(*text);
    Keep(field->TextfieldTextModifiedEvent().AddListener([this] { UpdateOkButton(); }));
  }
  UpdateOkButton();
  return true;
}

// The first obstacle found is the only one told, so the order matters: missing points are
// mentioned only when nothing else stands in the way.
std::string RewardDialog::GetObstacle(const commerce::RewardDetails& reward,
                                      const commerce::RewardRestriction* restriction) const {
  const auto& player = services_.Get<player::PlayerProgressManager>();
  // A quantity that isn't set doesn't count as sold out.
  if (reward.quantityRemaining && *reward.quantityRemaining <= 0)
    return Texts().GetTranslation("META/REWARDS_BANNER_SOLD_OUT");
  // Counts what the wallet holds at this moment, so the wallet has to be requested before the
  // dialog opens. With a limit of 2, the second purchase listed there blocks a third.
  const auto owned = std::ranges::count(services_.Get<commerce::RewardsManager>().Wallet(), reward.offerId,
                                        &commerce::PurchasedReward::offerId);
  if (reward.HasPlayerPurchaseLimitations() && owned >= reward.playerLimit)
    return Texts().GetTranslation("REWARDS/OWNED");
  // An unset level counts as 0, so a player of level 0 or above gets to the dereference below only
  // when a level is set.
  if (player.CurrentLevel() < reward.unlockLevel.value_or(0))
    return Texts().GetTranslation("REWARDS/NEEDS_LEVEL", {*reward.unlockLevel});
  if (restriction && !restriction->IsRewardSlotAvaliable()) {
    return Texts().GetTranslation(restriction->GetPartnerRestrictionWarningText(),
                                  {restriction->partnerName, restriction->cooldownDurationDays});
  }
  // A balance equal to the cost is enough. With a cost of 500 and a balance of 320, the text names
  // the missing 180.
  if (player.LoyaltyBalance() < reward.cost)
    return Texts().GetTranslation("REWARDS/NEEDS_POINTS", {reward.cost - player.LoyaltyBalance()});
  return {};
}

ui::InputTextfield* RewardDialog::Field(std::string_view name) const {
  const GameObject* form = FindBodyPart("Form");
  return form ? ui::FindComponent<ui::InputTextfield>(*form, name) : nullptr;
}

commerce::RewardBuyer RewardDialog::GetBuyer() const {
  // A field that the template lacks reads as an empty string.
  const auto read = [this](std::string_view name) { return Field(name) ? Field(name)->GetText() : std::string(); };
  return {read("FirstName"), read("LastName"), read("Email")};
}

void RewardDialog::UpdateOkButton() const {
  const commerce::RewardBuyer buyer = GetBuyer();
  // Only fields that exist must be filled, so a template without a form leaves the button enabled.
  const bool isComplete = (!Field("FirstName") || !buyer.firstName.empty()) &&
                          (!Field("LastName") || !buyer.lastName.empty()) &&
                          (!Field("Email") || IsValidEmail(buyer.email));
  if (auto* button = OkButton() ? OkButton()->GetComponent<ui::BaseButton>() : nullptr)
    button->SetButtonEnabled(isComplete);
}

}  // namespace velkor::lobby
