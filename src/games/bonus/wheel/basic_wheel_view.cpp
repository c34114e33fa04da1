/*
 * Connects the builder, which makes the wheel's parts, with the spinner, which turns them, and
 * forwards their signals to the controller. CoInit has to come first, as it creates the spinner
 * that the other coroutines check for. Slices are looked up by index in `slices_`, whose size
 * follows the current stage.
 */
#include "games/bonus/wheel/basic_wheel_view.h"

#include "base/random.h"
#include "games/bonus/wheel/basic_wheel_spinner.h"
#include "games/bonus/wheel/wheel_spin.h"
#include "games/core/require_view.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::bonus {

Task<> BasicWheelView::CoInit() {
  const auto& views = services_.Get<sequencer::ViewLookup>();
  const WheelStage& stage = model_.CurrentStage();
  const int count = static_cast<int>(stage.wheelSlices.size());
  // A copy, which later levels go on using for the scale and radius of their slices.
  shape_ = stage.level.wheel;
  spinner_ = builder_.CreateSpinner(shape_).AddComponent<BasicWheelSpinner>();
  // Set before the slices exist, so that they appear on a wheel already at its starting angle.
  spinner_->SetAngle(TargetAngleCalculator(stage.level, count).GetStartAngle());
  if (shape_.pegs.count > 0) spinner_->SetFlipper(games::RequireView(views, shape_.flipper.gameObjectName));
  subscriptions_ += spinner_->PegHitSignal().AddListener([this] { pegHit_.Dispatch(); });
  button_ = games::RequireComponent<ui::BaseButton>(views, model_.SpinButtonConfig().gameObjectName);
  subscriptions_ += button_->ButtonPressedEvent().AddListener([this] { pressed_.Dispatch(); });

  co_await builder_.CoCreatePegs(spinner_->Object(), shape_.pegs);
  for (int index = 0; index < count; ++index) co_await CoUpdateWheelSlice(index);
}

void BasicWheelView::CleanUp() {
  // Listeners go first, so no press or peg hit is forwarded during the clean-up.
  subscriptions_.Clear();
  KeepSlices(0);
}

Task<> BasicWheelView::CoSpin() {
  if (spinner_) co_await spinner_->CoSpin(model_.CurrentStage(), services_.Get<Random>());
}

Task<> BasicWheelView::CoUpdateWheelSlice(int index) {
  if (!spinner_) co_return;
  const std::vector<WheelStage::WheelSlice>& slices = model_.CurrentStage().wheelSlices;
  // The old slice stays on the screen until the new one has loaded.
  GameObject* slice = co_await builder_.CoCreateWheelSlice(spinner_->Object(), shape_, slices.at(index), index,
                                                           static_cast<int>(slices.size()));
  // Makes room before the index is used. Going from 12 slices to 8, the first update removes the
  // last four, and the other updates find nothing left to cut.
  KeepSlices(slices.size());
  if (const Ref<GameObject> old = std::exchange(slices_[index], slice)) old->Destroy();
}

bool BasicWheelView::IsSpinButtonShown() const { return button_ && button_->Object().IsActiveInHierarchy(); }

void BasicWheelView::KeepSlices(size_t count) {
  for (size_t index = count; index < slices_.size(); ++index) {
    // A slice may have been destroyed elsewhere, hence the test.
    if (slices_[index]) slices_[index]->Destroy();
  }
  slices_.resize(count);
}

std::string BasicWheelView::GetWheelSliceName(int index) const {
  // An index outside the slices throws, while a slice that is gone gives an empty name.
  const Ref<GameObject>& slice = slices_.at(index);
  return slice ? services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*slice) : "";
}

}  // namespace velkor::bonus
