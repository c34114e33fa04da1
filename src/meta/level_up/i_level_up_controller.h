#pragma once

#include "base/async/started_task.h"

namespace velkor::meta {

/// What games see of level-ups. With the default bodies there are none.
class ILevelUpController {
 public:
  virtual ~ILevelUpController() = default;
  virtual bool HasPendingLevelUp() const { return false; }
  /// Ends when the deferred unlock actions and their dialogs have. Empty when there are none.
  virtual TaskHandle DoPendingLevelUp() { return {}; }
  virtual void ClearPendingLevelUp() {}
};

}  // namespace velkor::meta
