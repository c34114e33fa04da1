#pragma once

#include "base/async/signal.h"
#include "engine/gui/scroll_rectangle.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace velkor::ui {

/// Turns a vertical `ScrollRectangle` into a picker: once it has slowed down, the nearest item glides onto a marker.
class ScrollViewSnapVertical final : public Component {
 public:
  const std::vector<Ref<GameObject>>& Items() const { return items_; }
  void SetItems(std::vector<Ref<GameObject>> items) { items_ = std::move(items); }
  ScrollRectangle* ScrollRect() const { return scrollRect_.Get(); }

  int SelectedIndex() const { return selectedIndex_; }
  // Both clamp the index, and report it before they return.
  void LerpToItem(int index) { Select(index, false); }
  void SnapToItem(int index) { Select(index, true); }
  // For arrow buttons.
  void SelectNext() { LerpToItem(selectedIndex_ + 1); }
  void SelectPrevious() { LerpToItem(selectedIndex_ - 1); }
  void SelectNextPage() { LerpToItem(selectedIndex_ + pageSize_); }
  void SelectPreviousPage() { LerpToItem(selectedIndex_ - pageSize_); }

  ReadOnlySignal<int>& OnSelectedIndexChanged() { return selectedIndexChanged_; }
  /// A glide has ended on that item.
  ReadOnlySignal<int>& OnLerpEnd() { return lerpEnd_; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, ScrollViewSnapVertical& snap);
  enum class State : uint8_t { Idle, Coasting, Gliding };

  /// Also forgets items that were destroyed.
  bool IsUsable();
  /// From the item to the marker, in the content's units.
  float DistanceOf(const GameObject& item) const;
  void Select(int index, bool isInstant);
  void Coast();
  void StartGlide();
  void SetContentY(float y);

  Ref<ScrollRectangle> scrollRect_;  // by default on the same object
  Ref<GameObject> snapObject_;
  std::vector<Ref<GameObject>> items_;
  int selectedIndex_ = 0;
  int pageSize_ = 10;  // in items
  float lerpSpeed_ = 20;

  State state_ = State::Idle;
  float targetY_ = 0;
  Signal<int> selectedIndexChanged_, lerpEnd_;
};

}  // namespace velkor::ui
