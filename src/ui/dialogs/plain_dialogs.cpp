/*
 * Shows messages one after another. A message opens at once if none is open, and otherwise waits
 * until a dismissal brings up the next.
 */
#include "ui/dialogs/plain_dialogs.h"

#include "engine/templates/templates.h"
#include "ui/dialogs/dialog.h"
#include "ui/viewport/viewport_manager.h"

#include <algorithm>

namespace velkor::ui {

void PlainDialogs::ShowDialog(DialogPriority priority, const GenericDialog& dialog) {
  waiting_.emplace_back(priority, dialog);
  if (!open_) ShowNext();
}

void PlainDialogs::ShowNext() {
  if (waiting_.empty()) return;
  // Among equals the first is taken, so they keep their order of arrival: priorities 1, 3, 3 give
  // the second entry.
  const auto next = std::ranges::max_element(waiting_, {}, &std::pair<DialogPriority, GenericDialog>::first);
  // Moved out before the erase, which makes `next` invalid.
  GenericDialog content = std::move(next->second);
  waiting_.erase(next);
  GameObject& anchor = *viewport_.GetDepthAnchor("DialogAnchor");
  GameObject& object = anchor.GetScene().Instantiate(*resources_.Load<Template>("Dialogs/Message"), &anchor);
  open_ = object.GetComponent<Dialog>();
  open_->SetDismissed([this] { ShowNext(); });
  open_->Show(std::move(content));
}

TaskHandle PlainDialogs::ShowDialogInAssetBundle(DialogPriority, std::string, std::string path,
                                                 std::function<void(Dialog&)>, std::function<void()> loadFailed) {
  // `loadFailed` runs before this returns.
  Refuse(path);
  if (loadFailed) loadFailed();
  return {};
}

}  // namespace velkor::ui
