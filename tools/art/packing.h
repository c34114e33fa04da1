/*
 * Packs by a skyline: steps from left to right that hold the upper edge of what is placed and
 * together span the whole side. Add tries the left end of each step and takes the lowest position,
 * then Cover raises the skyline there. Gaps that end up below it are not used again.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <optional>
#include <vector>

/// Places rectangles on a square page, each as low as it fits. Best given the highest ones first.
class Page {
 public:
  explicit Page(int side) : side_(side), skyline_{{0, 0, side}} {}

  struct Place {
    int x, y;
  };
  std::optional<Place> Add(int width, int height) {
    std::optional<Place> best;
    size_t bestStep = 0;
    for (size_t i = 0; i < skyline_.size(); ++i) {
      std::optional<int> y = LowestAt(i, width);
      // On equal heights the first, leftmost step stays.
      if (y && *y + height <= side_ && (!best || *y < best->y)) {
        best = {skyline_[i].x, *y};
        bestStep = i;
      }
    }
    if (best) Cover(bestStep, *best, width, height);
    return best;
  }
  int UsedWidth() const { return usedWidth_; }
  int UsedHeight() const { return usedHeight_; }

 private:
  /// The upper edge of what is placed already, from left to right.
  struct Step {
    int x, y, width;
  };

  std::optional<int> LowestAt(size_t step, int width) const {
    if (skyline_[step].x + width > side_) return {};
    int y = 0;
    // The rectangle rests on the highest step beneath it.
    for (int end = skyline_[step].x + width; step < skyline_.size() && skyline_[step].x < end; ++step) {
      y = std::max(y, skyline_[step].y);
    }
    return y;
  }

  void Cover(size_t step, Place place, int width, int height) {
    int end = place.x + width;
    // Steps wholly beneath the new rectangle go, and one that sticks out keeps its right part. On
    // an empty page of 2048, a rectangle of 100 × 50 leaves a step of 100 at height 50 and one of
    // 1948 at 0.
    auto after = skyline_.begin() + static_cast<ptrdiff_t>(step);
    while (after != skyline_.end() && after->x + after->width <= end) after = skyline_.erase(after);
    if (after != skyline_.end() && after->x < end) {
      after->width -= end - after->x;
      after->x = end;
    }
    skyline_.insert(after, {place.x, place.y + height, width});
    usedWidth_ = std::max(usedWidth_, end);
    usedHeight_ = std::max(usedHeight_, place.y + height);
  }

  int side_, usedWidth_ = 0, usedHeight_ = 0;
  std::vector<Step> skyline_;
};
