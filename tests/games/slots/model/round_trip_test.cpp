/*
 * Runs whole exchanges between the slot's model and its server interface: a request goes out, the
 * test supplies the reply, and the latest spin shows what was published. Online cases use the
 * recording API of the fixture, where a request stays pending until it is answered. The offline
 * case reads its replies from files instead. Failures are checked for what they leave behind as
 * well as for their result.
 */
#include "base/files.h"
#include "base/random.h"
#include "engine/resources.h"
#include "games/slots/model/server/local_slots_api_controller.h"
#include "games/slots/model/slots_response_requester.h"
#include "tests/games/slots/model/slot_context_fixture.h"

namespace velkor::slots::test {
namespace {

using testing::ElementsAre;

struct RoundTripTest : SlotContextTest {
  SlotsResponseRequester& Requester() { return Slot<SlotsResponseRequester>(); }
  std::string Shown() { return Text(Slot<LatestSpinSource>().Get().finalPlayfield); }
  // The task must have sent its request by the time Begin returns, because the answer goes to the
  // newest entry. If it has not finished after one more frame, value() throws on the empty
  // optional.
  bool Spin(Json reply) {
    const auto result = Begin(Requester().CoRequestSpin());
    api.requests.back().answer(std::move(reply));
    RunFrame();
    return result->value();
  }
};

// The pending cheat sends the first spin to the cheat path and is used up by it, so the second one
// is an ordinary spin with the same bet.
TEST_F(RoundTripTest, ASpinCarriesTheBetAndAPendingCheatOnce) {
  ASSERT_TRUE(Open());
  EXPECT_THAT(context->CheckBindings(), ElementsAre());
  Slot<games::GameCheatResolver>().upcomingCheat = "BigWin";
  EXPECT_TRUE(Spin(MakeReply("A")));
  EXPECT_TRUE(Spin(MakeReply("B")));
  EXPECT_EQ(api.requests.at(0).text, R"(Moor/cheat {"CLP":[30,30,1],"CHEAT":"BigWin"})");
  EXPECT_EQ(api.requests.at(1).text, R"(Moor/spin {"CLP":[30,30,1]})");
  EXPECT_EQ(Shown(), "B");
}

TEST_F(RoundTripTest, TumblesArePublishedWhenDequeuedInTheOrderOfTheirRequests) {
  ASSERT_TRUE(Open());
  Requester().EnqueueTumble();
  Requester().EnqueueTumble();
  // The second tumble is answered first, yet the dequeue keeps waiting for the first and nothing
  // is shown. This keeps a fast reply from overtaking an earlier one.
  api.requests.at(1).answer(MakeReply("Second"));
  const auto first = Begin(Requester().CoDequeueResponse());
  RunFrame();
  EXPECT_EQ(Shown(), "");

  api.requests.at(0).answer(MakeReply("First"));
  RunFrame();
  EXPECT_EQ(*first, true);
  EXPECT_EQ(Shown(), "First");
  EXPECT_TRUE(Wait(Requester().CoDequeueResponse()));
  EXPECT_EQ(Shown(), "Second");

  Requester().EnqueueTumble();
  api.requests.at(2).answer(Json());
  EXPECT_FALSE(Wait(Requester().CoDequeueResponse()));
}

// The replies fail in different ways: no value, a result code other than 1, no reels, and symbol
// index 9 where the mapping holds just B. The successful spin before each gives "A" as the value
// that has to survive.
TEST_F(RoundTripTest, AFailedSpinPublishesNothingAndOffersARestart) {
  for (const Json& reply : {Json(), MakeReply("B", 0, R"("ResultCode": 2)"), MakeReply("B", 0, R"("Reels": null)"),
                            MakeReply("B", 0, R"("Reels": [[9]])")}) {
    ASSERT_TRUE(Open());
    ASSERT_TRUE(Spin(MakeReply("A")));
    dismissesMessages = false;
    EXPECT_FALSE(Spin(reply)) << reply;
    EXPECT_EQ(Shown(), "A");
    // Closing the slot leaves its dialog with nothing to restart.
    Slot<ContextView>().Object().Destroy();
    // Clearing the list after the slot is destroyed means that the final check sees only messages
    // recorded from here on.
    messages.clear();
    dismissesMessages = true;
    RunFor(2);
    EXPECT_THAT(messages, ElementsAre("DIALOG/GENERIC_RESTART_TITLE")) << reply;
  }
}

TEST_F(RoundTripTest, AStateThatCannotBePlayedIsNotKept) {
  const Json good = api.state;
  const std::pair<const char*, const char*> kFaults[] = {{"ResultCode", "2"},
                                                         {"CostToPlay", "0"},
                                                         {"ValidBetMultipliers", "[]"},
                                                         {"ValidBetMultipliers", "[1, -2]"},
                                                         {"LastSpinPaddedSymbols", "[[0]]"}};
  for (const auto& [key, value] : kFaults) {
    // Each fault is set on a fresh copy of the good state, so that no earlier fault can cause the
    // rejection. A single negative multiplier beside a valid one is enough.
    api.state = Json(good).Set(key, Json::Parse(value));
    EXPECT_FALSE(Open()) << key;
    EXPECT_FALSE(Slot<Source<BasicSlotsState>>().IsSet());
  }
}

TEST_F(RoundTripTest, AnOfflineSlotDrawsFromItsTwoFiles) {
  // The local controller does not belong to this slot, but Wait runs its tasks on the open
  // context's runner.
  ASSERT_TRUE(Open());
  const TemporaryFolder folder;
  std::filesystem::create_directory(folder / "Data");
  WriteFile(folder / "Data" / "CartSlots_Spin_1.json", R"({"BonusId": "1"})");
  WriteFile(folder / "Data" / "CartSlots_Spin_2.json", R"({"BonusId": "2", "ResultCode": 2})");
  WriteFile(folder / "Data" / "CartSlots_State.json", "{}");
  WriteFile(folder / "Data" / "TornSlots_State.json", "{");
  Resources resources;
  resources.AddFolder(folder.Path());
  Random random(1);
  LocalSlotsApiController local(resources, random, Logger::Get("NETWORK"));

  std::set<std::string> drawn;
  for (int i = 0; i < 10; ++i) {
    const auto spin = Wait(local.DoSpin("Cart", {}));
    // Neither file supplies a 1: the first has no result code and the second says 2. The
    // controller reports success for whatever file it could read.
    EXPECT_EQ(spin->resultCode, 1);
    drawn.insert(spin->bonusId);
  }
  EXPECT_THAT(drawn, ElementsAre("1", "2"));
  EXPECT_EQ(Wait(local.GetState("Cart"))->resultCode, 1);
  // The last id would lead to the existing Cart file if it were joined into a path, yet it gets
  // result code 0 like the absent and the malformed file.
  for (const char* gameId : {"Missing", "Torn", "../Data/Cart"}) {
    EXPECT_EQ(Wait(local.GetState(gameId))->resultCode, 0) << gameId;
  }
}

}  // namespace
}  // namespace velkor::slots::test
