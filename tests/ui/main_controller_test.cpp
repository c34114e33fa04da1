/*
 * Drives the main controller through forward transitions, back steps, reroutes and failed loads,
 * with TestScreens answering for the Rewards system. An action's type names the screen, and its id
 * tells the TestScreen built for it how to load, fail or reroute. The tests open a screen through
 * the router or directly on the controller, run frames until the transition is over and then
 * compare the current action's type. The last test leaves the screens aside and checks which
 * transition is chosen when a game's own list, the legacy map and the defaults compete.
 */
#include "config/configs_map.h"
#include "config/yendra_settings.h"
#include "engine/scene/scene.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/given_configs.h"
#include "tests/support/test_context.h"
#include "tests/ui/dialog_fixture.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/navigation/sub_view_controller.h"
#include "ui/navigation/transitions.h"
#include "ui/transitions/loading_bar.h"

#include <stdexcept>

namespace velkor::ui {
namespace {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using sequencer::TransitionType;
using testing::ElementsAre;

// The type comes back from Current() as the screen's name. The behaviour travels as the action's
// id, which TestScreens copies into the screen that it builds.
EventAction ScreenAction(std::string type, std::string behaviour = "") {
  return EventAction(EventActionSystem::Rewards, std::move(type), std::move(behaviour));
}

/// Behaves as the id of its action says.
class TestScreen final : public SubViewController, public IContextSubView {
 public:
  std::string behaviour;

  void StartContext() override {}
  Task<> CoLoadData(EventAction) override {
    // Even the quick screens wait for a tenth of a second, so that a transition takes time and a
    // second request can arrive in the middle of it.
    co_await Seconds(behaviour == "Slow" ? 5 : 0.1);
    if (behaviour == "LoadThrows") throw std::runtime_error("no state");
  }
  // The prefix covers "Reroute", "RerouteAndStay" and "RerouteIsRefused"; the methods below tell
  // the three apart.
  bool ShouldReroute() const override { return behaviour.starts_with("Reroute"); }
  bool ShouldStayOnStackAfterReroute() const override { return behaviour == "RerouteAndStay"; }
  EventAction GetRerouteEventAction() const override {
    // TestScreens drops an action with the id "Refused" without dispatching it, so this reroute is
    // announced but its transition does not begin.
    return ScreenAction("Bonus", behaviour == "RerouteIsRefused" ? "Refused" : "");
  }
  std::vector<std::string> GetBundleDependencies() const override {
    return behaviour == "NoBundle" ? std::vector<std::string>{"dunmarrow/nothing"} : std::vector<std::string>();
  }
  Task<> CoInitSubView() override {
    // The failure is reported through the completion call, while the coroutine itself ends
    // normally.
    if (behaviour == "BuildFails") InitializationHasCompleted(false);
    co_return;
  }
};

class TestScreens final : public sequencer::ISubViewResponder {
 public:
  INJECT(TestScreens(Uses<> services, Scene& scene, EventManager& events))
      : services_(services), scene_(scene), events_(events) {}

  TaskHandle StartAction(const EventAction& action) override {
    // A refused action returns the same empty handle as an accepted one; the difference is that no
    // transition is dispatched.
    if (action.actionId != "Refused") events_.transitionSignal.Dispatch(action, {});
    return {};
  }
  Task<GameObject*> CoInitSubView(EventAction action) override {
    // Two ways to fail while building: no object at all, or, below, an object that lacks a
    // controller.
    if (action.actionId == "NoObject") co_return nullptr;
    GameObject& object = scene_.Create("TestScreen", nullptr, &services_.Container());
    if (action.actionId != "NoController") object.AddComponent<TestScreen>().behaviour = action.actionId;
    co_return &object;
  }

 private:
  Uses<> services_;
  Scene& scene_;
  EventManager& events_;
};

struct MainControllerTest : DialogFixture {
  MainControllerTest() {
    bind = [](TestModule& module) {
      // Replaces the responder bound under the Rewards name, so that the router hands actions of
      // that system to TestScreens.
      module.Rebind<sequencer::IActionResponder>().To<TestScreens>().ToName(EventActionSystem::Rewards).CrossContext();
    };
  }

  IMainController& Main() { return Get<IMainController>(); }
  /// Once the transition has ended.
  std::string Current() {
    // A transition that does not end fails the test here but does not stop it, so the caller still
    // gets the name of the current screen. An action of a system other than Rewards reads as
    // "Home".
    EXPECT_TRUE(RunUntil([this] { return !Main().IsTransitioning(); }));
    return Main().GetCurrentAction()->system == EventActionSystem::Rewards ? Main().GetCurrentAction()->systemType
                                                                           : "Home";
  }
  // Goes through the router and so through TestScreens::StartAction; an action with the id
  // "Refused" has to be given to the controller directly.
  std::string Open(const EventAction& action) {
    Get<sequencer::IActionRouter>().StartAction(action);
    return Current();
  }
  std::string Back() {
    Events().transitionToPreviousSignal.Dispatch();
    return Current();
  }
};

TEST_F(MainControllerTest, BackRetracesTheScreensAndStopsAtTheFirst) {
  // B is opened twice with C in between, yet the way back checked below is A and then Home: C does
  // not turn up again.
  for (const char* screen : {"A", "B", "C", "B"}) EXPECT_EQ(Open(ScreenAction(screen)), screen);
  int overridden = 0;
  Get<IMainView>().SetBackButtonOverride([&] { ++overridden; });
  // The override takes the press, so the screen stays B and the counter goes to one.
  EXPECT_EQ(Back(), "B");
  EXPECT_EQ(overridden, 1);
  Get<IMainView>().CancelBackButtonOverride();

  // No frame runs between this dispatch and the one inside Back().
  Events().transitionToPreviousSignal.Dispatch();
  EXPECT_EQ(Back(), "A") << "the second press came during the transition";
  EXPECT_EQ(Back(), "Home");
  EXPECT_EQ(Back(), "Home");
  // With nothing left to go back to, popping yields an empty result and must leave the current
  // action in place.
  EXPECT_FALSE(Main().PopPreviousAction());
  EXPECT_TRUE(Main().GetCurrentAction());
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(MainControllerTest, BackSkipsAScreenThatRefusesToOpenAgain) {
  EXPECT_EQ(Open(ScreenAction("A")), "A");
  // Goes around the router, which would not open B because of its id. The refusal then matters on
  // the way back, when B has to be started again.
  Main().Transition(ScreenAction("B", "Refused"), {});
  EXPECT_EQ(Current(), "B");
  EXPECT_EQ(Open(ScreenAction("C")), "C");
  // This press finds B, which is refused, so C stays. It still uses B up, and the next press leads
  // to A.
  EXPECT_EQ(Back(), "C");
  EXPECT_EQ(Back(), "A");
  EXPECT_EQ(Back(), "Home");
}

TEST_F(MainControllerTest, AScreenThatFailsToLoadEndsAtHomeWithANotice) {
  // The failures strike at different stages: the reroute, the building of the object, the loading
  // of data, the bundles and the screen's own initialization. Each pass ends at Home, where the
  // next one begins.
  for (const char* failure : {"RerouteIsRefused", "NoObject", "NoController", "LoadThrows", "NoBundle", "BuildFails"}) {
    SCOPED_TRACE(failure);
    EXPECT_EQ(Open(ScreenAction("A", failure)), "Home");
    EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/LOAD_FAILED_TITLE"));
    // The half-built screen must not stay active behind the notice.
    EXPECT_FALSE(FindActive("TestScreen"));
    EXPECT_TRUE(IsScreenFree());
  }
}

TEST_F(MainControllerTest, AScreenThatReroutesSaysWhetherBackLeadsToIt) {
  EXPECT_EQ(Open(ScreenAction("Slot", "Reroute")), "Bonus");
  // Slot was left off the stack when it rerouted, so Home lies directly below Bonus.
  EXPECT_EQ(Back(), "Home");
  EXPECT_EQ(Open(ScreenAction("Slot", "RerouteAndStay")), "Bonus");
  // This time Slot stayed on the stack, and popping brings it up as the previous action.
  EXPECT_EQ(Main().PopPreviousAction()->systemType, "Slot");
}

TEST_F(MainControllerTest, BackSkipsAScreenThatWouldRerouteToTheOneThatThePlayerLeaves) {
  EXPECT_EQ(Open(ScreenAction("A")), "A");
  // Going back from Bonus to Slot would reroute to Bonus again and trap the player, so Slot is
  // passed over. The second visit and the final step to Home show that no Slot or Bonus is left
  // behind on the stack.
  for (int visit = 0; visit < 2; ++visit) {
    EXPECT_EQ(Open(ScreenAction("Slot", "RerouteAndStay")), "Bonus");
    EXPECT_EQ(Back(), "A");
  }
  EXPECT_EQ(Back(), "Home");
}

TEST_F(MainControllerTest, ARerouteWinsAtAnyMomentOfATransitionAndOtherRequestsAreDropped) {
  const sequencer::TransitionData curtain{TransitionType::Configurable, std::string(kDefaultGameTransitionOut)};
  // Tries ten moments, from 0 to 27 frames after the start in steps of three, so that the reroute
  // meets the first transition at different stages.
  for (int framesBefore = 0; framesBefore < 28; framesBefore += 3) {
    Main().Transition(ScreenAction("A"), curtain);
    // Lacks the reroutable flag that B carries below, so it is ignored while A is on its way.
    Main().Transition(ScreenAction("Dropped"), {});
    for (int frame = 0; frame < framesBefore; ++frame) RunFrame();
    const TaskHandle reroute = Main().Transition(ScreenAction("B", "Slow").WithIsReroutable(true), {});
    ASSERT_EQ(Current(), "B") << framesBefore;
    EXPECT_FALSE(reroute.IsRunning());
    // One screen is left: neither A nor the B of the previous pass may remain in the scene.
    EXPECT_THAT(engine->scene.Roots()[0]->GetComponentsInChildren<TestScreen>(true), testing::SizeIs(1));
    EXPECT_TRUE(IsScreenFree());
  }
}

TEST_F(MainControllerTest, ATransitionDismissesDialogsAndHoldsBackNewOnes) {
  for (const bool hasHomeOpened : {true, false}) {
    Get<IViewManager>().SetArrivedAtLobbyOnce(hasHomeOpened);
    Show(DialogPriority::DEFAULT, "open");
    Show(DialogPriority::DEFAULT, "waiting");
    // Removes both the open dialog and the one queued behind it. "new" arrives during the slow
    // load, so the title stays empty until the transition has ended.
    Main().Transition(ScreenAction("A", "Slow"), {});
    Show(DialogPriority::DEFAULT, "new");
    EXPECT_EQ(Title(), "");
    EXPECT_EQ(Current(), "A");
    EXPECT_THAT(DismissAll(), ElementsAre("new"));
  }
}

TEST_F(MainControllerTest, AConfiguredTransitionShowsProgressAndAMissingOneIsSkipped) {
  Main().Transition(ScreenAction("A", "Slow"), {TransitionType::Configurable, std::string(kDefaultGameTransitionOut)});
  // Three seconds fall inside the five that the slow screen takes to load, so the bar is still up.
  RunFor(3);
  ASSERT_TRUE(FindActive("DefaultGameTransitionOut/Sign/Bar"));
  EXPECT_EQ(FindActive("DefaultGameTransitionOut/Sign/Bar")->Require<LoadingBar>().DisplayedPercentage(), 25);
  EXPECT_EQ(Current(), "A");
  EXPECT_FALSE(FindActive("DefaultGameTransitionOut"));

  // An unknown transition must not keep the screen from opening; B comes up without a curtain.
  Main().Transition(ScreenAction("B"), {TransitionType::Configurable, "NoSuchTransition"});
  EXPECT_EQ(Current(), "B");
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(MainControllerTest, AGamesOwnTransitionsComeBeforeTheMapAndTheDefaults) {
  config::GivenConfigs documents;
  documents.documents["ConfigsMap"] = Json::Parse(R"({"Configs": []})");
  // The entries are tried in order against the current and the next action. "Broken" names an
  // unknown system and must match nothing, "FromWallet" fails because the program is at Home, and
  // "ToCoupon" gets its systems from the presets. "AnyReward" stands before "Exact" and therefore
  // wins for A, although "Exact" fits more closely.
  documents.documents["LegacyTransitionsMap"] = Json::Parse(R"({"Transitions": [
      {"Current": {}, "Next": {"System": "NoSuchSystem"}, "TransitionConfigId": "Broken"},
      {"Current": {"System": "Wallet"}, "Next": {"System": "Rewards"}, "TransitionConfigId": "FromWallet"},
      {"Current": {"Preset": "Home"}, "Next": {"Preset": "Coupon"}, "TransitionConfigId": "ToCoupon"},
      {"Current": {"System": "Lobby2"}, "Next": {"System": "Rewards"}, "TransitionConfigId": "AnyReward"},
      {"Current": {"System": "Lobby2"}, "Next": {"System": "Rewards", "SystemType": "A"}, "TransitionConfigId": "Exact"}]})");
  documents.documents["EventActionPresets"] = Json::Parse(R"({"Presets": [
      {"PresetId": "Home", "Action": {"System": "Lobby2"}}, {"PresetId": "Coupon", "Action": {"System": "Coupon"}}]})");
  CoroutineRunner& runner = program->Root().Runner();
  config::ConfigsMap configs(documents, Get<config::YendraSettings>(), runner, Logger::Get("YENDRA"));
  LegacyTransitions legacy(Main(), configs, documents);
  // No frame runs before the first query, so the test relies on CoLoad finishing within this call.
  runner.Start(legacy.CoLoad());
  const auto id = [](const ITransitions& map, const EventAction& next) {
    return map.GetTransitionData(next).transitionId;
  };
  EXPECT_EQ(id(legacy, ScreenAction("A")), "AnyReward");
  EXPECT_EQ(id(legacy, EventAction(EventActionSystem::Coupon)), "ToCoupon");
  EXPECT_EQ(id(legacy, EventAction(EventActionSystem::Game)), kDefaultGameTransitionIn);
  // Unlike Game, the Wallet system gets no default from the legacy map.
  EXPECT_EQ(legacy.GetTransitionData(EventAction(EventActionSystem::Wallet)).type, TransitionType::None);

  // Falls back on the legacy map for whatever its own list does not match: B finds "Own", while A
  // still gets "AnyReward". For Wallet, where the legacy map has no transition, it supplies the
  // default way out.
  Transitions ofGame(legacy);
  ofGame.SetTransitions(Read<std::vector<TransitionMapConfig>>(
      Json::Parse(R"([{"Next": {"System": "Rewards", "SystemType": "B"}, "TransitionConfigId": "Own"}])")));
  EXPECT_EQ(id(ofGame, ScreenAction("B")), "Own");
  EXPECT_EQ(id(ofGame, ScreenAction("A")), "AnyReward");
  EXPECT_EQ(id(ofGame, EventAction(EventActionSystem::Wallet)), kDefaultGameTransitionOut);
}

}  // namespace
}  // namespace velkor::ui
