#pragma once

#include "base/text/format.h"
#include "commerce/rewards/rewards_manager.h"
#include "lobby/menu_cards/menu_card_dynamic.h"

#include <string>
#include <string_view>

namespace velkor::lobby {

/// A reward's image and name. "Bottom/Cost" is its price, and "Banner" with "Text" says what is special about it.
class RewardMenuCard final : public With<MenuCardDynamic, config::Localizer> {
 public:
  void Show(const commerce::Reward& reward);
  void Show(const commerce::PurchasedReward& reward);

 private:
  void ShowPicture(const std::string& name, const std::string& url);
  void ShowBanner(std::string_view key, FormatArgument argument, Color color);
};

}  // namespace velkor::lobby
