#pragma once

#include "engine/draw/screen.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace velkor::ui {

/// Enlarges a background where the screen's shape shows more than its art fills.
class CoverScreen final : public Component {
 public:
  void OnCreated() override { OnLateUpdate(); }
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, CoverScreen& cover);

  Vector2 size_{1920, 1080};  // that its art fills around its object
  Screen screen_{0, 0};
};

}  // namespace velkor::ui
