#include "games/slots/machine/bet_bar/mode_and_help_buttons.h"

#include "base/containers/collections.h"
#include "framework/event_manager.h"
#include "games/core/require_view.h"
#include "games/slots/machine/bet_bar/bet_buttons.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::slots {

void ModeAndHelpButtons::Init() {
  auto& help = games::RequireComponent<ui::BaseButton>(views_, "Popsicle/Frame/Betting/HelpButton");
  subscriptions_ +=
      help.ButtonPressedEvent().AddListener([this] { OnPressed(signals_.inputShowPayTableSignal, "Help"); });
  subscriptions_ += events_.transitionSignal.AddListener([help = Ref(help)](auto&, auto&) {
    if (help) help->SetButtonEnabled(false);
  });
  subscriptions_ += signals_.spinStateChangedSignal.AddListener([help = Ref(help)](SpinState, SpinState state) {
    if (help) help->SetButtonEnabled(state != SpinState::Exit);
  });

  GameObject& mode = games::RequireView(views_, "Popsicle/Frame/Betting/TurboButton");
  subscriptions_ += mode.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(
      [this] { OnPressed(signals_.inputAutoSpinsSignal, "AutoSpin"); });
  OrderedMap<std::string, Ref<GameObject>> looks{{"Manual", mode.Find("Manual")}, {"Auto", mode.Find("Auto")}};
  if (GameObject* turbo = mode.Find("Turbo")) looks["Turbo"] = turbo;
  spinModes_ = MultiToggle(std::move(looks));

  const auto showMode = [this] { spinModes_.Toggle(EnumName(autoPlay_.GetSpinMode())); };
  subscriptions_ += autoPlay_.AutoPlayModeChanged().AddListener(showMode);
  showMode();
}

void ModeAndHelpButtons::OnPressed(Signal<>& input, std::string_view buttonName) const {
  if (Contains(locker_.Holders(), ui::LockerResponsible::SlotTutorial)) return;
  input.Dispatch();
  LogBetBarButton(tracker_, buttonName);
}

}  // namespace velkor::slots
