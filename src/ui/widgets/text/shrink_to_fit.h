#pragma once

#include "engine/scene/component.h"

namespace velkor::ui {

/// Scales its object down while the `Text` on it is wider than "Width".
class ShrinkToFit final : public Component {
 public:
  void SetWidth(float width);
  void OnCreated() override;
  void OnFirstFrame() override { Fit(); }

 private:
  friend void Describe(Fields& f, ShrinkToFit& shrink);
  void Fit();

  float width_ = 0;
  float factor_ = 1;  // by which the object's scale has been multiplied
};

}  // namespace velkor::ui
