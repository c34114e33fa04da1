#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/component.h"

#include <utility>
#include <vector>

namespace velkor::ui {

/// Shifts the sorting order of all renderers at and below its object.
class RendererSortOrder final : public Component {
 public:
  /// The offset counts from the orders that they had when this was created.
  void SetSortingOrder(int offset);
  void OnCreated() override;

 private:
  std::vector<std::pair<Ref<Renderer>, int>> orders_;
};

}  // namespace velkor::ui
