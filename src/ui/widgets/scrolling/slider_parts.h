#pragma once

#include "engine/input/box_collider.h"

namespace velkor::ui {

/// The children of a slider: "anchor", the moving content "anchor/ui", and "collider", which takes the drags.
struct SliderParts {
  /// Looks up those that aren't set yet, and logs an error for each that is missing.
  void Find(const Component& slider);
  bool IsComplete() const { return anchor && content && collider; }

  Ref<GameObject> anchor, content;
  Ref<BoxCollider> collider;
};
void Describe(Fields& f, SliderParts& parts);

}  // namespace velkor::ui
