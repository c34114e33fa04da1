/*
 * Builds a scrolling list of rows from a data source and moves its own object to scroll them. Each
 * frame, while the source is active, the table either follows the finger, starts a new press or
 * lets the last swipe run out, and then shows just the rows in view. A press that is lifted
 * without having moved counts as a tap and goes back to the source as section and row. Items are
 * kept in display order, because an item's index gives its position.
 */
#include "ui/author_components/widgets/table_controller.h"

#include "engine/animation/ease.h"
#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/widget_dependencies.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void TableTitleRow::SetTitle(std::string title) {
  if (sectionTitle_) sectionTitle_->SetText(std::move(title));
}

void Describe(Fields& f, TableTitleRow& row) {
  f("SectionTitle", row.sectionTitle_).Message("SetTitle", &TableTitleRow::SetTitle);
}

void TableController::UpdateTable() {
  // The old rows go first, so a table without a source or row prefab ends up empty.
  EmptyTable();
  if (!source_ || !rowPrefab_) return;
  for (int section = 0, sections = source_->GetSectionCount(); section < sections; ++section) {
    if (std::optional<std::string> title = source_->GetSectionTitle(section); title && titleRowPrefab_) {
      AddItem(titleRowPrefab_->Object(), section, -1).GetComponent<TableTitleRow>()->SetTitle(std::move(*title));
    }
    for (int row = 0, rows = source_->GetRowCountForSection(section); row < rows; ++row) {
      source_->SetRowInfo(section, row, AddItem(rowPrefab_->Object(), section, row));
    }
  }
  CheckRows();
}

GameObject& TableController::AddItem(const GameObject& original, int section, int row) {
  GameObject& object = GetScene().Instantiate(original, &Object());
  items_.push_back({object, section, row});
  // The item is already in the list, so the first one sits one row height down: with a height of
  // 100 the items lie at -100, -200 and so on.
  object.SetLocalPosition({0, -rowHeight_ * static_cast<float>(items_.size())});
  return object;
}

void TableController::EmptyTable() {
  // The list is emptied before the objects are destroyed, and an object that is already gone is
  // skipped.
  for (const Item& item : std::exchange(items_, {})) {
    if (item.object) item.object->Destroy();
  }
}

void TableController::ResetTablePosition() {
  // A time of 1 means that no run-out is in progress.
  runOutTime_ = 1;
  SetLocalY(&Object(), anchorY_);
}

void TableController::MoveTable(float distance) {
  // Ten items of height 100 total 1100, so a view of 400 leaves 700 to scroll. A table shorter
  // than its view gets 0 and stays at its anchor.
  const float range = std::max(TotalHeight() - viewHeight_, 0.f);
  SetLocalY(&Object(), std::clamp(Object().LocalPosition().y + distance, anchorY_, anchorY_ + range));
}

void TableController::OnUpdate() {
  if (!source_ || !source_->IsTableActive()) return;
  if (isPressed_) {
    Drag();
  } else if (BeginDrag()) {
    isPressed_ = true;
    draggedY_ = 0;
    // A new press stops a table that is still running out.
    runOutTime_ = 1;
  } else {
    RunOut();
  }
  CheckRows();
}

bool TableController::BeginDrag() {
  // The table's own object moves, so the touch area is its parent's.
  auto* area = Object().Parent() ? Object().Parent()->GetComponent<BoxCollider>() : nullptr;
  if (area) return drag_.Begin(*services_, *area);
  const Touch* touch = GetScene().System<Input>().FindSingleNewTouch();
  if (!touch || !GetScene().System<InputGate>().MayBegin(Object(), Object().Position().z)) return false;
  drag_.Begin(*services_, GetScene(), *touch);
  return true;
}

void TableController::Drag() {
  const DragTracker::Phase phase = drag_.Update();
  isPressed_ = phase == DragTracker::Phase::Held;
  // The offset counts from the start of the press, so the table moves by the change since the last
  // frame: 5 and then 12 moves it by 7.
  if (drag_.HasMoved()) MoveTable(drag_.Offset().y - std::exchange(draggedY_, drag_.Offset().y));
  if (phase != DragTracker::Phase::Lifted) return;
  if (!drag_.HasMoved()) return CheckForSelection();
  // QuartOut is 1 - (1 - t)^4, whose slope at 0 is 4: a speed of 800 gives a run-out of 200 over
  // one second.
  runOutDistance_ = drag_.Velocity().y / 4;  // so that the ease starts at the finger's speed
  runOutTime_ = 0;
}

void TableController::RunOut() {
  if (runOutTime_ >= 1) return;
  const float before = Apply(Ease::QuartOut, runOutTime_);
  runOutTime_ = std::min(runOutTime_ + GetScene().Clock().DeltaTime(), 1.f);
  // Moves by the difference between two eased values, so the clamp in MoveTable ends the glide at
  // either edge.
  MoveTable(runOutDistance_ * (Apply(Ease::QuartOut, runOutTime_) - before));
}

void TableController::CheckForSelection() {
  const Camera* camera = source_->GetActiveCamera();
  const Ray ray = Ray::Through(camera ? *camera : services_->cameras.MainCamera(), drag_.ScreenPosition());
  const auto hit = GetScene().System<Colliders>().Raycast(ray, Ray::kEndless, {RenderLayer::MenuTables});
  if (!hit) return;
  const auto item = std::ranges::find(items_, Ref(hit->collider->Object()), &Item::object);
  // Title rows carry the row -1, so a tap on one does nothing.
  if (item != items_.end() && item->row >= 0) source_->HandleTap(item->section, item->row);
}

void TableController::CheckRows() {
  const float scrolled = std::abs(Object().LocalPosition().y - anchorY_);
  for (size_t i = 0; i < items_.size(); ++i) {
    const Ref<GameObject> object = items_[i].object;
    const float depth = rowHeight_ * static_cast<float>(i + 1);
    // With a row height of 100, four visible rows and 250 scrolled, depths from 250 to 650 show,
    // which are the items at 300 to 600.
    const bool isVisible = depth >= scrolled && depth <= scrolled + rowHeight_ * visibleRows_;
    ShowPart(object, isVisible);
    if (auto* row = ComponentOf<TableRow>(object.Get())) isVisible ? row->EnabledRow() : row->DisabledRow();
  }
}

void Describe(Fields& f, TableController& table) {
  f("RowPrefab", table.rowPrefab_)("TitleRowPrefab", table.titleRowPrefab_);
  f("TableRowHeight", table.rowHeight_)("ViewHeight", table.viewHeight_)("VisibleRows", table.visibleRows_);
  f.Message("UpdateTable", &TableController::UpdateTable).Message("EmptyTable", &TableController::EmptyTable);
  f.Message("ResetTablePosition", &TableController::ResetTablePosition);
  f.Message("MoveTable", &TableController::MoveTable);
}

}  // namespace velkor::ui
