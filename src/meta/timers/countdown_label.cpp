/*
 * Writes the time that is left into an object's label, and touches the text only when the shown
 * second changes.
 */
#include "meta/timers/countdown_label.h"

#include "ui/widgets/widget_parts.h"

namespace velkor::meta {

void CountdownLabel::Attach(GameObject& label, std::function<TimeSpan()> getTimeLeft) {
  auto& countdown = label.GetOrAddComponent<CountdownLabel>();
  countdown.getTimeLeft_ = std::move(getTimeLeft);
  countdown.SetEnabled(true);
  countdown.OnUpdate();
}

void CountdownLabel::OnUpdate() {
  if (!getTimeLeft_) return;
  // Rounding up keeps 1 on the label for the last 0.2 seconds, so zero means over.
  const auto left = std::chrono::ceil<std::chrono::seconds>(std::max(getTimeLeft_(), TimeSpan::zero()));
  if (std::exchange(shown_, left) != left) ui::SetLabelText(&Object(), ToCountdownText(left));
}

}  // namespace velkor::meta
