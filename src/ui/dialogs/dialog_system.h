#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "base/reflect/service_function.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/dialogs/lunet_dialog_controller.h"
#include "ui/forward.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace velkor::ui {

/// The `systemType` of an action of the system `Dialog`.
enum class DialogType : int32_t { LunetDialog, CloseCurrent, CleanQueue, LegacyDialog, Advance, ChangePage };
ENUM_NAMES(DialogType, LunetDialog, CloseCurrent, CleanQueue, LegacyDialog, Advance, ChangePage)

/// The dialogs that "LegacyDialog" actions open by their action id. A table of `FeatureRegistry`.
struct LegacyDialogs {
  using Show = ServiceFunction<TaskHandle(const sequencer::EventAction& action)>;
  std::map<std::string, Show, std::less<>> byId;
};

/// Opens, pages and closes dialogs for event actions.
class DialogSystem final : public sequencer::IActionResponder {
 public:
  using Dependencies = Uses<ConfigManager, FeatureRegistry, network::ISignInFlow, QueuedLunetDialogServices>;

  INJECT(DialogSystem(Dependencies services, IDialogQueueManager& queue, ILegacyDialogFactory& dialogs,
                      Named<Logger, "DIALOG"> log))
      : services_(services), queue_(queue), dialogs_(dialogs), log_(log) {}

  /// The task ends when the dialog has been built or has closed; `EventAction::callback` tells when an element dialog
  /// closes. Throws a `ConfigException` for an unknown system type.
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  TaskHandle ShowLegacyDialog(const sequencer::EventAction& action);

  Dependencies services_;
  IDialogQueueManager& queue_;
  ILegacyDialogFactory& dialogs_;
  Logger& log_;
};

}  // namespace velkor::ui
