/*
 * Keeps one listener on the button and picks the reaction by the state at the time of the press.
 * The listener captures this object, so a copy or a move would leave it pointing at the wrong one.
 */
#include "games/slots/machine/bet_bar/button_locker.h"

#include "engine/scene/game_object.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::slots {

ButtonLocker::ButtonLocker(ui::BaseButton& button, Views views, Clicks clicks)
    : button_(button),
      views_(views),
      clicks_(std::move(clicks)),
      pressed_(button.ButtonPressedEvent().AddListener([this] {
        if (const auto& click = Click()) click();
      })) {}

void ButtonLocker::SetState(State state) {
  state_ = state;
  if (views_.enabled) views_.enabled->SetActive(state == State::Enabled);
  if (views_.disabled) views_.disabled->SetActive(state != State::Enabled);
  if (views_.lock) views_.lock->SetActive(state == State::Locked);
  // A state without a click makes the button refuse input altogether.
  if (button_) button_->SetAcceptingInput(bool(Click()));
}

const std::function<void()>& ButtonLocker::Click() const {
  return state_ == State::Enabled ? clicks_.enabled : state_ == State::Locked ? clicks_.locked : clicks_.disabled;
}

}  // namespace velkor::slots
