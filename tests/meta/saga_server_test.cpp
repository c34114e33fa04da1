// The saga's models in the whole client, against the local server.

#include "meta/saga/friends/saga_leaderboards.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "network/models/common_response.h"
#include "tests/social/edition_fixture.h"
#include "tests/support/edited_documents.h"

namespace velkor::meta {
namespace {

using server::Trouble;
using testing::ElementsAre;
using testing::IsEmpty;

const SagaNode kFirst{"z1", "z1_n1"}, kSecond{"z1", "z1_n2"};

// Ends with a value in result, which callers poll for. The task is taken by value so that it lives
// in the coroutine's own frame, while result is a reference and has to be there until the task has
// ended.
template <class T>
Task<> CoStore(Task<T> task, std::optional<T>& result) {
  result = co_await std::move(task);
}

// The player's own row becomes "me", so expected lists show its rank without knowing the player's
// name. The order is kept.
template <class Item>
std::vector<std::string> NamesOf(const std::vector<Item>& items) {
  std::vector<std::string> names;
  for (const Item& item : items) names.push_back(item.isSelf ? "me" : item.user.firstName);
  return names;
}

struct SagaServerTest : social::EditionTest {
  SagaServerTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
    interceptor = [this](const server::HttpRequest& request) {
      // Other traffic passes unrecorded and unaltered, so requests and forcedBody concern the saga
      // alone.
      if (!request.path.starts_with("saga")) return server.Answer(request);
      requests.push_back(request.path + (request.query.empty() ? "" : "?") + request.query);
      server::HttpReply reply = server.Answer(request);
      // The server has handled the request by now; just the body is replaced, and the rest of its
      // reply stays.
      if (!forcedBody.empty()) reply.body = forcedBody;
      return reply;
    };
  }
  // Stops here rather than in a base class, because the hooks set above use documents, requests
  // and forcedBody, which are destroyed as soon as this body ends.
  ~SagaServerTest() override { StopProgram(); }

  template <class T>
  T Await(Task<T> task) {
    // Declared before the scope, so that it is destroyed after it. If the task doesn't end in
    // time, the expectation fails and the caller gets T(), such as an empty list or false.
    std::optional<T> result;
    TaskScope tasks(Get<CoroutineRunner>());
    tasks.Start(CoStore(std::move(task), result));
    EXPECT_TRUE(RunUntil([&] { return result.has_value(); }, 10));
    return result.value_or(T());
  }
  void Complete(const SagaNode& location, const std::string& difficultyId) {
    // The cheat runs detached, so the first pause gives it time to reach the server before the
    // state is fetched.
    Api().GetCheatCompleteNodeDifficulty(location, difficultyId).Detach();
    RunFor(0.2);
    Api().FetchAllZoneState();
    RunFor(0.2);
  }
  std::vector<std::string> TakeRequests() { return std::exchange(requests, {}); }

  SagaApiController& Api() { return Get<SagaApiController>(); }
  SagaLeaderboards& Boards() { return Get<SagaLeaderboards>(); }
  SagaMapMetaModel& Journey() { return Get<SagaMapMetaModel>(); }

  EditedDocuments documents{*this};
  std::vector<std::string> requests;
  std::string forcedBody;
};

TEST_F(SagaServerTest, ProgressAndTheRunningChallengeComeBackAtTheNextStart) {
  StartAtHome("partner");
  EXPECT_THAT(TakeRequests(), ElementsAre("saga?sagaZoneIds=z0,z1,z2,z3,z4,z5,z6", "saga"));
  EXPECT_FALSE(Await(Api().CoParticipate(kSecond, "d1"))) << "it is locked";
  Complete(kFirst, "d2");
  ASSERT_TRUE(Await(Api().CoParticipate(kFirst, "d3")));
  EXPECT_EQ(Get<SagaQuestModel>().CurrentDifficultyId(), "d3");
  EXPECT_THAT(messages, ElementsAre("DIALOG/REQUEST_FAILED_TITLE"));

  // The second start makes new models, so what they show has to have outlasted the first program:
  // d2 completed counts as one silver and opens the second node, while the target is the first,
  // where d3 still runs.
  StopProgram();
  StartAtHome("partner");
  EXPECT_EQ(Get<SagaMetaModel>().SilverCount(), 1);
  EXPECT_EQ(Journey().GetFurthestPlayableLocation(), kSecond);
  EXPECT_EQ(Journey().TargetLocation(), kFirst);
  EXPECT_EQ(Journey().GetMinBet(kFirst, "d3"), 1000);
  EXPECT_EQ(Get<SagaQuestModel>().GetSagaTaskGoalPoint("t2"), 10);
}

TEST_F(SagaServerTest, EditionsWithoutTheSagaAskNothing) {
  for (const char* name : {"social", "partner"}) {
    configure = [](AppConfig& config) { config.sagaEnabled = config.socialAuthProvider != SocialAuthProvider::Brask; };
    // A new folder in each round keeps the second edition from starting with the first one's
    // profile. The program stops at the end of the round, before the folder goes.
    const TemporaryFolder folder;
    profileFolder = folder.Path();
    StartAtHome(name);
    EXPECT_FALSE(Journey().Map().IsAvailable()) << name;
    EXPECT_THAT(Await(Boards().CoGetNodeLeaderboard(kFirst)), IsEmpty());
    EXPECT_THAT(TakeRequests(), IsEmpty()) << name;
    StopProgram();
  }
}

TEST_F(SagaServerTest, TheLobbyOpensWhenTheStateCannotBeHad) {
  for (const Trouble trouble : {Trouble::Status, Trouble::Dropped, Trouble::NoAnswer}) {
    SCOPED_TRACE(EnumName(trouble));
    server.Misbehave({.path = "saga", .trouble = trouble, .times = 2});
    StartProgram();
    ASSERT_TRUE(RunUntil([this] { return IsHome(); }, 8));
    // Leaves late replies and repeats time to raise a message; without it the empty list would
    // prove little.
    RunFor(5);
    EXPECT_EQ(Journey().TargetLocation(), kFirst);
    EXPECT_THAT(messages, IsEmpty());
    StopProgram();
  }
}

TEST_F(SagaServerTest, TheLobbyOpensWhenTheStateIsUnreadable) {
  forcedBody = R"({"CurrentZone": )";
  StartAtHome("partner");
  RunFor(5);
  EXPECT_EQ(requests.size(), 4) << "two, each repeated once: the server has no other reply";
  EXPECT_THAT(messages, IsEmpty());
}

TEST_F(SagaServerTest, TheLobbyOpensWhenADocumentCannotBeHad) {
  for (const std::string id : {"SagaMapClient", "SagaMapFrameContent", "SagaClientOptions", "SagaPageLanternMire",
                               "SagaChallengesLanternMire"}) {
    SCOPED_TRACE(id);
    // Assigning the whole collection undoes the previous round's edit, so one document is null at
    // a time. With any but SagaMapClient gone, the map is available and the challenge in z2 is
    // still found.
    documents.edited = {{id, Json()}};
    StartAtHome("partner");
    EXPECT_EQ(Journey().Map().IsAvailable(), id != "SagaMapClient");
    EXPECT_EQ(Journey().GetChallengeDifficultyConfig({"z2", "z2_n1"}, "d1") != nullptr, id != "SagaMapClient");
    StopProgram();
  }
}

TEST_F(SagaServerTest, LeaderboardsShowFriendsAndThePlayersCurrentRow) {
  StartAtHome("partner");
  EXPECT_THAT(Await(Boards().CoGetZoneLeaderboard("z1")), IsEmpty()) << "a guest";
  SignIn();
  requests.clear();
  EXPECT_THAT(NamesOf(Await(Boards().CoGetZoneLeaderboard("z1"))), ElementsAre("Ben", "Dora", "me"));
  EXPECT_THAT(NamesOf(Await(Boards().CoGetZoneLeaderboard("z3"))), ElementsAre("Chiyo"));
  EXPECT_THAT(NamesOf(Await(Boards().CoGetNodeLeaderboard(kSecond))), ElementsAre("Chiyo", "Ben"));
  // The first request goes without ids and is repeated with those of the three friends; z3 and the
  // nodes of z1 then take one request each.
  EXPECT_THAT(TakeRequests(),
              ElementsAre("saga/z1/leaderboard", "saga/z1/leaderboard?ids=1002,1003,1004&sendingFriends=true",
                          "saga/z3/leaderboard", "saga/z1/leaderboard/batch"));

  Complete(kFirst, "d3");
  Complete(kSecond, "d1");
  requests.clear();
  // Nothing is fetched here, though the first node wasn't asked for before: the request for the
  // second was a batch for the zone. The player's row follows the new progress, from third to
  // second place in z1.
  EXPECT_THAT(NamesOf(Await(Boards().CoGetNodeLeaderboard(kFirst))), ElementsAre("Chiyo", "me", "Ben", "Dora"));
  EXPECT_THAT(NamesOf(Await(Boards().CoGetZoneLeaderboard("z1"))), ElementsAre("Ben", "me", "Dora"));
  EXPECT_THAT(TakeRequests(), IsEmpty());
}

TEST_F(SagaServerTest, ALeaderboardThatFailsIsAskedForAgain) {
  StartAtHome("partner");
  SignIn();
  // NeedExternalIds earns one repeat, and the same answer again ends it; the other code isn't
  // repeated. The second case still sends its request, so a failure isn't kept as an empty board.
  const struct {
    const char* body;
    size_t requests;
  } cases[] = {{R"({"Code": "NeedExternalIds"})", 2}, {R"({"Code": "Later"})", 1}};
  for (const auto& c : cases) {
    forcedBody = c.body;
    requests.clear();
    EXPECT_THAT(Await(Boards().CoGetNodeLeaderboard(kFirst)), IsEmpty());
    EXPECT_EQ(requests.size(), c.requests) << c.body;
  }
  // Emil is no friend, and has to be looked up.
  forcedBody = R"({"Code": "Success", "NodeLeaderboards": {"z1_n1": [
      {"ExternalPlayerId": 1002, "HighScore": 1}, {"ExternalPlayerId": 1005, "HighScore": 2}]}})";
  // Sorted by score, not in the order sent: 1005 with 2 comes before 1002 with 1.
  EXPECT_THAT(NamesOf(Await(Boards().CoGetNodeLeaderboard(kFirst))), ElementsAre("Emil", "Ben"));
}

TEST_F(SagaServerTest, CallersShareAProfileRequestAndOutliveOneAnother) {
  StartAtHome("partner");
  SignIn();
  messages.clear();
  server.Misbehave({.path = "saga/profile", .trouble = Trouble::Status, .times = 3});
  EXPECT_FALSE(Await(Boards().CoRequestProfile("1003")));
  EXPECT_THAT(messages, IsEmpty());

  server.Misbehave({.path = "saga/profile", .trouble = Trouble::NoAnswer});
  TaskScope tasks(Get<CoroutineRunner>());
  // The outer optional tells whether the caller has finished, the inner one whether it got a
  // profile.
  std::optional<std::optional<PlayerSagaProfile>> first, second;
  requests.clear();
  const TaskHandle closed = tasks.Start(CoStore(Boards().CoRequestProfile("1003"), first));
  tasks.Start(CoStore(Boards().CoRequestProfile("1003"), second));
  RunFor(1);
  EXPECT_EQ(requests.size(), 1);
  // Both callers wait for one unanswered request here. Stopping the one who came first must not
  // take the reply from the other.
  closed.Stop();
  ASSERT_TRUE(RunUntil([&] { return second.has_value(); }, 5));
  EXPECT_EQ(second->value().name, "Chiyo Hara");
  EXPECT_EQ(second->value().level, 12);
  EXPECT_EQ(second->value().numCompletedDifficulties.At("d3"), 2);
}

}  // namespace
}  // namespace velkor::meta
