#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/slots/machine/bet_bar/multi_toggle.h"

#include <string_view>

namespace velkor {
template <class... Values>
class Signal;
}

namespace velkor {
class EventManager;
}
namespace velkor::analytics {
class IEventTracker;
}
namespace velkor::commerce {
class PurchaseFlowController;
}
namespace velkor::config {
class IAssetBundleLoader;
class Localizer;
}  // namespace velkor::config
namespace velkor::player {
class PlayerProgressManager;
class UnlockablesManager;
}  // namespace velkor::player
namespace velkor::sequencer {
class ViewLookup;
}
namespace velkor::ui {
class ISubViewController;
class ViewContainer;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::slots {

class AutomaticPlaysModel;
class BasicSlotsModel;
class BetButtons;
class NewPopsicleMessage;
struct BasicSlotsConfig;
struct BasicSlotsSignals;
struct SharedSlotSignals;

/// The bet bar at the bottom of a slot: the bet buttons, the spin-mode and help buttons, the last win and the message
/// line. Its template is "Popsicle"."Prefab" of the slot's document.
class NewPopsicle {
 public:
  using Dependencies =
      Uses<AutomaticPlaysModel, BasicSlotsModel, BasicSlotsSignals, EventManager, config::IAssetBundleLoader,
           analytics::IEventTracker, ISource<BasicSlotsConfig>, ui::ISubViewController, config::Localizer,
           NewPopsicleMessage, player::PlayerProgressManager, commerce::PurchaseFlowController, SharedSlotSignals,
           player::UnlockablesManager, ui::ViewContainer, ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(NewPopsicle(Dependencies services, BetButtons& betButtons)) : services_(services), betButtons_(betButtons) {}

  /// Throws when the template or one of its buttons is missing.
  Task<> CoInit();
  void CleanUp() { subscriptions_.Clear(); }

  /// In the optional text "Frame/Win/Amount". After a win of nothing the earlier one stays.
  void ShowLastWin(const Decimal& amount) const;

  // For tutorials.
  /// The max-bet button when this level unlocks a bet; otherwise null.
  GameObject* GetTutorialUnlockedItem(int level) const;
  GameObject* GetBetPlusButton() const;

 private:
  void Place(const GameObject& prefab);
  void InitBetButtons();
  void InitModeAndHelpButtons();
  void OnInputButton(Signal<>& input, std::string_view buttonName) const;

  Dependencies services_;
  BetButtons& betButtons_;
  Ref<GameObject> bar_;
  MultiToggle spinModes_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
