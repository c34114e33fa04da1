/*
 * Forwards presses on the help and spin-mode buttons as input signals, and keeps the shown spin
 * mode in step with the autoplay model. Lock, unlock and spin-state signals decide when the two
 * buttons are enabled. The listeners live until CleanUp.
 */
#include "games/slots/machine/bet_bar/mode_and_help_buttons.h"

#include "base/containers/collections.h"
#include "framework/event_manager.h"
#include "games/core/require_view.h"
#include "games/slots/machine/bet_bar/bet_buttons.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

#include <array>

namespace velkor::slots {

void ModeAndHelpButtons::Init() {
  auto& help = games::RequireComponent<ui::BaseButton>(views_, "Popsicle/Frame/Betting/HelpButton");
  subscriptions_ +=
      help.ButtonPressedEvent().AddListener([this] { OnPressed(signals_.inputShowPayTableSignal, "Help"); });
  // Holds a Ref because the button may be gone by the time of a transition.
  subscriptions_ += events_.transitionSignal.AddListener([help = Ref(help)](auto&, auto&) {
    if (help) help->SetButtonEnabled(false);
  });

  GameObject& mode = games::RequireView(views_, "Popsicle/Frame/Betting/TurboButton");
  auto& modeButton = mode.GetOrAddComponent<ui::BaseButton>();
  subscriptions_ +=
      modeButton.ButtonPressedEvent().AddListener([this] { OnPressed(signals_.inputAutoSpinsSignal, "AutoSpin"); });

  const auto enable = [buttons = std::array{Ref(help), Ref(modeButton)}](bool isEnabled) {
    for (const Ref<ui::BaseButton>& button : buttons) {
      if (button) button->SetButtonEnabled(isEnabled);
    }
  };
  // Only a lock held by the slot tutorial disables the buttons; with other holders they stay as
  // they are.
  subscriptions_ += locker_.LockViewSignal().AddListener([this, enable] {
    if (IsGuided()) enable(false);
  });
  subscriptions_ += locker_.UnlockViewSignal().AddListener([enable] { enable(true); });
  // A running spin leaves them enabled; the Exit state or a tutorial's lock turns them off.
  subscriptions_ += signals_.spinStateChangedSignal.AddListener(
      [this, enable](SpinState, SpinState state) { enable(state != SpinState::Exit && !IsGuided()); });

  OrderedMap<std::string, Ref<GameObject>> looks{{"Manual", mode.Find("Manual")}, {"Auto", mode.Find("Auto")}};
  // Added only if the bar has it, because MultiToggle stops with a warning at a missing view.
  if (GameObject* turbo = mode.Find("Turbo")) looks["Turbo"] = turbo;
  spinModes_ = MultiToggle(std::move(looks));

  // The mode's enum name serves as the view's id, so renaming an enum value breaks the match.
  const auto showMode = [this] { spinModes_.Toggle(EnumName(autoPlay_.GetSpinMode())); };
  subscriptions_ += autoPlay_.AutoPlayModeChanged().AddListener(showMode);
  // The signal reports changes only, so the mode at the start is shown by hand.
  showMode();
}

bool ModeAndHelpButtons::IsGuided() const { return Contains(locker_.Holders(), ui::LockerResponsible::SlotTutorial); }

void ModeAndHelpButtons::OnPressed(Signal<>& input, std::string_view buttonName) const {
  input.Dispatch();
  LogBetBarButton(tracker_, buttonName);
}

}  // namespace velkor::slots
