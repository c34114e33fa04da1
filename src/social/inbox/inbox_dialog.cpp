#include "social/inbox/inbox_dialog.h"

#include "social/inbox/inbox_system.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::social {

void InboxDialog::Show(InboxSystem& inbox) {
  inbox_ = &inbox;
  Keep(inbox.ChangedSignal().AddListener([this] { ShowRows(); }));
  ShowRows();
}

void InboxDialog::ShowRows() {
  const GameObject* list = FindBodyPart("Rows");
  if (!list) return;
  const std::vector<InboxRow> rows = inbox_->GetRows();
  presses_.Clear();
  size_t shown = 0;
  for (GameObject* view : list->Children()) {
    view->SetActive(shown < rows.size());
    if (shown == rows.size()) continue;
    const InboxRow& row = rows[shown++];
    ui::ShowPart(view->Find("GiftSign"), !row.isNews);
    ui::ShowPart(view->Find("NewsSign"), row.isNews);
    ui::SetLabelKey(view->Find("Title"), row.title, row.arguments);
    ui::SetLabelKey(view->Find("Text"), row.text, row.arguments);
    auto* button = ui::FindComponent<ui::BaseButton>(*view, "Button");
    if (!button) continue;
    button->SetButtonTextKey(row.button);
    button->SetButtonEnabled(!isBusy_);
    presses_ += button->ButtonPressedEvent().AddListener([this, press = row.press] { StartTask(CoPress(press)); });
  }
  ui::ShowPart(FindBodyPart("Empty"), rows.empty());
  ui::ShowPart(FindBodyPart("More"), shown < rows.size());
  SetNumber(FindBodyPart("More"), static_cast<int64_t>(rows.size() - shown));
}

Task<> InboxDialog::CoPress(std::function<TaskHandle()> press) {
  isBusy_ = true;
  ShowRows();
  co_await press();
  isBusy_ = false;
  ShowRows();
}

}  // namespace velkor::social
