#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"

#include <cstdint>
#include <string>

namespace velkor {
class Logger;
}

namespace velkor::ui {

class IDialogQueueManager;
class ILegacyDialogFactory;

/// The `systemType` of an action of the system `Dialog`.
enum class DialogType : int32_t { LunetDialog, CloseCurrent, CleanQueue, LegacyDialog, Advance, ChangePage };
ENUM_NAMES(DialogType, LunetDialog, CloseCurrent, CleanQueue, LegacyDialog, Advance, ChangePage)

/// The dialogs that "LegacyDialog" actions open by their action id. A table of `FeatureRegistry`.
struct LegacyDialogs {
  using Show = TaskHandle (*)(Services& services, const sequencer::EventAction& action);
  OrderedMap<std::string, Show> byId;
};

/// Opens, pages and closes dialogs for event actions.
class DialogSystem final : public sequencer::IActionResponder {
 public:
  INJECT(DialogSystem(Services& services, IDialogQueueManager& queue, ILegacyDialogFactory& dialogs,
                      Named<Logger, "DIALOG"> log))
      : services_(services), queue_(queue), dialogs_(dialogs), log_(log) {}

  /// The task ends when the dialog has been built or has closed; `EventAction::callback` tells when an element dialog
  /// closes. Throws a `ConfigException` for an unknown system type.
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  TaskHandle ShowLegacyDialog(const sequencer::EventAction& action);

  Services& services_;
  IDialogQueueManager& queue_;
  ILegacyDialogFactory& dialogs_;
  Logger& log_;
};

}  // namespace velkor::ui
