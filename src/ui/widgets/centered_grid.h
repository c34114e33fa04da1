#pragma once

#include "engine/scene/component.h"

#include <optional>

namespace velkor::ui {

/// Arranges its active children in rows around its own position; a short last row is centred too. More children than
/// fit into its area, if it has one, get more columns and shrink.
class CenteredGrid final : public Component {
 public:
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, CenteredGrid& grid);

  int columns_ = 1;
  Vector2 cellSize_;
  std::optional<Vector2> area_;
};

}  // namespace velkor::ui
