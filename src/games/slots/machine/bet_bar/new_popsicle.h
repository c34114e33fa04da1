#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/slots/machine/bet_bar/multi_toggle.h"

#include <string_view>

namespace velkor {
template <class... Values>
class Signal;
}

namespace velkor::slots {

class BetButtons;

/// The bet bar at the bottom of a slot: the bet buttons, the spin-mode and help buttons, the last win and the message
/// line. Its template is "Popsicle"."Prefab" of the slot's document.
class NewPopsicle {
 public:
  INJECT(NewPopsicle(Services& services, BetButtons& betButtons)) : services_(services), betButtons_(betButtons) {}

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

  Services& services_;
  BetButtons& betButtons_;
  Ref<GameObject> bar_;
  MultiToggle spinModes_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
