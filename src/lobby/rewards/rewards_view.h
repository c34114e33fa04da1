#pragma once

#include "commerce/rewards/rewards_manager.h"
#include "lobby/forward.h"
#include "lobby/slider/card_slider_view.h"
#include "ui/dialogs/dialog_waits.h"

#include <cstddef>
#include <functional>
#include <optional>
#include <string>

namespace velkor::lobby {

class RewardSignIn;

/// What the two screens of loyalty rewards share. The child "Empty" is shown without cards, and the button "Switch"
/// leads to the other screen. "Empty" may have a "Switch" of its own, in place of that one.
class RewardCardsView : public With<CardSliderView, ConfigManager, sequencer::IActionRouter, commerce::RewardsManager> {
 public:
  void OnViewWillAppear() override;

 protected:
  virtual sequencer::EventActionSystem OtherScreen() const = 0;
  CardConfigs MakeCardConfigs(size_t count, std::function<void(int dataIndex)> onPressed) const;
  commerce::RewardsManager& Rewards() const;

 private:
  Subscriptions switchPressed_;
};

/// The catalogue of what loyalty points buy.
class RewardsView final
    : public With<RewardCardsView, ConfigManager, ui::DialogServices, EventManager, GameManager,
                  analytics::IEventTracker, ui::ILegacyDialogFactory, network::ISignInFlow,
                  social::ISocialAuthFlowController, sequencer::ITessivarController, config::Localizer, RewardSignIn,
                  social::SocialAnalyticsTracker, ui::ViewLockerManager> {
 public:
  /// The one whose dialog is open, or null.
  const commerce::Reward* SelectedReward() const { return selected_ ? &*selected_ : nullptr; }
  std::string GetDisplayName() const override { return "META/HOME_CARD_REWARDS"; }

 private:
  sequencer::EventActionSystem OtherScreen() const override { return sequencer::EventActionSystem::Wallet; }
  Task<CardConfigs> SetupCardConfig() override;
  void DecorateCard(GameObject& card, const CardConfig& config) override;
  void OnLobbyDisplayed() override;
  Task<> CoSelect(commerce::Reward reward);
  Task<> CoBuy(commerce::RewardBuyer buyer);
  void LogSelected(const analytics::BIEvent& event, std::optional<int> errorCode = {}) const;

  std::optional<commerce::Reward> selected_;
};

/// The rewards that the player has bought.
class RewardsWalletView final : public With<RewardCardsView, ui::ILegacyDialogFactory, config::Localizer> {
 public:
  std::string GetDisplayName() const override { return "META/HOME_CARD_WALLET"; }

 private:
  sequencer::EventActionSystem OtherScreen() const override { return sequencer::EventActionSystem::Rewards; }
  Task<CardConfigs> SetupCardConfig() override;
  void DecorateCard(GameObject& card, const CardConfig& config) override;
};

}  // namespace velkor::lobby
