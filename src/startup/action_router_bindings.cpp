/*
 * Binds the router for event actions, one for each context, while the manifest model, the preset
 * loader and the home screen's responder are shared across contexts.
 */
#include "startup/action_router_bindings.h"

#include "lobby/home_screen.h"
#include "sequencer/game_manifest_model.h"
#include "sequencer/preset_event_action_loader.h"
#include "ui/sub_view_router.h"

namespace velkor::startup {

void ActionRouterBindings::OnBind() {
  using enum sequencer::EventActionSystem;
  Bind<sequencer::GameManifestModel>().ToSelf().CrossContext();
  Bind<sequencer::IActionRouter>().To<ui::SubViewRouter>().PerContext();
  Bind<sequencer::PresetEventActionLoader>().ToSelf().CrossContext();
  // The name is the `EventActionSystem` value that this responder answers to.
  Bind<ui::ISubViewResponder>().To<lobby::HomeSystem>().ToName(Lobby2).CrossContext();
}

}  // namespace velkor::startup
