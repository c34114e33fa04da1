#include "games/slots/machine/bet_bar/button_locker.h"

#include "engine/scene/game_object.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::slots {

ButtonLocker::ButtonLocker(ui::BaseButton& button, Views views, Clicks clicks)
    : views_(views),
      clicks_(std::move(clicks)),
      pressed_(button.ButtonPressedEvent().AddListener([this] { OnPressed(); })) {}

void ButtonLocker::SetState(State state) {
  state_ = state;
  if (views_.enabled) views_.enabled->SetActive(state == State::Enabled);
  if (views_.disabled) views_.disabled->SetActive(state != State::Enabled);
  if (views_.lock) views_.lock->SetActive(state == State::Locked);
}

void ButtonLocker::OnPressed() const {
  const auto& click = state_ == State::Enabled  ? clicks_.enabled
                      : state_ == State::Locked ? clicks_.locked
                                                : clicks_.disabled;
  if (click) click();
}

}  // namespace velkor::slots
