#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

#include <string>
#include <vector>

namespace velkor {
class GameObject;
}

namespace velkor::meta {

/// Pages from the open book to its neighbours. They are the collections in the "ScrollList" of the dialog's action,
/// in which the book has the place "ScrollIndex".
class CollectionBookController {
 public:
  INJECT(CollectionBookController(Services& services));

  /// The button opens the book that is `step` places away. It is hidden if there is none.
  void InitPageButton(GameObject& button, int step);

 private:
  void Open(int index);

  Services& services_;
  std::vector<std::string> ids_;
  int index_ = 0;
  Subscriptions presses_;
};

}  // namespace velkor::meta
