/*
 * Checks what a player is offered when chips or gems run out: first what is free, and the store
 * only when nothing free is left. The server is told to fail in certain ways, and the balances on
 * the server show whether a gift has really arrived.
 */
#include "meta/offers/triggered_offer_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/support/hud_fixture.h"

namespace velkor::meta {
namespace {

using FreeGiftsTest = HudTest;

TEST_F(FreeGiftsTest, APlayerWithoutChipsSeesWhatIsFreeBeforeTheStore) {
  dismissesMessages = true;
  // Without an award for the trigger, the free punch cards come next.
  server.Misbehave({.path = "triggeredaward", .trouble = server::Trouble::Status, .times = 0, .status = 404});
  const auto runOut = [this] { Get<TriggeredOfferController>().OfferChips(false); };
  const Decimal before = ServerChips();

  runOut();
  ASSERT_TRUE(RunUntil([this] { return FindActive("PunchCardsDialog"); }, 10));
  RunFor(2);  // the cards are dealt
  ASSERT_TRUE(Tap("PunchCardsDialog/Ok"));
  ASSERT_TRUE(RunUntil([this] { return !FindActive("PunchCardsDialog"); }, 10));
  const Decimal withGift = ServerChips();
  EXPECT_GT(withGift, before);

  // A server that fails has no gift either, also when its first reply is lost.
  server.Behave();
  // The first reply is lost and the repeated request meets a failing server. The cards are already
  // used, so the hourly bonus is next, and after it just the store.
  server.Misbehave({.path = "triggeredaward", .trouble = server::Trouble::NoAnswer});
  server.Misbehave({.path = "triggeredaward", .trouble = server::Trouble::Status, .times = 0, .status = 503});
  runOut();
  EXPECT_TRUE(RunUntil([&] { return ServerChips() > withGift; }, 10)) << "the hourly bonus";
  EXPECT_TRUE(MetersReachTheServersBalances(8));

  runOut();
  EXPECT_TRUE(RunUntil([this] { return FindActive("StoreDialog"); }, 10));
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/LOW_FUNDS_TITLE", "DIALOG/LOW_FUNDS_TITLE"));
}

TEST_F(FreeGiftsTest, AGiftWhoseReplyIsLostReachesThePlayerAndNoStoreOpensInItsPlace) {
  dismissesMessages = true;
  using enum server::Trouble;
  // A single failure is made up for by the repeated request, so the dialog appears. With two lost
  // replies it does not, yet the chips still arrive and the meters follow.
  for (const auto& [trouble, times] : {std::pair(Status, 1), {NoAnswer, 1}, {NoAnswer, 2}}) {
    // Starts each round at zero, so that any chips found afterwards must come from this gift.
    ServerChips() = 0;
    server.Misbehave({.path = "triggeredaward", .trouble = trouble, .times = times});
    Get<TriggeredOfferController>().OfferChips(false);
    EXPECT_EQ(RunUntil([this] { return FindActive("AwardDialog"); }, 15), times == 1)
        << "the repeated request brings it";
    for (int taps = 0; taps < 5 && FindActive("AwardDialog"); ++taps) static_cast<void>(Tap("AwardDialog/Ok", 2));
    EXPECT_GT(ServerChips(), 0);
    EXPECT_TRUE(MetersReachTheServersBalances(15));
  }
  // Three rounds bring only one message.
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/REQUEST_UNANSWERED_TITLE"));
}

TEST_F(FreeGiftsTest, APlayerWithoutGemsIsOfferedTheDailyGiftUntilItIsCollected) {
  // Answers whether the dialog has opened within a second.
  const auto runOut = [this] {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::LowPremiumDialog);
    RunFor(1);
    return FindActive("LowPremiumDialog") != nullptr;
  };
  ASSERT_TRUE(runOut());
  ASSERT_TRUE(Tap("LowPremiumDialog/Gift"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("PunchCardsDialog"); }, 10));
  RunFor(2);  // the cards are dealt
  ASSERT_TRUE(Tap("PunchCardsDialog/Ok"));
  ASSERT_TRUE(RunUntil([this] { return !FindActive("PunchCardsDialog"); }, 10));

  ASSERT_TRUE(runOut());
  // The gift has been collected, so only the way to the store remains.
  EXPECT_FALSE(FindActive("LowPremiumDialog/Gift"));
  ASSERT_TRUE(Tap("LowPremiumDialog/Ok"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("StoreDialog"); }, 10));
}

}  // namespace
}  // namespace velkor::meta
