/*
 * Lets the player page between collection books by closing the open one and starting the dialog of
 * its neighbour. The list and the position are read once from the action that opened the dialog,
 * and each new book gets the same list with its own position.
 */
#include "meta/collections/collection_book_controller.h"

#include "base/reflect/fields.h"
#include "framework/source.h"
#include "meta/collections/collection_data_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

CollectionBookController::CollectionBookController(Dependencies services) : services_(services) {
  const sequencer::EventAction& action = services.Get<ISource<sequencer::EventAction>>().Get();
  if (const Json ids = action.Param("ScrollList")) ids_ = Read<std::vector<std::string>>(ids);
  // Without these parameters the list stays empty, and every page button is hidden.
  if (const Json index = action.Param("ScrollIndex")) index_ = index.AsInt();
}

void CollectionBookController::InitPageButton(GameObject& button, int step) {
  // Widened so that the sum can't overflow. At index 0 a step of -1 gives -1, which the range test
  // rejects before ids_ is read.
  const int64_t index = int64_t{index_} + step;
  const bool exists =
      index >= 0 && index < std::ssize(ids_) && services_.Get<CollectionDataModel>().HasCollection(ids_[index]);
  button.SetActive(exists);
  if (!exists) return;
  presses_ += button.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(
      [this, index] { Open(static_cast<int>(index)); });
}

void CollectionBookController::Open(int index) {
  auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  // A second press while the book is closing would otherwise open another one.
  if (!dialogs.CurrentDialog() || dialogs.CurrentDialog()->IsClosing()) return;
  // The action is built before the close, so if an unknown collection makes it throw, the current
  // book stays open.
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<CollectionDataModel>().GetScrollableCollectionBookDialogAction(index, ids_));
  dialogs.CloseCurrentDialog(false);
}

}  // namespace velkor::meta
