#pragma once

#include "engine/scene/component.h"

namespace velkor::ui {

/// Arranges its active children in rows around its own position; a short last row is centred too.
class CenteredGrid final : public Component {
 public:
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, CenteredGrid& grid);

  int columns_ = 1;
  Vector2 cellSize_;
};

}  // namespace velkor::ui
