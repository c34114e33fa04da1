/*
 * Keeps a list of lines in step with the rows of the inbox. Each change runs `ShowRows`, which
 * adds lines for new rows and settles those whose row has gone, but removes none. A press runs the
 * row's own action in a chain of tasks, and awards that come in meanwhile are added up on the
 * line. `Show` must come first, since the rest uses the inbox that it stores.
 */
#include "social/inbox/inbox_dialog.h"

#include "base/containers/collections.h"
#include "engine/scene/scene.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/i_main_view.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::social {

void InboxDialog::Show(InboxSystem& inbox) {
  inbox_ = &inbox;
  Keep(inbox.ChangedSignal().AddListener([this] { ShowRows(); }));
  Keep(inbox.CollectedSignal().AddListener([this](const auto&... collected) { OnCollected(collected...); }));
  ShowRows();
}

void InboxDialog::ShowRows() {
  const std::vector<InboxRow> rows = inbox_->GetRows();
  // Until the dialog is open, lines may still take over other rows. With lines A, B and rows C, A,
  // B, the lines become C, A, and B is added below. With fewer rows than lines the ids stay, and
  // the missing ones are settled.
  if (IsOpening() && rows.size() >= lines_.size()) {
    for (size_t i = 0; i < lines_.size(); ++i) lines_[i].id = rows[i].id;
  }
  for (const InboxRow& row : rows) {
    if (!FindBy(lines_, row.id, &Line::id)) AddLine(row.id);
  }
  for (Line& line : lines_) {
    const InboxRow* row = FindBy(rows, line.id, &InboxRow::id);
    // A line whose row has gone keeps the last copy, so its title can still be shown.
    if (row) line.row = *row;
    line.isSettled = !row;
    ShowLine(line);
  }
  ui::ShowPart(FindBodyPart("Rows"), !lines_.empty());
  ui::ShowPart(FindBodyPart("Empty"), lines_.empty());
  // Rows that come while the dialog is closing don't count as seen.
  if (!IsClosing()) inbox_->MarkSeen();
}

void InboxDialog::AddLine(const std::string& id) {
  const size_t index = lines_.size();
  // The first line uses the row that is already in the scene; later ones are copies of it beside
  // it.
  GameObject* view = &BodyObject()->Require("Rows/Content/Row1");
  if (index > 0) view = &GetScene().Instantiate(*view, view->Parent());
  view->SetName(fmt::format("Row{}", index + 1));
  // The listener holds the index, not the line's address, which changes when the vector grows. The
  // index stays right because lines are never removed or moved.
  Keep(view->Require<ui::BaseButton>("Button").ButtonPressedEvent().AddListener([this, index] { OnPressed(index); }));
  lines_.push_back({.id = id, .view = view});
}

void InboxDialog::ShowLine(const Line& line) const {
  const InboxRow& row = line.row;
  const GameObject& view = *line.view;
  ui::ShowPart(view.Find("GiftSign"), !row.isNews);
  ui::ShowPart(view.Find("NewsSign"), row.isNews);
  ui::ShowPart(view.Find("Settled"), line.isSettled);
  ui::SetLabelKey(view.Find("Title"), row.title, row.arguments);
  // Amounts are checked before `isSettled`, so a line that brought something says how much even
  // after its row has gone.
  if (line.chips > 0 && line.gems > 0) {
    ui::SetLabelKey(view.Find("Text"), "INBOX/COLLECTED_BOTH", {line.chips, line.gems});
  } else if (line.chips > 0) {
    ui::SetLabelKey(view.Find("Text"), "INBOX/COLLECTED", {line.chips});
  } else if (line.gems > 0) {
    ui::SetLabelKey(view.Find("Text"), "INBOX/COLLECTED_GEMS", {line.gems});
  } else if (line.isSettled) {
    ui::SetLabelKey(view.Find("Text"), "INBOX/DONE");  // what it promised may not have come
  } else {
    ui::SetLabelKey(view.Find("Text"), row.text, row.arguments);
  }
  auto& button = view.Require<ui::BaseButton>("Button");
  button.Object().SetActive(!line.isSettled);
  button.SetButtonTextKey(row.button);
  button.SetButtonEnabled(!line.isPressed);
}

void InboxDialog::OnPressed(size_t index) {
  lines_[index].isPressed = true;
  ShowLine(lines_[index]);
  // The new task gets the handle of the one before and waits for it, so presses run in the order
  // in which they came.
  pressing_ = StartTask(CoPress(index, pressing_));
}

Task<> InboxDialog::CoPress(size_t index, TaskHandle previous) {
  co_await previous;
  const std::function<TaskHandle()> press = lines_[index].row.press;  // the row may change meanwhile
  // The row may have gone while earlier presses ran; its action is then skipped.
  if (!lines_[index].isSettled) co_await press();
  lines_[index].isPressed = false;
  ShowRows();
}

void InboxDialog::OnCollected(const std::string& rowId, network::MetaCurrencyTypes currency, const Decimal& amount) {
  Line* line = FindBy(lines_, rowId, &Line::id);
  if (!line) return;
  (currency == network::MetaCurrencyTypes::Chips ? line->chips : line->gems) += amount;
  // Starts at the line's own icon. The text with the new sum follows at the next `ShowRows`, which
  // `CoPress` runs when the action ends.
  services_.Get<ui::CurrencyFly>().Fly(currency, amount, line->view->Require("GiftSign").Position());
}

}  // namespace velkor::social
