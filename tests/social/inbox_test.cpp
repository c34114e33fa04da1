/*
 * Follows letters from the server and news from the configuration until they are rows in the
 * inbox, and checks how they are counted, collected and kept in order. InboxMetaModel holds the
 * letters, and InboxSystem makes rows of them and the news. The tests open the inbox through the
 * action router and wait before they tap a row. Those based on EditedProgramTest start the program
 * themselves, because configuration and edition have to be set before.
 */
#include "meta/collections/collection_data_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/inbox/inbox_api_controller.h"
#include "social/inbox/inbox_system.h"
#include "tests/support/edited_program_fixture.h"
#include "tests/support/hud_fixture.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::social {

namespace {

using InboxTest = HudTest;

TEST_F(InboxTest, ALetterIsCollectedOnceAlsoWhenTheReplyIsLost) {
  const Json prize = server.GetWorld().ReadRules("Letters")[0]["Prize"];
  // The level has to be set before the letters are fetched; it also decides the bet by which the
  // prize is reckoned below.
  ServerAccount().level = 4;
  // The task runs on by itself while RunUntil drives the program.
  Get<InboxApiController>().GetServerMessages().Detach();
  ASSERT_TRUE(RunUntil([this] { return !Get<InboxMetaModel>().UnReadsServerMessages().empty(); }));
  // Kept now, because the letter is gone from the model once it is collected.
  const std::string id = Get<InboxMetaModel>().ServerMessages().front().id;
  const Decimal before = ServerChips();

  // The reply to the collection gets lost, yet the player must see the award.
  server.Misbehave({.path = "inbox/trigger", .trouble = server::Trouble::Dropped});
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
  RunFor(1.5);
  ASSERT_TRUE(Tap("Row1/Button"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog"); }));
  EXPECT_TRUE(Get<InboxMetaModel>().ServerMessages().empty());

  // Collects the same letter a second time, past the inbox, which no longer shows it.
  Get<InboxApiController>().CollectAward(id).Detach();
  RunFor(1);
  // One prize despite two requests: 10 bets at a bet of 50 would add 500 chips, not 1000.
  EXPECT_EQ(ServerChips(), before + prize["Bets"].AsDecimal() * server.GetWorld().levels.At(4).bet);
}

TEST_F(InboxTest, ALetterThatComesWithALevelIsCountedInTheMenuAtOnce) {
  ServerAccount().level = 4;
  // The account has the level already, so the letters fetched because of this event include the
  // new one. It and the news make the 2.
  Receive(R"({"LevelUpEvent": {"Level": 4}})");
  RunFor(5);
  ASSERT_TRUE(Tap("MenuButton"));
  RunFor(1);
  EXPECT_EQ(TextOf("Inbox/InboxNumber/Text"), "2") << "with the news";
}

using EditedInboxTest = EditedProgramTest;

TEST_F(EditedInboxTest, ACollectedRowKeepsItsPlaceAndTheNextOneFollows) {
  showsLobbyPrompts = false;
  StartAtHome();
  auto& letters = Get<InboxMetaModel>();
  const auto receive = [&letters](std::string_view ids) {
    letters.SetInboxServerMessages(Read<InboxServerMessages>(Json::Parse(ids)));
  };
  receive(R"({"InboxItems": [{"Id": "First"}, {"Id": "Second"}]})");
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
  RunFor(1.5);
  // First is missing from the new list and so counts as collected, but its row stays, settled, in
  // the first place. Third leads the list and still comes last on the screen.
  receive(R"({"InboxItems": [{"Id": "Third"}, {"Id": "Second"}]})");
  EXPECT_FALSE(FindActive("Row1/Button"));
  EXPECT_TRUE(FindActive("Row1/Settled"));
  EXPECT_EQ(TextOf("Row1/Text"), "Done.");
  EXPECT_TRUE(FindActive("Row2/Button"));
  EXPECT_THAT(letters.UnReadsServerMessages(), testing::IsEmpty()) << "or the next lobby would open the inbox again";
  // Two of the rows are the letters Third and Second, the others are news. With one piece of news
  // there are 3 rows, and Third stands in Row4, after First, Second and the news.
  const size_t news = Get<InboxSystem>().GetRows().size() - 2;
  EXPECT_TRUE(FindActive(fmt::format("Row{}/Button", 3 + news))) << "the new one comes last";
}

TEST_F(EditedInboxTest, NewsCountUntilTheyAreSeenAndLeadToTheirAction) {
  showsLobbyPrompts = false;
  // Only the last message may appear: one is over, one hasn't begun and one needs a feature that
  // isn't open. This holds as long as the program's clock lies between the two dates.
  Edit("InboxMessages", R"({"Messages": [
    {"Id": "Old", "EndDate": "2024-03-01T00:00:00Z"}, {"Id": "Early", "StartDate": "2024-04-01T00:00:00Z"},
    {"Id": "Locked", "Feature": "Saga"},
    {"Id": "Now", "Title": "INBOX/TITLE", "Text": "INBOX/EMPTY", "Button": "INBOX/NEWS_VISIT",
     "Action": {"Preset": "Rewards"}}]})");
  StartAtHome();
  ASSERT_EQ(Get<InboxSystem>().GetRows().size(), 1u);
  EXPECT_TRUE(Get<InboxSystem>().GetRows().front().counts);

  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
  RunFor(1.5);
  ASSERT_TRUE(Tap("Row1/Button"));
  EXPECT_TRUE(RunUntil(
      [this] {
        return Get<ui::IMainController>().GetCurrentAction()->system == sequencer::EventActionSystem::Rewards &&
               IsHome();
      },
      10));
  // A new start shows that the news is remembered as seen, not just hidden for the session.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_THAT(Get<InboxSystem>().GetRows(), testing::IsEmpty());
}

TEST_F(EditedInboxTest, AnEditionWithoutCollectionsGetsItsLettersWithoutCollectibles) {
  showsLobbyPrompts = false;
  // Has to be set before the start, which loads the program for this edition.
  edition = "social";
  StartAtHome();
  EXPECT_THAT(Get<meta::CollectionDataModel>().GetAllCollections(), testing::IsEmpty());
  ServerAccount().level = 4;
  Get<InboxApiController>().GetServerMessages().Detach();
  ASSERT_TRUE(RunUntil([this] { return !Get<InboxMetaModel>().ServerMessages().empty(); }));
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
  RunFor(1.5);
  ASSERT_TRUE(Tap("Row1/Button"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("AwardDialog"); }, 5));
  // The award dialog alone would not show whether a missing collection was reported as an error on
  // the way.
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace

}  // namespace velkor::social
