/*
 * Turns an action into a transition of the main controller, with a refresh of the manifest as its
 * load step.
 */
#include "ui/navigation/sub_view_router.h"

#include "base/log/log.h"
#include "config/documents/yendra_manifest_loader.h"
#include "framework/event_manager.h"
#include "sequencer/routing/event_action.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_sub_view_responder.h"

namespace velkor::ui {

TaskHandle SubViewRouter::StartAction(const sequencer::EventAction& action) {
  log_.Info("StartAction {}", action.GetLoggingName());
  // Needs neither a responder nor a refresh: the controller only covers the screen and builds
  // nothing until the reroute comes.
  if (action.system == sequencer::EventActionSystem::ExpectedReroute) return mainController_.Transition(action, {});
  // Checked before the transition starts, so that a system without a responder throws while the
  // old screen still stands.
  if (!services_.TryGet<ISubViewResponder>(action.system)) {
    throw std::runtime_error(fmt::format("responder is null for system:{}", EnumName(action.system)));
  }
  // Documents that have changed come while the loading screen covers everything. By then, this router may be gone.
  const auto refresh = [&manifest = manifest_, &events = events_] {
    return manifest.TryManualRefresh([&events] { return events.refreshedManifest.Dispatch(); });
  };
  return mainController_.Transition(action, {.type = sequencer::TransitionType::Menu}, refresh);
}

}  // namespace velkor::ui
