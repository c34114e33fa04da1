/*
 * Glides the content of a scroll rectangle sideways until a page rests in place, in two variants
 * that share `Glide`. In both, the end of an accepted drag chooses a page and turns horizontal
 * scrolling off, and `OnUpdate` moves the content each frame and turns scrolling on again on
 * arrival. `ScrollViewSnap` derives its targets from where the page objects are,
 * `GachaScrollViewSnap` from the index and a fixed page width.
 */
#include "ui/widgets/scrolling/scroll_view_snap.h"

#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "ui/widgets/scrolling/drag_tracker.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr float kGlideRate = 10;       // per second
constexpr float kSwipeDistance = 200;  // turns a page

/// Moves the content one frame towards `x`, and returns the distance that is left.
float Glide(ScrollRectangle& scroll, float x) {
  Vector2 position = scroll.Content()->AnchoredPosition();
  if (position.x == x) return 0;
  position.x = Lerp(position.x, x, ApproachShare(kGlideRate, scroll.GetScene().Clock().DeltaTime()));
  // The approach covers only a share of the rest each frame, so the last 0.1 units are skipped to
  // arrive exactly.
  if (std::abs(position.x - x) < 0.1f) position.x = x;
  scroll.Content()->SetAnchoredPosition(position);
  // Leftover sideways momentum would work against the glide; the vertical speed is kept.
  scroll.SetVelocity({0, scroll.Velocity().y});
  return std::abs(position.x - x);
}

}  // namespace

void ScrollViewSnap::OnCreated() {
  if (!scrollRect_) scrollRect_ = GetComponent<ScrollRectangle>();
  if (!scrollRect_) return;
  Keep(scrollRect_->DragBegan().AddListener([this](const Pointer&) { StartDrag(); }));
  Keep(scrollRect_->DragEnded().AddListener([this](const Pointer& pointer) { EndDrag(pointer.isCanceled); }));
}

void ScrollViewSnap::SetItems(std::vector<Ref<GameObject>> pages) {
  items_ = std::move(pages);
  if (!items_.empty() && items_.front()) snappingX_ = items_.front()->Position().x;
}

int ScrollViewSnap::FindNearestPage() const {
  const auto distance = [this](const Ref<GameObject>& page) { return std::abs(snappingX_ - page->Position().x); };
  // Every page must still exist here, which is why `OnUpdate` erases destroyed ones first. On a
  // tie the lower index wins.
  return static_cast<int>(std::ranges::min_element(items_, {}, distance) - items_.begin());
}

void ScrollViewSnap::OnUpdate() {
  std::erase_if(items_, [](const Ref<GameObject>& page) { return !page; });
  if (items_.empty() || !scrollRect_ || !scrollRect_->Content()) return;
  // During a forced glide the index stays as it was until the content arrives, even while other
  // pages pass the snap point.
  if (!forcedIndex_) currentIndex_ = FindNearestPage();
  if (isDragging_) return;
  // Pages may have been erased since the index was forced, so it is limited to the last one.
  const int target = std::min(forcedIndex_.value_or(currentIndex_), Count() - 1);
  // The content moves against the page's offset from the first one: with pages at 0, 800 and 1600,
  // page 2 needs x = -1600.
  const float x = items_.front()->LocalPosition().x - items_[target]->LocalPosition().x;
  // Less than 20 units away counts as arrived, so the next swipe needn't wait. Later frames cover
  // the rest, towards the nearest page.
  isMoving_ = Glide(*scrollRect_, x) >= 20;
  if (isMoving_) return;
  scrollRect_->SetHorizontal(true);
  currentIndex_ = restIndex_ = target;
  restX_ = x;
  forcedIndex_.reset();
}

void ScrollViewSnap::StartDrag() {
  // Horizontal scrolling is off while the glide after a drag runs. A drag that begins then leaves
  // `isDragging_` false, and `EndDrag` ignores it too.
  if (!scrollRect_->IsHorizontal() || !scrollRect_->Content() || items_.empty()) return;
  isDragging_ = true;
  if (!autoHidesUnseenPages_) return;
  // `ChangePage` may have hidden the neighbours, and the pull is about to reveal them.
  for (int page : {currentIndex_ - 1, currentIndex_ + 1}) {
    if (page >= 0 && page < Count()) ShowPart(items_[page], true);
  }
}

void ScrollViewSnap::EndDrag(bool isCanceled) {
  if (!std::exchange(isDragging_, false) || !scrollRect_->Content()) return;
  scrollRect_->SetHorizontal(false);  // until the glide has ended
  // Measured from the last resting place: from -800 to -1050 is -250, which is beyond 200 and
  // turns to the next page. After a shorter pull `OnUpdate` picks the nearest page.
  const float moved = scrollRect_->Content()->AnchoredPosition().x - restX_;
  if (isCanceled) {
    // Set directly instead of through `ChangePage`, so that going back isn't reported.
    forcedIndex_ = restIndex_;
  } else if (std::abs(moved) > kSwipeDistance) {
    ChangePage(restIndex_ + (moved > 0 ? -1 : 1));
  }
}

void ScrollViewSnap::ChangePage(int newPageIndex) {
  if (items_.empty()) return;
  forcedIndex_ = std::clamp(newPageIndex, 0, Count() - 1);
  // The glide to the end page still takes place, but which pages are shown doesn't change.
  if (forcedIndex_ != newPageIndex) return;
  pageChanged_.Dispatch(newPageIndex);
  if (!autoHidesUnseenPages_) return;
  for (int page = 0; page < Count(); ++page) ShowPart(items_[page], page == newPageIndex);
}

void Describe(Fields& f, ScrollViewSnap& snap) {
  f("ScrollRect", snap.scrollRect_)("AutoHideUnseenPages", snap.autoHidesUnseenPages_);
}

void GachaScrollViewSnap::OnCreated() {
  if (!scrollRect_) scrollRect_ = GetComponent<ScrollRectangle>();
  if (!scrollRect_) return;
  Keep(scrollRect_->DragBegan().AddListener([this](const Pointer& pointer) {
    // A value here marks the drag as accepted: it pauses `OnUpdate`, and without it `EndDrag` does
    // nothing.
    if (scrollRect_->IsHorizontal() && !items_.empty()) dragStartX_ = pointer.position.x;
  }));
  Keep(scrollRect_->DragEnded().AddListener([this](const Pointer& pointer) { EndDrag(pointer); }));
}

void GachaScrollViewSnap::OnUpdate() {
  if (items_.empty() || isAtRest_ || dragStartX_ || !scrollRect_ || !scrollRect_->Content()) return;
  // Page 2 at a width of 2428 lies at x = -4856.
  const float x = -static_cast<float>(targetIndex_) * pageWidth_;
  isMoving_ = Glide(*scrollRect_, x) >= 10;
  if (isMoving_) return;
  // `isAtRest_` stops further gliding, so the last units have to be covered now.
  scrollRect_->Content()->SetAnchoredPosition({x, scrollRect_->Content()->AnchoredPosition().y});
  scrollRect_->SetHorizontal(true);
  currentIndex_ = targetIndex_;
  isAtRest_ = true;
}

void GachaScrollViewSnap::EndDrag(const Pointer& pointer) {
  const std::optional<float> startX = std::exchange(dragStartX_, std::nullopt);
  if (!startX) return;
  scrollRect_->SetHorizontal(false);  // until the glide has ended
  const float moved = pointer.position.x - *startX, threshold = static_cast<float>(dragThreshold_);
  // Pulling right goes back a page. With a threshold of 100, a move of 100 gives -1, -100 gives 1
  // and 50 gives 0.
  const int pages = pointer.isCanceled ? 0 : moved >= threshold ? -1 : moved <= -threshold ? 1 : 0;
  // Called for 0 pages as well, because it clears `isAtRest_` and so lets the content glide back.
  ChangePage(currentIndex_ + pages);
}

void GachaScrollViewSnap::ChangePage(int newPageIndex) {
  if (items_.empty()) return;
  isAtRest_ = false;
  targetIndex_ = std::clamp(newPageIndex, 0, static_cast<int>(items_.size()) - 1);
  if (targetIndex_ == newPageIndex) pageChanged_.Dispatch(newPageIndex);
}

void GachaScrollViewSnap::SetScrollViewEnabled(bool isEnabled) {
  if (!scrollRect_) return;
  // Forgetting the start makes `EndDrag` ignore the rest of this drag, and clearing `isAtRest_`
  // sends the content back to its target page.
  if (!isEnabled && std::exchange(dragStartX_, std::nullopt)) isAtRest_ = false;
  scrollRect_->SetEnabled(isEnabled);  // drags also reach it through the buttons on its pages
  if (auto* collider = scrollRect_->GetComponent<BoxCollider>()) collider->SetEnabled(isEnabled);
}

void Describe(Fields& f, GachaScrollViewSnap& snap) { f("ScrollRect", snap.scrollRect_)("PageWidth", snap.pageWidth_); }

}  // namespace velkor::ui
