#pragma once

#include "base/async/signal.h"
#include "ui/widgets/scrolling/drag_tracker.h"
#include "ui/widgets/scrolling/slider_parts.h"

#include <cstdint>

namespace velkor::ui {

/// A row of pages that the player drags sideways and that always comes to rest on a page. Page k is shown when the
/// content's x is -k page widths; see `SliderParts` for the children that it needs. It ignores the time scale.
class HorizontalSlider final : public Component {
 public:
  void Inject(WidgetDependencies& services) { services_ = &services; }
  /// Runs in the first frame: shows the initial page and centres the pages.
  void InitializePosition();
  GameObject* GetUITransform();

  int GetInitialPosition() const { return initialPosition_; }
  void SetInitialPosition(int position);
  void ResetToInitialPosition();

  // Both do nothing while the content is moving.
  void SlideToPreviousPageIndex() { SlideBy(-1); }
  void SlideToNextPageIndex() { SlideBy(1); }
  void SlideToPageIndex(int pageIndex);
  /// At once; it also becomes the initial page.
  void SnapToPageIndex(int pageIndex);
  /// The page nearest to where the content is.
  int NearestPage() const;
  /// The content has come to rest on that page.
  ReadOnlySignal<int>& Snapped() { return snapped_; }

  bool IsSliding() const { return state_ != State::Idle; }
  bool IsSlidable() const { return canSlide_; }
  void EnableSlide(bool enable) { canSlide_ = enable; }

  void OnCreated() override { parts_.Find(*this); }
  void OnFirstFrame() override { InitializePosition(); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, HorizontalSlider& slider);
  enum class State : uint8_t { Idle, BeginPan, Panning, Snapping };

  float X() const;
  void SetX(float x);
  float PageX(int page) const { return -static_cast<float>(page) * pageWidth_; }
  float TotalWidth() const { return pageWidth_ * static_cast<float>(lastPage_ + 1); }
  float VisibleWidth() const;
  double Now() const;
  void Pan();
  /// How many pages a release at this speed turns; positive is forwards.
  int PagesFlung(float velocity) const;
  void SlideBy(int pages);
  void SnapBy(int pages);
  void Snap();

  WidgetDependencies* services_ = nullptr;
  SliderParts parts_;
  bool canSlide_ = true, canSlideIfFullyVisible_ = true, canSnap_ = true;
  int lastPage_ = 1, initialPosition_ = 0;
  float pageWidth_ = 100;
  bool hasHighVelocityCheck_ = false;  // a fast fling turns two pages
  float highVelocity_ = 2000, lowVelocity_ = 0;
  int maxWidth_ = -1;  // any other value leaves the anchor where it is
  float panMoveThreshold_ = 5;
  double panTimeThreshold_ = 1000;  // seconds
  double snapMilliseconds_ = 150;

  State state_ = State::Idle;
  DragTracker drag_;
  double panStart_ = 0, snapStart_ = 0;
  float lastFingerX_ = 0, snapSource_ = 0;
  int snapPage_ = 0;
  Signal<int> snapped_;
};

}  // namespace velkor::ui
