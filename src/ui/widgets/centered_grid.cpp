#include "ui/widgets/centered_grid.h"

#include "engine/templates/fields.h"

#include <algorithm>

namespace velkor::ui {

void CenteredGrid::OnLateUpdate() {
  const auto count = static_cast<int>(std::ranges::count_if(Object().Children(), &GameObject::IsActive));
  const int columns = std::max(columns_, 1), rows = (count + columns - 1) / columns;
  int index = 0;
  for (GameObject* child : Object().Children()) {
    if (!child->IsActive()) continue;
    const int row = index / columns, column = index % columns, inRow = std::min(columns, count - row * columns);
    child->SetLocalPosition({cellSize_.x * static_cast<float>(2 * column + 1 - inRow) / 2,
                             cellSize_.y * static_cast<float>(rows - 1 - 2 * row) / 2, child->LocalPosition().z});
    ++index;
  }
}

void Describe(Fields& f, CenteredGrid& grid) { f("Columns", grid.columns_)("CellSize", grid.cellSize_); }

}  // namespace velkor::ui
