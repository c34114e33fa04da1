/*
 * Blocks touches whenever the injected view locker reports that it is locked.
 */
#include "ui/widgets/blocked_by_ui_lock.h"

#include "ui/view_locker_manager.h"

namespace velkor::ui {

bool BlockedByUiLock::BlocksTouches() const { return locker_->IsLocked(); }

}  // namespace velkor::ui
