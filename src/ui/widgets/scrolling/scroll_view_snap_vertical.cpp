/*
 * Picks the item nearest to a marker while the content coasts, then glides that item onto the
 * marker. The end of a drag starts `Coasting`, low speed leads to `Gliding`, and arrival returns
 * to `Idle` and dispatches `lerpEnd_`. `Select` enters the glide directly, without coasting.
 * `OnUpdate` and `Select` both call `IsUsable` first, since the code after it dereferences the
 * items, the marker and the content.
 */
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

#include "engine/scene/scene.h"
#include "ui/widgets/scrolling/drag_tracker.h"

namespace velkor::ui {

namespace {

constexpr float kSnapSpeed = 300;  // units a second, below which the glide begins

}  // namespace

void ScrollViewSnapVertical::OnCreated() {
  if (!scrollRect_) scrollRect_ = GetComponent<ScrollRectangle>();
  if (!scrollRect_) return;
  // This also breaks off a running glide, which would otherwise pull against the finger.
  Keep(scrollRect_->DragBegan().AddListener([this](const Pointer&) { state_ = State::Idle; }));
  Keep(scrollRect_->DragEnded().AddListener([this](const Pointer&) { state_ = State::Coasting; }));
}

bool ScrollViewSnapVertical::IsUsable() {
  std::erase_if(items_, [](const Ref<GameObject>& item) { return !item; });
  return !items_.empty() && snapObject_ && scrollRect_ && scrollRect_->Content();
}

float ScrollViewSnapVertical::DistanceOf(const GameObject& item) const {
  const float scale = scrollRect_->Object().WorldScale().y;
  // World distance divided by world scale: a marker at 300 and an item at 100 under a scale of 2
  // are 100 units apart. A scale of 0 gives 0 instead of a division by zero.
  return scale == 0 ? 0 : (snapObject_->Position().y - item.Position().y) / scale;
}

void ScrollViewSnapVertical::OnUpdate() {
  if (state_ == State::Idle || !IsUsable()) return;
  if (state_ == State::Coasting) return Coast();
  const float share = ApproachShare(lerpSpeed_, GetScene().Clock().DeltaTime());
  const float y = Lerp(scrollRect_->Content()->AnchoredPosition().y, targetY_, share);
  if (std::abs(y - targetY_) >= 1) return SetContentY(y);
  SetContentY(targetY_);
  // Set before the signal, so that a listener can start another glide without having it cancelled
  // here.
  state_ = State::Idle;
  lerpEnd_.Dispatch(selectedIndex_);
}

void ScrollViewSnapVertical::Coast() {
  const auto distance = [this](const Ref<GameObject>& item) { return std::abs(DistanceOf(*item)); };
  const auto nearest = static_cast<int>(std::ranges::min_element(items_, {}, distance) - items_.begin());
  // `exchange` stores the new index and yields the old one for the comparison.
  const bool hasChanged = std::exchange(selectedIndex_, nearest) != nearest;
  if (std::abs(scrollRect_->Velocity().y) < kSnapSpeed) StartGlide();
  // Reported last, so that a listener that selects another item replaces the glide that may have
  // begun above.
  if (hasChanged) selectedIndexChanged_.Dispatch(nearest);
}

void ScrollViewSnapVertical::StartGlide() {
  scrollRect_->SetVelocity({});
  // Fixed once at the start, from an index that both callers have just set. With the content at 50
  // and the item 120 below the marker, the target is 170.
  targetY_ = scrollRect_->Content()->AnchoredPosition().y + DistanceOf(*items_[selectedIndex_]);
  state_ = State::Gliding;
}

void ScrollViewSnapVertical::Select(int index, bool isInstant) {
  if (!IsUsable()) return;
  selectedIndex_ = std::clamp(index, 0, static_cast<int>(items_.size()) - 1);
  StartGlide();
  // An instant selection uses the same target but skips the glide, so `lerpEnd_` isn't dispatched.
  if (isInstant) {
    SetContentY(targetY_);
    state_ = State::Idle;
  }
  selectedIndexChanged_.Dispatch(selectedIndex_);
}

void ScrollViewSnapVertical::SetContentY(float y) {
  scrollRect_->Content()->SetAnchoredPosition({scrollRect_->Content()->AnchoredPosition().x, y});
}

void Describe(Fields& f, ScrollViewSnapVertical& snap) {
  f("ScrollRect", snap.scrollRect_)("SnapObject", snap.snapObject_)("Items", snap.items_);
  f("SelectedIndex", snap.selectedIndex_)("PageSize", snap.pageSize_)("LerpSpeed", snap.lerpSpeed_);
  f.Message("SnapToItem", &ScrollViewSnapVertical::SnapToItem);
  f.Message("SelectNext", &ScrollViewSnapVertical::SelectNext);
  f.Message("SelectPrevious", &ScrollViewSnapVertical::SelectPrevious);
  f.Message("SelectNextPage", &ScrollViewSnapVertical::SelectNextPage);
  f.Message("SelectPreviousPage", &ScrollViewSnapVertical::SelectPreviousPage);
}

}  // namespace velkor::ui
