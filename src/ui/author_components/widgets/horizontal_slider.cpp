/*
 * Moves a row of pages with the finger and settles it on one of them. OnUpdate drives a small
 * state machine: a touch leads to BeginPan, enough movement to Panning, and the release goes
 * through SnapBy to Snapping, which ends in Idle and dispatches the page. The content's x is the
 * only record of where the row stands, and the current page is derived from it. Inject must come
 * before the first frame, because the widths and the input are read through the services.
 */
#include "ui/author_components/widgets/horizontal_slider.h"

#include "base/log/static_logger.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/widget_dependencies.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

float HorizontalSlider::X() const { return parts_.content ? parts_.content->LocalPosition().x : 0; }
void HorizontalSlider::SetX(float x) { SetLocalX(parts_.content.Get(), x); }
float HorizontalSlider::VisibleWidth() const { return services_->cameras.MainCamera().VisibleSize().x; }
double HorizontalSlider::Now() const { return GetScene().Clock().RealTime(); }

int HorizontalSlider::NearestPage() const {
  if (pageWidth_ <= 0) return 0;
  // With a width of 100, an x of -160 rounds to page 2, and a last page of 1 limits that to 1. The
  // inner max keeps the bounds in order if lastPage_ is negative.
  return std::clamp(static_cast<int>(std::lrint(-X() / pageWidth_)), 0, std::max(lastPage_, 0));
}

GameObject* HorizontalSlider::GetUITransform() {
  if (!parts_.content) parts_.Find(*this);
  return parts_.content.Get();
}

void HorizontalSlider::InitializePosition() {
  if (!canSlideIfFullyVisible_ && VisibleWidth() >= TotalWidth()) canSlide_ = false;
  ResetToInitialPosition();
  if (maxWidth_ != -1 || !parts_.anchor) return;
  // Two pages of 100 in a view 800 wide put the anchor at (100 - 200) / 2 = -50.
  parts_.anchor->SetLocalPosition({(pageWidth_ - std::min(TotalWidth(), VisibleWidth())) / 2, 0});
}

void HorizontalSlider::SetInitialPosition(int position) {
  if (position >= 0 && position <= lastPage_) {
    initialPosition_ = position;
  } else {
    QvLog::Log("Initial Horizontal position is out of bounds. Position must be between 0 and {}", lastPage_);
  }
}

void HorizontalSlider::ResetToInitialPosition() {
  state_ = State::Idle;
  SetX(PageX(initialPosition_));
}

void HorizontalSlider::SnapToPageIndex(int pageIndex) {
  initialPosition_ = pageIndex;
  SetX(PageX(pageIndex));
}

void HorizontalSlider::SlideToPageIndex(int pageIndex) {
  snapPage_ = std::clamp(pageIndex, 0, std::max(lastPage_, 0));
  snapSource_ = X();
  snapStart_ = Now();
  state_ = State::Snapping;
}

void HorizontalSlider::SlideBy(int pages) {
  if (canSlide_ && state_ == State::Idle) SnapBy(pages);
}

void HorizontalSlider::OnUpdate() {
  // Disabling the slider freezes a running pan or snap where it is, as the state is kept.
  if (!canSlide_ || !parts_.IsComplete()) return;
  if (state_ == State::BeginPan || state_ == State::Panning) {
    // A new touch is also accepted during a snap, so the finger can catch moving content.
    Pan();
  } else if (drag_.Begin(*services_, *parts_.collider)) {
    state_ = State::BeginPan;
    lastFingerX_ = drag_.Position().x;
    panStart_ = Now();
  } else if (state_ == State::Idle && X() != PageX(NearestPage())) {
    SnapBy(0);
  }
  // Not part of the chain above, so a snap that has just begun takes its first step in the same
  // frame.
  if (state_ == State::Snapping) Snap();
}

void HorizontalSlider::Pan() {
  const DragTracker::Phase phase = drag_.Update();
  if (phase == DragTracker::Phase::Lost) return SnapBy(0);
  const bool isOver = services_->raycasts.Raycast(*parts_.collider, drag_.ScreenPosition()).has_value();
  const float moved = drag_.Position().x - lastFingerX_;
  // Below the threshold lastFingerX_ stays put, so slow movement adds up until it counts. Movement
  // made outside the collider is likewise applied when the finger returns.
  if (isOver && (state_ == State::Panning || std::abs(moved) > panMoveThreshold_)) {
    state_ = State::Panning;
    lastFingerX_ = drag_.Position().x;
    // The content may be pulled a quarter of a page past either end: with two pages of 100, x
    // stays between -125 and 25.
    SetX(std::min(std::max(X() + moved, PageX(lastPage_) - pageWidth_ / 4), pageWidth_ / 4));
  }
  if (phase == DragTracker::Phase::Held) return;
  const bool isFling = state_ == State::Panning && isOver && Now() - panStart_ < panTimeThreshold_;
  SnapBy(isFling ? PagesFlung(drag_.Velocity().x) : 0);
}

int HorizontalSlider::PagesFlung(float velocity) const {
  const float speed = std::abs(velocity);
  const int pages = hasHighVelocityCheck_ && speed > highVelocity_ ? 2 : speed > lowVelocity_ ? 1 : 0;
  // Moving left brings up later pages, so a negative velocity counts forwards.
  return velocity < 0 ? pages : -pages;
}

void HorizontalSlider::SnapBy(int pages) {
  // Set first, so that without snapping the content simply rests where it was let go.
  state_ = State::Idle;
  if (!canSnap_) return;
  const int nearest = NearestPage();
  // With a width of 100 and x at -70, the nearest page is 1 and this is -30. A fling of +1 then
  // has the opposite sign and is dropped, so the row stops at page 1 and not 2.
  const float pastNearest = PageX(nearest) - X();
  // A drag that is more than half way to the next page has turned that page already.
  if (!hasHighVelocityCheck_ && pastNearest * static_cast<float>(pages) < 0) pages = 0;
  SlideToPageIndex(nearest + pages);
  if (snapPage_ == nearest) return;
  // The part of the way that the finger has covered shortens the snap.
  const float covered = std::abs(pastNearest), remaining = std::abs(PageX(snapPage_) - X());
  // From x = -130 to page 2 at a width of 100, 30 is covered and 70 remains, so the start moves
  // back by 45 of the 150 ms. The clock runs in seconds, hence the division.
  snapStart_ -= covered / (covered + remaining) * snapMilliseconds_ / 1000;
}

void HorizontalSlider::Snap() {
  const double elapsed = (Now() - snapStart_) * 1000;
  const float target = PageX(snapPage_);
  if (elapsed < snapMilliseconds_ && snapSource_ != target) {
    return SetX(Lerp(snapSource_, target, static_cast<float>(elapsed / snapMilliseconds_)));
  }
  SetX(target);
  // Idle comes before the dispatch, so that a listener can start the next slide, which SlideBy
  // refuses in other states.
  state_ = State::Idle;
  snapped_.Dispatch(snapPage_);
}

void Describe(Fields& f, HorizontalSlider& s) {
  Describe(f, s.parts_);
  f("CanSlide", s.canSlide_)("CanSlideIfFullyVisible", s.canSlideIfFullyVisible_)("CanSnap", s.canSnap_);
  // SnapIntervalCount is the index of the last page, so a value of 3 makes four pages.
  f("SnapIntervalCount", s.lastPage_)("SnapInterval", s.pageWidth_)("InitialPosition", s.initialPosition_);
  f("HighVelocityCheck", s.hasHighVelocityCheck_)("MinVelocityThresholdHigh", s.highVelocity_);
  f("MinVelocityThresholdLow", s.lowVelocity_)("MaxWidth", s.maxWidth_)("PanMoveThreshold", s.panMoveThreshold_);
  // The units differ: the pan threshold is in seconds, the snap time in milliseconds.
  f("PanTimeThreshold", s.panTimeThreshold_)("SnapTimeThreshold", s.snapMilliseconds_);
  f.Message("SlideToPreviousPageIndex", &HorizontalSlider::SlideToPreviousPageIndex);
  f.Message("SlideToNextPageIndex", &HorizontalSlider::SlideToNextPageIndex);
  f.Message("SlideToPageIndex", &HorizontalSlider::SlideToPageIndex);
  f.Message("SnapToPageIndex", &HorizontalSlider::SnapToPageIndex);
  f.Message("InitializePosition", &HorizontalSlider::InitializePosition);
  f.Message("SetInitialPosition", &HorizontalSlider::SetInitialPosition);
  f.Message("ResetToInitialPosition", &HorizontalSlider::ResetToInitialPosition);
  f.Message("EnableSlide", &HorizontalSlider::EnableSlide);
}

}  // namespace velkor::ui
