#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "games/forward.h"

namespace velkor::slots {

class BetButtons;
class ModeAndHelpButtons;

/// The bet bar at the bottom of a slot: the bet buttons, the spin-mode and help buttons, the last win and the message
/// line. Its template is "Popsicle"."Prefab" of the slot's document.
class NewPopsicle {
 public:
  using Dependencies =
      Uses<BasicSlotsModel, BasicSlotsSignals, EventManager, config::IAssetBundleLoader, ISource<BasicSlotsConfig>,
           ui::ISubViewController, config::Localizer, NewPopsicleMessage, player::PlayerProgressManager,
           commerce::PurchaseFlowController, SharedSlotSignals, player::UnlockablesManager, ui::ViewContainer>;

  INJECT(NewPopsicle(Dependencies services, BetButtons& betButtons, ModeAndHelpButtons& modeAndHelpButtons))
      : services_(services), betButtons_(betButtons), modeAndHelpButtons_(modeAndHelpButtons) {}

  /// Throws when the template or one of its buttons is missing.
  Task<> CoInit();
  void CleanUp();

  /// In the optional text "Frame/Win/Amount". After a win of nothing the earlier one stays.
  void ShowLastWin(const Decimal& amount) const;

  // For tutorials.
  /// The max-bet button when this level unlocks a bet; otherwise null.
  GameObject* GetTutorialUnlockedItem(int level) const;
  GameObject* GetBetPlusButton() const;

 private:
  void Place(const GameObject& prefab);
  void InitBetButtons();

  Dependencies services_;
  BetButtons& betButtons_;
  ModeAndHelpButtons& modeAndHelpButtons_;
  Ref<GameObject> bar_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
