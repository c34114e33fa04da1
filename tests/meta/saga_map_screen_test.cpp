/*
 * Opens the saga's map, mini map and lobby card in a running game and checks what the scene shows:
 * places, texts, live pages and dialogs. A test usually edits documents or sets an interceptor,
 * starts at home, moves the player on with Complete and opens the map. Complete goes through the
 * server, so the client learns of progress by fetching it. Objects are looked up by name among the
 * active ones, and a node that the view is centred on is expected at a height of -110. The last
 * test needs no game and checks the placing of the mini map's window by numbers alone.
 */
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "framework/event_manager.h"
#include "meta/saga/map/element_lunet_saga_map_decorator.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "server/players/accounts.h"
#include "social/auth/social_auth_flow_controller.h"
#include "tests/support/saga_map_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/transitions.h"

#include <gmock/gmock.h>

namespace velkor::meta {
namespace {

using sequencer::EventActionPreset;
using testing::ElementsAre;
using testing::IsEmpty;

struct SagaMapScreenTest : SagaMapTest {
  // A message stays open unless a test that expects trouble turns this on.
  SagaMapScreenTest() { dismissesMessages = false; }

  void Complete(const SagaNode& node, const std::string& difficultyId = "d1") {
    // The call isn't awaited, so frames have to run until the server has answered. Only then is
    // the state fetched, or it could still lack the completed node.
    Get<SagaApiController>().GetCheatCompleteNodeDifficulty(node, difficultyId).Detach();
    RunFor(0.2);
    Get<SagaApiController>().FetchAllZoneState();
    RunFor(0.2);
  }
  void RestartAtUnlockLevel() {
    // The level is changed on the server's side only. The restart makes the client read it.
    ServerAccount().level = 10;
    StopProgram();
    StartAtHome();
  }
  bool SignInAndOpenMap() {
    StartAtHome();
    Get<social::ISocialAuthFlowController>().Login("test");
    // Turned on only after the login has been asked for, and left on for the rest of the test.
    dismissesMessages = true;
    RunFor(8);
    return ArriveHome() && OpenMap();
  }
  void LeaveMap() {
    std::optional<std::string> loadingScreen;
    // The subscription ends with this function, as the listener writes to a local. A failed ASSERT
    // also ends only this function, not the test that calls it.
    const Subscription leaving = Get<EventManager>().transitionSignal.AddListener(
        [&](const auto&, const sequencer::TransitionData& data) { loadingScreen = data.transitionId; });
    ASSERT_TRUE(Tap("BackButton"));
    ASSERT_TRUE(RunUntil([this] { return !FindActive("SagaMapFrame") && IsHome(); }));
    EXPECT_EQ(loadingScreen, ui::kDefaultGameTransitionOut);
  }
  Vector2 PlaceOf(std::string_view names) {
    const GameObject* object = FindActive(names);
    // The exception fails the test with the missing name, where a null pointer would crash the
    // whole program.
    if (!object) throw std::runtime_error(fmt::format("There is no '{}'.", names));
    return object->Position().XY();
  }
  // Null if no dialog is open. The action belongs to the dialog, so it is read at once and not
  // kept.
  const sequencer::EventAction* DialogAction() {
    const auto* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    return dialog ? dialog->Action() : nullptr;
  }
  /// Completes node A as a challenge would, and opens the mini map.
  void WalkOn(const SagaNode& a, const SagaNode& b) {
    auto& journey = Get<SagaMapMetaModel>();
    // Both states are taken before node A is completed, as the walk starts from how the nodes
    // looked until then.
    journey.nodeStateA = journey.GetNodeClientState(a);
    journey.nodeStateB = journey.GetNodeClientState(b);
    Complete(a);
    Get<sequencer::IActionRouter>().StartAction(Preset(EventActionPreset::SagaMiniMapDialog));
    RunFor(5);
  }
};

TEST_F(SagaMapScreenTest, TheLobbyCardOpensTheMapFromItsLevelOnAndFollowsEveryChallenge) {
  StartAtHome();
  ASSERT_TRUE(TapCard("ElementCard"));
  RunFor(1);
  // Below the unlock level a tap leaves the card locked and opens nothing.
  EXPECT_TRUE(FindActive("ElementCard/Lock"));
  EXPECT_FALSE(FindActive("SagaMapFrame"));

  RestartAtUnlockLevel();
  ASSERT_TRUE(TapCard("ElementCard"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("z1_n1/Avatar") && IsHome(); }));
  LeaveMap();
  EXPECT_FALSE(FindActive("ElementCard/Challenge"));
  TaskScope tasks(Get<CoroutineRunner>());
  for (const std::string number : {"1", "2"}) {
    // The values are parameters and not captures: the lambda is a temporary, and its captures
    // would be gone when the coroutine resumes. The scope is declared outside the loop, so the
    // first task isn't cut off when the second starts.
    tasks.Start([](SagaApiController& api, SagaNode node) -> Task<> { co_await api.CoParticipate(node, "d1", true); }(
                                                              Get<SagaApiController>(), {"z1", "z1_n" + number}));
    RunFor(1);
    EXPECT_EQ(TextOf("ElementCard/Challenge/Text"), "CHALLENGE " + number + " UNDER WAY");
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SagaMapScreenTest, WithoutAMapTheLobbyHasNoCardForIt) {
  documents.edited["SagaMapClient"] = ReadDocument("SagaMapClient").Set("Zones", Json::Array());
  StartAtHome();
  // A tap on another card shows that the lobby has its cards by now, so the missing one isn't just
  // late.
  ASSERT_TRUE(TapCard("MoonWheel"));
  EXPECT_FALSE(FindActive("ElementCard"));
}

TEST_F(SagaMapScreenTest, LeadsFromTheStartToThePlayerFirstThenOpensThereOrAtTheNodeThatIsAskedFor) {
  StartAtHome();
  for (const char* node : {"z1_n1", "z1_n2", "z1_n3"}) Complete({"z1", node});
  // The target is passed as it is, which lets a test ask for a bare "z2" as well. That isn't a
  // node, and the map opens at the player's place.
  const auto at = [this](Json target) {
    sequencer::EventAction action = Preset(EventActionPreset::SagaMap);
    action.actionParams["TargetNode"] = std::move(target);
    return action;
  };
  const Json ridge = Json::Object({{"ZoneId", "z2"}, {"NodeId", "z2_n2"}});
  float start = 0;
  // The place is read when the view opens, since the map has begun to move by the time a later
  // check could run. The first opening starts at z1_n1 and arrives at z1_n4, the node after the
  // three completed ones.
  const Subscription opened =
      Get<EventManager>().subViewOpenedSignal.AddOnce([&](ui::ISubViewController&) { start = PlaceOf("z1_n1").y; });
  ASSERT_TRUE(OpenMap());
  EXPECT_NEAR(start, -110, 1);
  RunFor(2);
  EXPECT_NEAR(PlaceOf("z1_n4").y, -110, 1);
  LeaveMap();

  const std::pair<sequencer::EventAction, const char*> openings[] = {
      {at(ridge), "z2_n2"}, {Preset(EventActionPreset::SagaMap), "z1_n4"}, {at("z2"), "z1_n4"}};
  for (const auto& [action, centred] : openings) {
    ASSERT_TRUE(OpenMap(action));
    EXPECT_NEAR(PlaceOf(centred).y, -110, 1) << centred;
    LeaveMap();
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SagaMapScreenTest, OnlyAnUnlockedNodeOpensItsChallenge) {
  StartAtHome();
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Tap("z1_n2"));
  // That nothing opens can only be seen by giving a dialog time to appear.
  RunFor(1.5);
  EXPECT_FALSE(DialogAction());
  ASSERT_TRUE(Tap("z1_n1"));
  ASSERT_TRUE(RunUntil([this] { return DialogAction(); }, 5));
  EXPECT_EQ(DialogAction()->Param("NodeId").AsText(), "z1_n1");
  EXPECT_EQ(DialogAction()->Param("Source").AsText(), "node");
}

TEST_F(SagaMapScreenTest, TheWidgetCountsTheStarsOfTheZoneInViewAndExplainsTheJourneyOnce) {
  StartAtHome();
  Complete({"z1", "z1_n1"});
  Complete({"z1", "z1_n1"}, "d2");
  Complete({"z1", "z1_n2"});
  ASSERT_TRUE(OpenMap());
  // Three challenges are completed: "d1" at two nodes, which is bronze, and "d2" at one, which is
  // silver. Each difficulty has 18 in this zone, so all three make 54, and the bar is filled to
  // 3/54.
  EXPECT_EQ(TextOf("Stats/Stars"), "3/54");
  EXPECT_EQ(TextOf("Stats/Bronze/Count"), "2/18");
  EXPECT_EQ(TextOf("Stats/Silver/Count"), "1/18");
  EXPECT_NEAR(FindActive("Stats/Fill")->LocalScale().x, 3.0 / 54, 0.001);
  EXPECT_EQ(TextOf("Medals/Bronze/Count"), "2");
  EXPECT_TRUE(FindActive("z1_n1/Star1/Lit"));
  EXPECT_FALSE(FindActive("z1_n1/Star2/Lit"));

  for (int i = 0; i < 4; ++i) SwipeUpTheMap([this] { RunFrame(); });
  RunFor(1);
  // The swipes have brought the next zone into view, and the widget now counts that one, where
  // nothing is completed.
  EXPECT_EQ(TextOf("Stats/Stars"), "0/36");

  ASSERT_TRUE(Tap("QuestionButton"));
  RunFor(1.5);
  ASSERT_TRUE(Tap("Ok"));
  RunFor(2);
  // A single tap on Ok must be enough. A second explanation would still be waiting here.
  EXPECT_TRUE(Get<ui::IDialogQueueManager>().AreDialogsFinished());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SagaMapScreenTest, OnlyPagesNearTheScreenHaveAnElement) {
  // Has to come before the start, which loads the map.
  UseLongMap(8);
  StartAtHome();
  ASSERT_TRUE(OpenMap());
  EXPECT_THAT(LivePages(), ElementsAre("z1", "z0"));
  for (int i = 0; i < 30 && !FindActive("top/Background"); ++i) {
    SwipeUpTheMap([this] { RunFrame(); });
    RunFor(0.5);
    // Checked after each swipe, so that pages are seen to be released on the way and not just at
    // the end. The list runs from the top of the map down.
    EXPECT_LE(LivePages().size(), 3);
  }
  RunFor(2);
  EXPECT_THAT(LivePages(), ElementsAre("top", "z8", "z7"));
  EXPECT_TRUE(FindActive("z8_n6"));
}

TEST_F(SagaMapScreenTest, FillsEveryScreenAndKeepsItsPlaceWhileTheWindowIsResized) {
  StartAtHome();
  ASSERT_TRUE(OpenMap());
  for (const Screen screen : {Screen{2340, 1080}, {1024, 768}, {1280, 720}}) {
    const std::unique_ptr<Graphics> window = MakeNullGraphics(screen);
    engine->scene.System<Drawing>().SetGraphics(window.get());
    engine->frames.RunFor(0.1);
    const GameObject& ground = *FindActive("z1/Ground");
    // The ground spans the width of the screen whatever its shape. All places grow with that
    // scale, so the node's height is -110 times the same factor.
    EXPECT_NEAR(ground.Require<SpriteRenderer>().Size().x * ground.WorldScale().x, screen.Size().x, 1);
    EXPECT_NEAR(PlaceOf("z1_n1").y, -110 * ground.WorldScale().x, 1);
    // Drawing was given a plain pointer, and the window is destroyed at the end of this round.
    engine->scene.System<Drawing>().SetGraphics(nullptr);
  }
}

TEST_F(SagaMapScreenTest, FriendsStandOnThePathAndADragClosesTheirProfile) {
  // Switches the leaderboard to a reply in which the friend has completed two nodes. A friend
  // stands at the node after the completed ones, so one completed node means z1_n2, and two mean
  // z1_n3.
  bool haveMoved = false;
  interceptor = [&](const server::HttpRequest& request) {
    if (!haveMoved || request.path != "saga/z1/leaderboard") return server.Answer(request);
    return server::HttpReply{200,
                             {{"Content-Type", "application/json"}},
                             R"({"Code": "Success", "Friends": [{"ExternalPlayerId": 1002, "NumCompletedNodes": 2}]})"};
  };
  ASSERT_TRUE(SignInAndOpenMap());
  ASSERT_TRUE(RunUntil([this] { return FindActive("z1_n2/Friend"); }, 5));
  ASSERT_TRUE(Tap("z1_n2/Friend"));
  RunFor(1);
  EXPECT_THAT(TextOf("Friend/Profile/Level"), testing::StartsWith("LEVEL "));
  EXPECT_EQ(TextOf("Friend/Profile/Bronze/Count"), "1");
  ASSERT_TRUE(Tap("z1_n2/Friend"));
  RunFor(1);
  EXPECT_FALSE(FindActive("Friend/Profile"));
  ASSERT_TRUE(Tap("z1_n2/Friend"));
  RunFor(1);
  SwipeUpTheMap([this] { RunFrame(); });
  EXPECT_FALSE(FindActive("Friend/Profile"));

  LeaveMap();
  // The map asks for the leaderboard again when it is reopened, so the change shows without a
  // restart.
  haveMoved = true;
  ASSERT_TRUE(OpenMap());
  EXPECT_TRUE(RunUntil([this] { return FindActive("z1_n3/Friend"); }, 5));
  EXPECT_FALSE(FindActive("z1_n2/Friend"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SagaMapScreenTest, AProfileThatFailsOrComesTooLateClosesItsCard) {
  ASSERT_TRUE(SignInAndOpenMap());
  for (const server::Trouble trouble : {server::Trouble::Status, server::Trouble::Delay}) {
    // A status fails at once and is repeated, so that up to three attempts go wrong. A delay is
    // needed only once.
    const int times = trouble == server::Trouble::Status ? 3 : 1;
    server.Misbehave({.path = "saga/profile", .trouble = trouble, .times = times, .seconds = 2});
    ASSERT_TRUE(Tap("z1_n2/Friend"));
    if (trouble == server::Trouble::Delay) {
      // The card must be open before the swipe closes it. The reply comes two seconds after the
      // request, within the wait below, and mustn't open the card again.
      ASSERT_TRUE(RunUntil([this] { return FindActive("Friend/Profile"); }, 1)) << "it opens again after the failure";
      SwipeUpTheMap([this] { RunFrame(); });
    }
    RunFor(4);
    EXPECT_FALSE(FindActive("Friend/Profile")) << EnumName(trouble);
  }
}

TEST_F(SagaMapScreenTest, WhatIsMissingIsLeftOut) {
  documents.edited["SagaPageFoothills"] = {};
  documents.edited["SagaMapClient"] =
      ReadDocument("SagaMapClient")
          .Set("UnlockedNodePrefab", Json::Object({{"Bundle", "dunmarrow/_sagamap/share"}, {"Asset", "Gone"}}));
  StartAtHome();
  dismissesMessages = true;
  ASSERT_TRUE(OpenMap());
  EXPECT_THAT(LivePages(), ElementsAre("z1"));
  // Only the template of unlocked nodes is gone. z1_n1 is left out, while z1_n5, which is locked,
  // still has its number.
  EXPECT_FALSE(FindActive("z1_n1"));
  EXPECT_EQ(TextOf("z1_n5/Number"), "5");
}

TEST_F(SagaMapScreenTest, WithoutItsDocumentsThePlayerIsBackInTheLobby) {
  dismissesMessages = true;
  for (const char* id : {"SagaMapFrameContent", "SagaMapClient"}) {
    SCOPED_TRACE(id);
    documents.edited = {{id, Json()}};
    StartAtHome();
    // Messages from the start don't count, only the one that opening the map causes.
    messages.clear();
    Get<sequencer::IActionRouter>().StartAction(Preset(EventActionPreset::SagaMap));
    ASSERT_TRUE(RunUntil([this] { return !messages.empty() && IsHome(); }, 20));
    EXPECT_TRUE(FindActive("LanternMoor"));
    StopProgram();
  }
}

TEST_F(SagaMapScreenTest, OpensWithoutTheStateATargetAndAZonesBundle) {
  documents.edited["SagaMapClient"] =
      ReadDocument("SagaMapClient").Set("StartNode", Json::Object({{"ZoneId", "z1"}, {"NodeId", "Gone"}}));
  int failedDownloads = 0;
  interceptor = [&](const server::HttpRequest& request) {
    const bool isZone = request.path.find("lanternmire") != std::string::npos;
    if (!isZone && request.path != "saga") return server.Answer(request);
    // Adds one for a zone's bundle and nothing for the state, so the check at the end proves that
    // downloads were tried and failed.
    failedDownloads += isZone;
    server::HttpReply failed;
    failed.status = 500;
    return failed;
  };
  dismissesMessages = true;
  StartAtHome();
  ASSERT_TRUE(OpenMap());
  EXPECT_TRUE(RunUntil([this] { return FindActive("z1_n5/Number"); }, 60));
  EXPECT_GT(failedDownloads, 0);
  LeaveMap();
  // The interceptor refers to the counter above, so the program stops before that is gone.
  StopProgram();
}

TEST_F(SagaMapScreenTest, ARestartReplacesTheDocumentsOfAnOpenMap) {
  documents.edited["SagaMapClient"] = ReadDocument("SagaMapClient");  // read anew at each load
  StartAtHome();
  ASSERT_TRUE(OpenMap());
  // The restart loads new documents while the open map still shows the old ones. The map must open
  // again from the new set.
  Get<EventManager>().restartAppWithStartup.Dispatch();
  ASSERT_TRUE(RunUntil([this] { return FindActive("LanternMoor") && IsHome(); }, 20));
  ASSERT_TRUE(OpenMap());
  EXPECT_TRUE(FindActive("z1_n1/Avatar"));
}

TEST_F(SagaMapScreenTest, TheAvatarWalksToTheNextNodeAlsoIntoAZoneOfAnotherHeight) {
  StartAtHome();
  // The last walk repeats the second. Its first node is complete by then, and the avatar must
  // arrive all the same.
  const std::pair<SagaNode, SagaNode> walks[] = {
      {{"z1", "z1_n1"}, {"z1", "z1_n2"}}, {{"z1", "z1_n5"}, {"z2", "z2_n1"}}, {{"z1", "z1_n5"}, {"z2", "z2_n1"}}};
  for (const auto& [a, b] : walks) {
    WalkOn(a, b);
    EXPECT_LT(Length(PlaceOf("Zone/Avatar") - PlaceOf("Zone/" + b.nodeId)), 1) << b.nodeId;
    // The window may be a little off the avatar, because it doesn't go beyond the sides of the
    // zone.
    EXPECT_LT(Length(PlaceOf("Zone/Avatar") - PlaceOf("Window")), 100) << b.nodeId;
    EXPECT_NE(TextOf("Tasks/Text"), "");
    ASSERT_TRUE(Tap("Ok"));
    RunFor(1);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SagaMapScreenTest, AStaticMiniMapAddsTheZoneAboveWhereItsWindowReachesIt) {
  StartAtHome();
  for (const auto& [node, hasSky] : {std::pair("z2_n2", false), {"z2_n4", true}}) {
    // The cheat moves the player's target without completing any challenge.
    Get<SagaMapMetaModel>().cheatUnlockedNode = {"z2", node};
    Get<sequencer::IActionRouter>().StartAction(
        Preset(EventActionPreset::SagaMiniMapDialog).WithActionId("SagaStaticMiniMapDialog"));
    RunFor(2);
    EXPECT_LT(Length(PlaceOf(std::string(node) + "/Avatar") - PlaceOf("Window")), 1);
    // Only around the upper node does the window reach past the top of zone z2, so only then is
    // the zone above created.
    EXPECT_EQ(FindActive("z3/Ground") != nullptr, hasSky);
    ASSERT_TRUE(Tap("Ok"));
    RunFor(1);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST(SagaMiniMapTest, TheWindowStaysWithinTheZonesSidesAndLowerEdge) {
  // Places are measured from the middle of the zone. A zone 1500 wide and a window 1000 wide leave
  // the centre 250 to either side, and heights of 2000 and 800 leave 600 downwards. There is no
  // upper limit, so 700 stays 700. A destination further out than the node draws the centre
  // inwards by the difference: for a node at 400 and a destination at 450 it is 250 - 50 = 200.
  const struct {
    Vector2 node;
    float destinationX;
    Vector2 centre;
  } cases[] = {{{400, 700}, 400, {250, 700}}, {{-100, -900}, -100, {-100, -600}}, {{400, 0}, 450, {200, 0}},
               {{400, 0}, 300, {250, 0}},     {{-400, 0}, -450, {-200, 0}},       {{-400, 0}, 0, {-250, 0}}};
  for (const auto& c : cases) EXPECT_EQ(GetMiniMapCentre({1500, 2000}, {1000, 800}, c.node, c.destinationX), c.centre);
}

}  // namespace
}  // namespace velkor::meta
