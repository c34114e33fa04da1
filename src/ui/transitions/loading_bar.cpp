/*
 * Fills a bar at a steady pace towards the highest progress reported since it was enabled, and
 * draws each step as fill width, text and thumb position.
 */
#include "ui/transitions/loading_bar.h"

#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::ui {

void LoadingBar::RollUpProgress(float percentage) {
  target_ = std::max(target_, std::min(percentage, 100.0f));
  if (target_ >= 100) Show(target_);
}

void LoadingBar::OnUpdate() {
  constexpr float kPercentPerSecond = 120;
  if (shown_ < target_) Show(std::min(target_, shown_ + kPercentPerSecond * GetScene().Clock().UnscaledDeltaTime()));
}

/// The fill keeps its round ends, so it is as long as it is high at least.
void LoadingBar::Show(float percentage) {
  shown_ = percentage;
  if (percentage_) percentage_->SetText(fmt::format("{}%", static_cast<int>(percentage)));
  if (!fill_) return;
  const float height = fill_->Size().y;
  // With a width_ of 200 and a height of 20, 0 percent gives 20, 50 gives 110 and 100 gives 200.
  const float width = height + (width_ - height) * percentage / 100;
  fill_->SetSize(Vector2(width, height));
  // Keeps the left end in place: a width of 110 is centred at -45, so it still starts at -100.
  fill_->Object().SetLocalPosition({(width - width_) / 2, 0, -1});
  if (!thumb_) return;
  const Vector3 thumb = thumb_->LocalPosition();
  thumb_->SetLocalPosition({width - width_ / 2 - height / 2, thumb.y, thumb.z});
}

void Describe(Fields& f, LoadingBar& bar) {
  f("Fill", bar.fill_)("Width", bar.width_)("Percentage", bar.percentage_)("Thumb", bar.thumb_);
}

}  // namespace velkor::ui
