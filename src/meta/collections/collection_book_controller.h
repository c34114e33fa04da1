#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "meta/forward.h"

#include <string>
#include <vector>

namespace velkor::meta {

/// Pages from the open book to its neighbours. They are the collections in the "ScrollList" of the dialog's action,
/// in which the book has the place "ScrollIndex".
class CollectionBookController {
 public:
  using Dependencies =
      Uses<CollectionDataModel, ISource<sequencer::EventAction>, sequencer::IActionRouter, ui::IDialogQueueManager>;

  INJECT(CollectionBookController(Dependencies services));

  /// The button opens the book that is `step` places away. It is hidden if there is none.
  void InitPageButton(GameObject& button, int step);

 private:
  void Open(int index);

  Dependencies services_;
  std::vector<std::string> ids_;
  int index_ = 0;
  Subscriptions presses_;
};

}  // namespace velkor::meta
