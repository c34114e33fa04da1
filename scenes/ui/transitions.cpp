/*
 * Takes the running client from its first screen into a game and back again. Each change is
 * started by an action or a signal and then followed by CoFollowTransition, which stops for a step
 * at intervals as long as the controller reports a transition.
 */
#include "framework/event_manager.h"
#include "scenes/staged_program.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::scenes {
namespace {

/// Stops every fifth of a second, until the new screen has opened.
Task<> CoFollowTransition(Stage& stage, const ui::IMainController& main) {
  // Skipped when no transition has begun, so call this only after one was started. A transition of
  // 0.5 seconds gives three stops, after 0.2, 0.4 and 0.6, if the steps themselves take no time.
  while (main.IsTransitioning()) {
    co_await Seconds(0.2);
    co_await stage.Step("A moment later");
  }
  co_await Seconds(0.6);
}

}  // namespace

Task<> CoUiTransitions(Stage& stage) {
  StagedProgram program(stage);
  co_await program.CoArriveHome();
  const auto& main = program.Get<ui::IMainController>();

  co_await stage.Step("The curtain leads into a game");
  program.Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Game, {}, "LanternMoor"));
  co_await CoFollowTransition(stage, main);
  EXPECT_EQ(main.GetCurrentAction()->actionId, "LanternMoor");

  co_await stage.Step("and back");
  program.Get<EventManager>().transitionToPreviousSignal.Dispatch();
  co_await CoFollowTransition(stage, main);
  co_await stage.Step("The end");
}

}  // namespace velkor::scenes
