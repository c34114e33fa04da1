/*
 * Binds the services that lead from screen to screen and adapts the main controller to two
 * interfaces of the sequencer. BackStack and the reroute responder keep nothing but a reference to
 * IMainController and pass calls on to it. NavigationBindings binds that controller, so these two
 * depend on that module as well.
 */
#include "ui/view_bindings.h"

#include "sequencer/routing/action_router.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/transitions/view_manager.h"
#include "ui/viewport/orientation_controller.h"

namespace velkor::ui {
namespace {

class BackStack final : public sequencer::IBackStack {
 public:
  INJECT(BackStack(IMainController& screens)) : screens_(screens) {}
  std::optional<sequencer::EventAction> PopPreviousAction() override { return screens_.PopPreviousAction(); }

 private:
  IMainController& screens_;
};

/// Shows the loading screen before the destination is known; that follows as a reroute.
class ExpectedRerouteSubViewResponder final : public sequencer::IActionResponder {
 public:
  INJECT(ExpectedRerouteSubViewResponder(IMainController& screens)) : screens_(screens) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override { return screens_.Transition(action, {}); }

 private:
  IMainController& screens_;
};

}  // namespace

void ViewBindings::OnBind() {
  Bind<OrientationController>().ToSelf().CrossContext();
  Bind<sequencer::IBackStack>().To<BackStack>().CrossContext();
  // Bound under a name, so that it is the responder for ExpectedReroute actions and not for the
  // interface in general.
  Bind<sequencer::IActionResponder>()
      .To<ExpectedRerouteSubViewResponder>()
      .ToName(sequencer::EventActionSystem::ExpectedReroute)
      .CrossContext();
  Bind<ISlotsTutorialManager>().To<NoTutorial>().CrossContext();
  Bind<IViewManager>().To<ViewManager>().CrossContext();
}

}  // namespace velkor::ui
