#pragma once

#include "commerce/rewards/rewards_manager.h"
#include "lobby/forward.h"
#include "ui/dialogs/dialog.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

/// Fills the dialog's "Link", a `HyperLinkTextWithDesc`, with the first link of that type, or hides it.
void ShowRewardLink(const ui::Dialog& dialog, const std::vector<commerce::RewardLink>& links,
                    commerce::RewardLinkType type);

/// Tells all about a reward. Below the body are the texts "Cost", "Terms" and "Reason": why it can't be bought, or else
/// where to find it; and its link. If rewards are sent to somebody, the template has a "Form" in the place of "Reason",
/// with the fields "FirstName", "LastName" and "Email", or some of them. For a guest, "Ok" offers to sign in.
class RewardDialog final : public With<ui::Dialog, commerce::RewardsManager, network::ISignInFlow,
                                       player::PlayerProgressManager, ServerTime> {
 public:
  /// `restriction` may be null. Returns whether the player can buy it, and so sees the form.
  bool Show(const commerce::RewardDetails& reward, const commerce::RewardRestriction* restriction,
            const commerce::RewardBuyer& buyer);
  commerce::RewardBuyer GetBuyer() const;

 private:
  /// Empty when the player can buy it.
  std::string GetObstacle(const commerce::RewardDetails& reward, const commerce::RewardRestriction* restriction) const;
  ui::InputTextfield* Field(std::string_view name) const;
  void UpdateOkButton() const;
};

}  // namespace velkor::lobby
