/*
 * Shows a reward on a card, either as an offer with its price or as a purchase with its state.
 * Both Show methods go through ShowPicture and ShowBanner and set the visibility of cost and
 * banner each time, so a card can be given another reward later.
 */
#include "lobby/rewards/reward_menu_card.h"

#include "config/localizer.h"
#include "engine/draw/sprite_renderer.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

void RewardMenuCard::Show(const commerce::Reward& reward) {
  ShowPicture(reward.nameShort, reward.imageThumbUrl);
  ui::ShowPart(Part("Bottom/Cost"), true);
  ui::SetLabelKey(Part("Bottom/Cost"), "REWARDS/COST", {reward.cost});
  // No banner is asked for with an empty key. A quantity that isn't set is passed as 0.
  ShowBanner(reward.IsShowingBanner() ? reward.GetBannerTextKey() : "", reward.quantityRemaining.value_or(0),
             reward.GetBannerColor());
}

void RewardMenuCard::Show(const commerce::PurchasedReward& reward) {
  constexpr Color kUsable{0, 0.6f, 0.89f, 1}, kPast{0.35f, 0.35f, 0.4f, 1};
  ShowPicture(reward.nameShort, reward.imageThumbUrl);
  ui::ShowPart(Part("Bottom/Cost"), false);
  // The first state that applies wins, and whatever is neither pending, redeemed nor expired
  // counts as cancelled.
  const std::string_view key = reward.IsRedemptionPending() ? "REWARDS/BANNER_UNTIL"
                               : reward.IsRedeemed()        ? "REWARDS/BANNER_REDEEMED"
                               : reward.IsExpired()         ? "REWARDS/BANNER_EXPIRED"
                                                            : "REWARDS/BANNER_CANCELLED";
  ShowBanner(key, services_.Get<config::Localizer>().GetShortDate(reward.expires),
             reward.IsRedemptionPending() ? kUsable : kPast);
}

void RewardMenuCard::ShowPicture(const std::string& name, const std::string& url) {
  LobbyCard card;
  // The image's address travels as the card's path.
  card.path = url;
  Init(card);
  ui::SetLabelText(Part("Bottom/Title"), name);
}

void RewardMenuCard::ShowBanner(std::string_view key, FormatArgument argument, Color color) {
  ui::ShowPart(Part("Banner"), !key.empty());
  if (key.empty()) return;
  if (auto* ribbon = ui::FindComponent<SpriteRenderer>(Object(), "Banner")) ribbon->SetColor(color);
  ui::SetLabelKey(Part("Banner/Text"), key, {std::move(argument)});
}

}  // namespace velkor::lobby
