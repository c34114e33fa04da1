/*
 * Checks which transition covers the way out of a running game, depending on the screen that comes
 * next. The game's document is edited before the slot opens, a listener notes the cover of each
 * action, and the four actions are then started in a row without waiting.
 */
#include "framework/event_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"

namespace velkor::lobby {
namespace {

using sequencer::EventAction;
using sequencer::EventActionSystem;

TEST_F(SlotTest, AGamesOwnTransitionsCoverTheWayToEveryScreen) {
  EditedDocuments documents(*this);
  documents.edited["LanternMoor"] = server::ContentDocuments::Read("content").byId.At("LanternMoor").json;
  // The saga map has no entry here, so its action below gets DefaultGameTransitionOut while the
  // other three get the transition named by the game.
  documents.edited["LanternMoor"].Set("Transitions", Json::Parse(R"([
      {"Next": {"Preset": "Home"}, "TransitionConfigId": "DefaultGameTransitionIn"},
      {"Next": {"System": "Lobby"}, "TransitionConfigId": "DefaultGameTransitionIn"},
      {"Next": {"System": "Rewards"}, "TransitionConfigId": "DefaultGameTransitionIn"}])"));
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());

  std::vector<std::string> covers;
  Subscription listening = Get<EventManager>().transitionSignal.AddListener(
      [&](const EventAction&, const sequencer::TransitionData& cover) { covers.push_back(cover.transitionId); });
  auto& router = InSlot<sequencer::IActionRouter>();  // the first action already hides the slot
  for (const auto& [system, type] : {std::pair(EventActionSystem::Lobby2, "Lobby"),
                                     {EventActionSystem::Lobby, "Games"},
                                     {EventActionSystem::Rewards, ""},
                                     {EventActionSystem::SagaMap, "OpenSagaMap"}}) {
    router.StartAction(EventAction(system, type));
  }
  EXPECT_THAT(covers, testing::ElementsAre("DefaultGameTransitionIn", "DefaultGameTransitionIn",
                                           "DefaultGameTransitionIn", "DefaultGameTransitionOut"));
  // The listener, the binding and the documents refer to locals of this test, so listening ends
  // and the program stops before they go out of scope.
  listening.End();
  StopProgram();
}

}  // namespace
}  // namespace velkor::lobby
