/*
 * Lays out the active children anew in each late update, so adding or hiding a child needs no
 * further call. It picks the number of columns first, then the scale that fits them, then places
 * the children row by row.
 */
#include "ui/widgets/centered_grid.h"

#include "engine/templates/fields.h"

#include <algorithm>

namespace velkor::ui {

void CenteredGrid::OnLateUpdate() {
  const auto count = static_cast<int>(std::ranges::count_if(Object().Children(), &GameObject::IsActive));
  const auto rowsWith = [count](int columns) { return (count + columns - 1) / columns; };
  const auto scaleWith = [&](int columns) {  // at which they fit into the area
    return area_ ? std::min({1.0f, area_->x / (cellSize_.x * static_cast<float>(columns)),
                             area_->y / (cellSize_.y * static_cast<float>(rowsWith(columns)))})
                 : 1;
  };
  int columns = std::max(std::min(columns_, count), 1);
  // Only a strictly larger scale wins, so among equals the fewest columns stay. Four cells of 100
  // by 100 in an area of 200 by 200 have scale 0.5 in one column and 1 in two.
  for (int more = columns + 1; more <= count; ++more) {
    if (scaleWith(more) > scaleWith(columns)) columns = more;
  }
  const int rows = rowsWith(columns);
  const float scale = scaleWith(columns);
  const Vector2 cell = cellSize_ * scale;
  int index = 0;
  for (GameObject* child : Object().Children()) {
    if (!child->IsActive()) continue;
    const int row = index / columns, column = index % columns, inRow = std::min(columns, count - row * columns);
    // Three cells of width 10 stand at -10, 0 and 10.
    child->SetLocalPosition({cell.x * static_cast<float>(2 * column + 1 - inRow) / 2,
                             cell.y * static_cast<float>(rows - 1 - 2 * row) / 2, child->LocalPosition().z});
    if (area_) child->SetLocalScale({scale, scale, 1});
    ++index;
  }
}

void Describe(Fields& f, CenteredGrid& grid) {
  f("Columns", grid.columns_)("CellSize", grid.cellSize_)("Area", grid.area_);
}

}  // namespace velkor::ui
