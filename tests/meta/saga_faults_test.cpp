/*
 * Plays saga challenges to their end while a document, a request or the feature itself is taken
 * away, and checks that slot and lobby still work. A test sets up what is missing through the
 * fixture's `documents`, `interceptor` or `edition`, then creates a player with completed nodes,
 * starts a short challenge and ends it with a losing spin. What follows is judged by the dialogs
 * that the spin leads to and by whether the slot can be used and left.
 */
#include "tests/meta/saga_challenge_fixture.h"

namespace velkor::meta {
namespace {

using testing::IsEmpty;

// Without a request, the entry is a missing document. With one, the document stays and matching
// requests fail, so the name is only a label. It also becomes the name of the test, so it must be
// unique and made of letters, digits or underscores.
struct SagaFault {
  const char* name;               // also the id of the document that can't be had, unless there is a request
  std::string_view request = {};  // a part of its method, path and query
  bool isWon = true;
  bool isSignedIn = false;
  server::Delivery delivery = server::Delivery::Whole;  // of the status 500
};
// GoogleTest finds this by argument lookup and prints the name in failures instead of the bytes of
// the struct.
void PrintTo(const SagaFault& fault, std::ostream* out) { *out << fault.name; }

struct SagaFaultTest : SagaChallengeTest, testing::WithParamInterface<SagaFault> {};

/// The last challenge of a zone ends, and the player joins the one that is offered next.
TEST_P(SagaFaultTest, TheSlotStillSpinsAndTheLobbyStillOpens) {
  const SagaFault& fault = GetParam();
  if (fault.isSignedIn) SignIn();
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4"});
  StartShortChallenge("z1_n5", fault.isWon);
  int failures = 0;
  if (fault.request.empty()) documents.edited[fault.name] = {};
  interceptor = [&](const server::HttpRequest& request) {
    // The question mark is there even when the query is empty. "saga?" thus matches the path that
    // ends in "saga" with or without a query, but not "saga/z2/z2_n1/d1".
    const std::string line = fmt::format("{} {}?{}", request.method, request.path, request.query);
    // The last attempt succeeds, for requests that the player is asked to repeat.
    if (fault.request.empty() || line.find(fault.request) == std::string::npos || ++failures > 8)
      return server.Answer(request);
    server::HttpReply failed;
    failed.status = 500;
    failed.delivery = fault.delivery;
    return failed;
  };

  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(StartLosingSpin());
  // The dialog may be the very thing that is missing, so a slot that waits for input ends the
  // reading too.
  ReadDialogsUntil([this] { return OpenDialog() == "SagaChallengeDialog" || IsIn(slots::SpinState::WaitingForInput); });
  if (OpenDialog() == "SagaChallengeDialog") Tap("SagaChallengeDialog/Ok", 1);
  RunFor(3);
  ReadDialogsUntil([this] { return IsHome() && (!SlotContext() || IsIn(slots::SpinState::WaitingForInput)); });
  if (!SlotContext()) ASSERT_TRUE(OpenSlot());  // the connection dialog has restarted the game

  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(LeaveSlot());
  EXPECT_EQ(ClientChips(), ServerChips());
  // Without a single failure the request pattern has matched nothing, and the test would have
  // passed untried.
  if (!fault.request.empty()) EXPECT_GT(failures, 0);
  // The interceptor refers to locals of this test, so the program stops while they still exist.
  StopProgram();
}

INSTANTIATE_TEST_SUITE_P(
    , SagaFaultTest,
    testing::ValuesIn(std::vector<SagaFault>{
        {"State", "saga?"},
        {"Zones", "saga?sagaZoneIds"},
        {"Join", "saga/z2/z2_n1/d1"},
        {.name = "ZonesUnanswered", .request = "saga?sagaZoneIds=z1", .delivery = server::Delivery::Nothing},
        {.name = "Leaderboard", .request = "leaderboard", .isSignedIn = true},
        {"Bundle", "challenges"},
        {"SagaMapClient"},
        {"SagaMapFrameContent"},
        {"SagaClientOptions"},
        {"SagaChallengesLanternMire"},
        {"SagaChallengesStoneRidge"},
        {"SagaPageLanternMire"},
        {"SagaQuest"},
        {"SagaQuestWidget"},
        {"SagaChallengeDialog"},
        {"SagaCompleteDialog"},
        {"SagaZoneCompleteDialog"},
        {"SagaZoneUnlockDialog"},
        {"SagaMiniMapDialog"},
        {"AwardDialog"},
        {.name = "SagaFailedDialog", .isWon = false}}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(SagaChallengeTest, AMapThatIsMissingAtTheStartComesWithTheNextScreen) {
  CreatePlayer();
  StartShortChallenge("z1_n1");
  documents.edited["SagaMapClient"] = {};
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // From here on the map can be had again. Without it the spin would lead to "AwardDialog"
  // instead, as the next test shows, so "SagaCompleteDialog" proves that the map has been loaded
  // since.
  documents.edited.clear();
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(StartLosingSpin());
  EXPECT_TRUE(WaitForDialog("SagaCompleteDialog"));
}

TEST_F(SagaChallengeTest, WhatAChallengeHasWonIsShownWithoutTheWidgetOrTheMap) {
  for (const auto& [missing, dialog] :
       {std::pair("SagaQuestWidget", "SagaCompleteDialog"), {"SagaMapClient", "AwardDialog"}}) {
    // The assignment drops the edit of the round before, so that only one document is missing at a
    // time.
    documents.edited = {{missing, {}}};
    CreatePlayer();
    StartShortChallenge("z1_n1");
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(StartLosingSpin());
    EXPECT_THAT(ReadDialogsOfSpin(), testing::Contains(dialog)) << missing;
    StopProgram();
  }
}

TEST_F(SagaChallengeTest, TheSpinEndsWithoutTheFinalDialog) {
  documents.edited["SagaCompleteAllDialog"] = {};
  // Everything before "z2_n4" is complete, so the challenge there ends its zone, and the zone's
  // own dialog must still come.
  CreatePlayer({"z1_n1", "z1_n2", "z1_n3", "z1_n4", "z1_n5", "z2_n1", "z2_n2", "z2_n3"});
  StartShortChallenge("z2_n4");
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(StartLosingSpin());
  EXPECT_THAT(ReadDialogsOfSpin(), testing::Contains("SagaZoneCompleteDialog"));
  EXPECT_TRUE(LeaveSlot());
}

TEST_F(SagaChallengeTest, AChallengeAtANodeThatTheMapLacksDoesNotRestartTheGame) {
  // Only the client's map gets the new id. The server still runs the challenge at "z1_n2", a node
  // that the client then can't find.
  documents.EditText("SagaMapClient", "z1_n2", "z1_other");
  for (const bool isWon : {true, false}) {
    SCOPED_TRACE(isWon);
    CreatePlayer({"z1_n1"});
    StartShortChallenge("z1_n2", isWon);
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(StartLosingSpin());
    ReadDialogsOfSpin();
    EXPECT_THAT(messages, IsEmpty());
  }
}

TEST_F(SagaChallengeTest, EditionsWithoutTheSagaShowNoTraceOfIt) {
  for (const char* name : {"social", "regional"}) {
    SCOPED_TRACE(name);
    // Each edition gets a profile of its own, so nothing that one has saved shows up in the other.
    const TemporaryFolder folder;
    profileFolder = folder.Path();
    edition = name;
    Names requests;
    interceptor = [&](const server::HttpRequest& request) {
      if (request.path.find("saga") != std::string::npos) requests.push_back(request.path);
      return server.Answer(request);
    };
    // Lists the path of an object once for each of its components, which is enough to tell whether
    // there are any.
    const auto traces = [this] {
      Names paths;
      for (const GameObject* root : engine->scene.Roots()) {
        for (const Component* component : root->GetComponentsInChildren<Component>()) {
          if (component->Object().Path().find("Saga") != std::string::npos) paths.push_back(component->Object().Path());
        }
      }
      return paths;
    };
    CreatePlayer();
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    EXPECT_THAT(traces(), IsEmpty());
    ASSERT_TRUE(OpenSlot());
    Force({"NoWin"});
    ASSERT_TRUE(Spin());
    EXPECT_THAT(traces(), IsEmpty());
    EXPECT_THAT(requests, IsEmpty());
    StopProgram();
  }
}

}  // namespace
}  // namespace velkor::meta
