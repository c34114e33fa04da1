#pragma once

#include "base/async/signal.h"
#include "engine/gui/scroll_rectangle.h"

#include <optional>
#include <utility>
#include <vector>

namespace velkor::ui {

/// Turns a horizontal `ScrollRectangle` into a pager: a swipe turns one page, and the content glides to the nearest.
class ScrollViewSnap final : public Component {
 public:
  /// Pages snap to where the first one is now.
  void SetItems(std::vector<Ref<GameObject>> pages);
  /// The page nearest to the snap point, as of the last glide that wasn't forced.
  int CurrentIndex() const { return currentIndex_; }
  bool IsMoving() const { return isMoving_; }
  /// An index outside the pages goes to the first or last one, and isn't reported.
  void ChangePage(int newPageIndex);
  /// Counts from the page to which it glides.
  void ApplyPageDelta(int delta) { ChangePage(forcedIndex_.value_or(currentIndex_) + delta); }
  ReadOnlySignal<int>& PageChangedAction() { return pageChanged_; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, ScrollViewSnap& snap);
  void StartDrag();
  void EndDrag(bool isCanceled);
  int FindNearestPage() const;
  int Count() const { return static_cast<int>(items_.size()); }

  Ref<ScrollRectangle> scrollRect_;  // by default on the same object
  bool autoHidesUnseenPages_ = false;
  std::vector<Ref<GameObject>> items_;

  float snappingX_ = 0, restX_ = 0;
  int currentIndex_ = 0, restIndex_ = 0;
  std::optional<int> forcedIndex_;
  bool isDragging_ = false, isMoving_ = false;
  Signal<int> pageChanged_;
};

/// Pages a horizontal `ScrollRectangle` one fixed page width at a time, by how far the finger has travelled.
class GachaScrollViewSnap final : public Component {
 public:
  void SetItems(std::vector<Ref<GameObject>> pages) { items_ = std::move(pages); }
  /// In pixels of the screen.
  int DragThreshold() const { return dragThreshold_; }
  void SetDragThreshold(int pixels) { dragThreshold_ = pixels; }
  /// The page on which it last came to rest.
  int CurrentIndex() const { return currentIndex_; }
  bool IsMoving() const { return isMoving_; }
  void SetScrollViewEnabled(bool isEnabled);
  /// An index outside the pages goes to the first or last one, and isn't reported.
  void ChangePage(int newPageIndex);
  /// Counts from the page that was asked for last.
  void ApplyPageDelta(int delta) { ChangePage(targetIndex_ + delta); }
  ReadOnlySignal<int>& PageChangedAction() { return pageChanged_; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, GachaScrollViewSnap& snap);
  void EndDrag(const Pointer& pointer);

  Ref<ScrollRectangle> scrollRect_;  // by default on the same object
  float pageWidth_ = 2428;
  int dragThreshold_ = 0;
  std::vector<Ref<GameObject>> items_;

  int currentIndex_ = 0, targetIndex_ = 0;
  bool isMoving_ = false, isAtRest_ = false;
  std::optional<float> dragStartX_;  // during a drag that was accepted
  Signal<int> pageChanged_;
};

}  // namespace velkor::ui
