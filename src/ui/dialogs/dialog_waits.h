#pragma once

#include "base/async/task.h"
#include "base/reflect/uses.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/forward.h"

#include <functional>
#include <string>

namespace velkor::ui {

using DialogServices = Uses<sequencer::IActionRouter, IDialogQueueManager, ILegacyDialogFactory>;

/// Queues an element dialog, and waits until it has closed, has failed to load or was dropped from the queue. True when
/// it has been open.
Task<bool> CoShowDialog(DialogServices services, sequencer::EventAction action);
/// Waits in the same way for a dialog that is made from a template. `loaded` runs each time that it is built. When the
/// task has been stopped by then, the dialog closes at once.
Task<> CoShowDialog(DialogServices services, DialogRank rank, std::string bundle, std::string prefab,
                    std::function<void(Dialog&)> loaded);

/// Tells the player something. Both are text keys.
void ShowMessage(DialogServices services, DialogPriority priority, std::string title, std::string message);
/// Makes OK the one button of the dialog about the benefits of signing in.
void MakeOkSignIn(Dialog& benefits, std::function<void()> signIn);

}  // namespace velkor::ui
