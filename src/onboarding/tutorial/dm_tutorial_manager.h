#pragma once

#include "onboarding/forward.h"
#include "onboarding/tutorial/tutorial_manager.h"

#include <string_view>

namespace velkor::onboarding {

/// The tutorials of the editions with the card slider: cards, the spin button, bets and the dice.
class DMTutorialManager final : public TutorialManager {
 public:
  using Dependencies = Uses<TutorialManager::Dependencies, ConfigManager, EventManager, ui::ILegacyDialogFactory>;

  INJECT(DMTutorialManager(Dependencies services));

  void ShowSecondSpinTutorialIfNeeded() override;
  GameObject* GetTutorialGameObject(std::string_view targetId, const TutorialContext& context) override;

 private:
  void CheckTutorialStates(const sequencer::EventAction& screen) override;
  void OnLoyaltyFlyComplete();

  Dependencies services_;
  Subscription loyaltyFlyComplete_;
};

}  // namespace velkor::onboarding
