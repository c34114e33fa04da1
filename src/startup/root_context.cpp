/*
 * Fills the root context with the modules that bind the program's shared services, from the
 * framework through network, configuration and UI to the start-up itself.
 */
#include "startup/root_context.h"

#include "analytics/analytics_bindings.h"
#include "config/config_bindings.h"
#include "framework/context.h"
#include "framework/framework_bindings.h"
#include "network/network_bindings.h"
#include "platform/platform_bindings.h"
#include "sequencer/sequencer_bindings.h"
#include "social/social_bindings.h"
#include "startup/action_router_bindings.h"
#include "startup/connection_bindings.h"
#include "startup/startup_bindings.h"
#include "ui/ui_bindings.h"
#include "ui/view_bindings.h"

namespace velkor::startup {

void AddRootModules(Context& root) {
  root.AddModule<FrameworkBindings>();
  root.AddModule<network::NetworkBindings>();
  root.AddModule<config::ConfigBindings>();
  root.AddModule<analytics::AnalyticsBindings>();
  root.AddModule<ui::UiBindings>();
  root.AddModule<ui::ViewBindings>();
  root.AddModule<ConnectionBindings>();
  root.AddModule<platform::PlatformBindings>();
  root.AddModule<social::SocialBindings>();
  root.AddModule<ActionRouterBindings>();
  root.AddModule<sequencer::SharedSequencerBindings>();
  // Stays last: its OnInit asks for the CameraManager and the exception handler, which it doesn't
  // bind itself and so needs from what was added before.
  root.AddModule<StartupBindings>();
}

}  // namespace velkor::startup
