#pragma once

#include "engine/scene/component.h"
#include "engine/text/text.h"
#include "ui/forward.h"
#include "ui/widgets/scrolling/drag_tracker.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

/// The data source of a `TableController`.
class ITableController {
 public:
  virtual ~ITableController() = default;
  /// Fills a new row.
  virtual void SetRowInfo(int sectionIndex, int rowIndex, GameObject& rowObject) = 0;
  virtual int GetSectionCount() = 0;
  virtual int GetRowCountForSection(int sectionIndex) = 0;
  /// Empty for a section without a title row.
  virtual std::optional<std::string> GetSectionTitle(int sectionIndex) = 0;
  /// Whether the table takes input and moves in this frame.
  virtual bool IsTableActive() { return true; }
  /// The camera for taps; null is the main one.
  virtual Camera* GetActiveCamera() { return nullptr; }
  virtual void HandleTap(int sectionIndex, int rowIndex) = 0;
};

/// A row of a table. Taps need a collider on its object, on the layer MenuTables.
class TableRow : public Component {
 public:
  // One of them is called for every row in every frame.
  virtual void EnabledRow() {}
  virtual void DisabledRow() {}
};

class TableTitleRow final : public Component {
 public:
  void SetTitle(std::string title);

 private:
  friend void Describe(Fields& f, TableTitleRow& row);
  Ref<Text> sectionTitle_;
};

/// Rows in sections, stacked below its object, which the player scrolls vertically. If its parent has a collider,
/// drags begin only there.
class TableController final : public Component {
 public:
  void Inject(WidgetDependencies& services) { services_ = &services; }
  /// The source must outlive the table, or be replaced by null.
  void SetTableDelegate(ITableController* source) { source_ = source; }
  /// Rebuilds all rows from the source.
  void UpdateTable();
  void EmptyTable();
  void ResetTablePosition();
  float TotalHeight() const { return rowHeight_ * static_cast<float>(items_.size() + 1); }
  /// Upwards, as far as there are rows.
  void MoveTable(float distance);

  void OnCreated() override { anchorY_ = Object().LocalPosition().y; }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, TableController& table);
  struct Item {
    Ref<GameObject> object;
    int section, row;  // the row is -1 for a title
  };

  GameObject& AddItem(const GameObject& original, int section, int row);
  bool BeginDrag();
  void Drag();
  void RunOut();
  void CheckForSelection();
  void CheckRows();

  WidgetDependencies* services_ = nullptr;
  ITableController* source_ = nullptr;
  Ref<TableRow> rowPrefab_;  // inactive objects of the same template
  Ref<TableTitleRow> titleRowPrefab_;
  float rowHeight_ = 100, viewHeight_ = 400, visibleRows_ = 1;

  std::vector<Item> items_;
  float anchorY_ = 0;
  DragTracker drag_;
  bool isPressed_ = false;
  float draggedY_ = 0;
  float runOutDistance_ = 0, runOutTime_ = 1;
};

}  // namespace velkor::ui
