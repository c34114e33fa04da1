/*
 * Completes a screen's context with three bindings: a responder for the Cheat system that only
 * logs, a post binder, and the factory for common event parameters.
 */
#include "ui/navigation/legacy_sub_view_binding_module.h"

#include "base/log/log.h"
#include "framework/no_post_binder.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::ui {
namespace {

struct DefaultCheatSystem final : sequencer::IActionResponder {
  // The action is dropped whatever it holds, and the handle is empty because no task was started.
  TaskHandle StartAction(const sequencer::EventAction&) override {
    Logger::Get("CHEAT").Info("No cheats defined by default. Ignoring.");
    return {};
  }
};

}  // namespace

void LegacySubViewBindingModule::OnBind() {
  Bind<sequencer::IActionResponder>().To<DefaultCheatSystem>().ToName(sequencer::EventActionSystem::Cheat);
  Bind<IContextPostBinder>().To<NoPostBinder>();
  Bind<sequencer::ICommonEventParamsFactory>().To<RootEventParamsFactory>();
}

}  // namespace velkor::ui
