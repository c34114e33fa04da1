/*
 * Checks the daily punch cards, first the row of cards computed from server data and then the
 * dialog in the running client. PunchCardsTest starts the lobby's prompts or calls the controller
 * directly, waits for the cards, presses their buttons and compares the player's chips on the test
 * server with the prizes in its rules. Days pass by advancing the clock, and faults of the server
 * are arranged before the request that should meet them.
 */
#include "base/random.h"
#include "base/text/number_format.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "lobby/lobby_prompts.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "player/player_progress_manager.h"
#include "tests/support/edited_program_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::meta {
namespace {

using namespace std::chrono_literals;

// In "xxxx.xx." the last claim is the seventh day, so the row begins two days before it, with the
// fifth, and becomes ".xx.". With a limit of 7, six missed days stay as they are, while eight are
// lengthened to ten, which is the limit plus the 3 passed below; eleven are already more than that
// and stay.
TEST(PunchCardRow, KeepsTwoDaysBeforeTheLastClaimAndLengthensALongAbsence) {
  // "x" is a claimed day, "." a missed one, "T" today and "f" a coming day.
  const struct {
    std::string_view past;
    // The absence counts as long from this many missed days on: one missed day at a limit of 1
    // becomes four. With no missed day nothing is added, even at a limit of 0.
    int maxMissedDays;
    std::string_view row;
    // Position in the shown row, not in the past: for ".xx." it is 2, the last claim. An empty
    // past gives -1.
    int lastDayIndex;
  } cases[] = {
      {"", 7, "Tf", -1},
      {"x", 7, "xTf", 0},
      {"x.x", 7, "x.xTf", 2},
      {".....", 7, ".....Tf", 2},
      {"xxxx.xx.", 7, ".xx.Tf", 2},
      {"xxx......", 7, "xxx......Tf", 2},
      {"xxx........", 7, "xxx..........Tf", 2},
      {"xxx...........", 7, "xxx...........Tf", 2},
      {"xxx.", 1, "xxx....Tf", 2},
      {"xxx", 0, "xxxTf", 2},
  };
  Random random(1);
  for (const auto& [past, maxMissedDays, expected, lastDayIndex] : cases) {
    PellaqStateModel state;
    DateTime date(2024, 3, 1);
    for (const char day : past) {  // the server sends them in any order
      // Inserting at the front puts the newest day first, the reverse of `past`, so the row comes
      // out right only if the days are put in order. The date moves on before it is stored, so the
      // first day is 2 March.
      state.claimedAwards.insert(state.claimedAwards.begin(), {date += 24h, day == 'x', {}, {day}});
    }
    state.todayAwards.awardBundleId = "T";
    state.futureAwards.emplace_back().awardBundleId = "f";
    state.consecutiveDayAwards.emplace();

    const auto row = PellaqStateModelClient::FromServerData(state, maxMissedDays, 3, random);
    std::string looks;
    // Each card's bundle id is one character, so joining them draws the row in the notation of the
    // table.
    for (const AwardDayInfo& card : row.currentCards) looks += card.awardBundleId;
    EXPECT_EQ(looks, expected);
    EXPECT_EQ(row.Today().awardBundleId, "T") << past;
    EXPECT_EQ(row.lastDayIndex, lastDayIndex) << past;
    EXPECT_EQ(row.extraAward.awardType, PellaqAwardType::None);
  }
}

struct PunchCardsTest : EditedProgramTest {
  PellaqController& Cards() { return Get<PellaqController>(); }
  ui::IDialogQueueManager& Dialogs() { return Get<ui::IDialogQueueManager>(); }
  /// What the lobby runs for a returning player.
  TaskHandle StartLobbyPrompts() {
    // A start count and a level of 2 make the player a returning one; both are set before the
    // prompts run.
    Get<PlayerPrefs>().SetInt(PlayerPrefsKey::app_start_count, 2);
    Get<player::PlayerProgressManager>().UpdateUserLevel(2);
    return program->Root().Runner().Start(lobby::CoShowSliderLobbyPrompts(program->Root(), true, false, true));
  }
  // Waits for a dialog that has finished opening and for its seventh card, so a tap does not come
  // too early. The dialog is asked for its state only after it is known to exist.
  bool WaitForCards() {
    const auto isOpen = [this] { return Dialogs().CurrentDialog() && !Dialogs().CurrentDialog()->IsOpening(); };
    return RunUntil([&] { return isOpen() && FindActive("Cards/card7"); }, 10);
  }
  // Days count from 1 and the rules from 0, so GiftOfDay(2) reads Days[1]. The prize is given in
  // bets and converted to chips, to be compared with a balance.
  Decimal GiftOfDay(size_t day) {
    return InChips(server.GetWorld().ReadRules("PunchCards")["Days"][day - 1]["Prize"]["Bets"]);
  }
  bool WaitUntilClosed() {
    return RunUntil([this] { return !Cards().IsShowing() && IsHome(); }, 20);
  }
  /// Opens the cards and presses their button twice. Answers what the player has gained.
  Decimal Claim() {
    // Measured on the server's balance, so a second press that claimed again would show up as a
    // doubled gift. That press may find the dialog gone, which is why its result is dropped.
    const Decimal before = ServerChips();
    EXPECT_TRUE(Cards().TryShowPellaqDialog(true) && WaitForCards());
    EXPECT_TRUE(Tap("Frame/Ok"));
    (void)Tap("Frame/Ok", 0.1);
    EXPECT_TRUE(WaitUntilClosed());
    return ServerChips() - before;
  }
};

TEST_F(PunchCardsTest, OneClaimADay) {
  StartAtHome();
  EXPECT_EQ(Claim(), GiftOfDay(1));
  EXPECT_TRUE(MetersReachTheServersBalances());
  // After the claim, `false` opens nothing, while `true`, as Claim passes it, still shows the
  // cards but brings no chips.
  EXPECT_FALSE(Cards().TryShowPellaqDialog(false));
  EXPECT_EQ(Claim(), 0);

  clock.Advance(24h);
  // Starts the program again after the clock has moved, so the second day's card comes with a new
  // start.
  StartAtHome();
  EXPECT_TRUE(Cards().IsAvailableToday());
  EXPECT_EQ(Claim(), GiftOfDay(2));
  EXPECT_TRUE(MetersReachTheServersBalances());
}

TEST_F(PunchCardsTest, TheLobbyOffersTheCardAfterARestartButNotAfterAGame) {
  StartAtHome();
  // Set after the first arrival in the lobby, so the return from the slot is a lobby visit of a
  // player who qualifies for the prompt and still gets none.
  Get<PlayerPrefs>().SetInt(PlayerPrefsKey::app_start_count, 2);
  ServerAccount().level = 2;
  ASSERT_TRUE(OpenSlot() && LeaveSlot());
  RunFor(3);
  EXPECT_FALSE(Cards().IsShowing());
  Get<EventManager>().restartAppWithStartup.Dispatch();
  EXPECT_TRUE(WaitForCards());
}

TEST_F(PunchCardsTest, ACardThatComesAfterThePlayerHasLeftTheLobbyWaitsForTheNextLobby) {
  StartAtHome();
  Get<PlayerPrefs>().SetInt(PlayerPrefsKey::app_start_count, 2);
  ServerAccount().level = 2;
  // The preview takes 4 seconds. IsShowing is already true while it is awaited, and the 5 seconds
  // in the slot let the reply arrive there, where it must not queue a dialog.
  server.Misbehave({.path = "punchcard/preview", .trouble = server::Trouble::Delay, .seconds = 4});
  Get<EventManager>().restartAppWithStartup.Dispatch();
  ASSERT_TRUE(RunUntil([this] { return Cards().IsShowing(); }));
  ASSERT_TRUE(OpenSlot());
  RunFor(5);
  EXPECT_FALSE(Dialogs().IsDialogDue());
  ASSERT_TRUE(LeaveSlot());
  EXPECT_TRUE(WaitForCards());
}

TEST_F(PunchCardsTest, TodaysCardFollowsAnEarlierOneThatAnotherDeviceHasClaimed) {
  StartAtHome();
  dismissesMessages = true;
  network::StartUpResponse reply;
  // Two claims are open, today's and an earlier one. The status 409 refuses the claim of the
  // earlier one, and today's card must still come and stay available.
  reply.punchCard = {.isAwardAvailableToday = true, .hasUnclaimedAward = true, .nextBonusAt = {}};
  Get<network::StartupReplySteps>().punchCard.Dispatch(reply);
  server.Misbehave({.path = "punchcard/claim", .trouble = server::Trouble::Status, .status = 409});
  ASSERT_TRUE(Cards().TryShowPellaqDialog(false));
  EXPECT_TRUE(WaitForCards());
  EXPECT_TRUE(Cards().IsAvailableToday());
}

TEST_F(PunchCardsTest, EachNewDayGreetsPlayersWhoLeftTheGameRunning) {
  StartAtHome();
  const TaskHandle prompts = StartLobbyPrompts();
  ASSERT_TRUE(WaitForCards());
  ASSERT_TRUE(Tap("Frame/Ok") && WaitUntilClosed());
  const TaskHandle greeting = program->Root().Runner().Start(lobby::CoOfferNewPunchCards(program->Root()));
  RunFor(60);
  EXPECT_FALSE(Cards().IsShowing());
  // In the second round the new day begins offline and 10 seconds pass before the network returns;
  // the cards must then come after all.
  for (const bool isOnline : {true, false}) {
    program->GetDevice().SetOnline(isOnline);  // it wakes up before its network does
    clock.Advance(24h);
    RunFor(10);
    program->GetDevice().SetOnline(true);
    ASSERT_TRUE(RunUntil([this] { return Cards().IsShowing(); }) && WaitForCards());
    // Closed without a claim, so the quiet minute that follows shows that one greeting a day is
    // enough even while the award is open.
    ASSERT_TRUE(Tap("Frame/NP-closeButton") && WaitUntilClosed());
    RunFor(60);
    EXPECT_FALSE(Cards().IsShowing()) << "once a day";
  }
}

TEST_F(PunchCardsTest, ANewPlayerHasMissedNoDay) {
  StartAtHome();
  ASSERT_TRUE(Cards().TryShowPellaqDialog(true) && WaitForCards());
  // With no days behind the player, today is the first card and the seventh shows the prize of day
  // 7.
  EXPECT_TRUE(FindActive("card1/Today"));
  EXPECT_EQ(TextOf("card7/Amount"), FormatNumber(GiftOfDay(7)));
}

TEST_F(PunchCardsTest, AFailedClaimCanBeRepeated) {
  StartAtHome();
  dismissesMessages = true;
  const Decimal before = ServerChips();
  // Claims while the server misbehaves, waits for the message to the player, then restores the
  // server and finishes whatever is left: if the cards are showing again they are pressed once
  // more, otherwise the player is already home.
  const auto claimDespite = [&](server::Misbehaviour trouble) {
    server.Misbehave(std::move(trouble));
    ASSERT_TRUE(Cards().TryShowPellaqDialog(true) && WaitForCards());
    ASSERT_TRUE(Tap("Frame/Ok"));
    ASSERT_TRUE(RunUntil([&] { return !messages.empty(); }));
    messages.clear();
    server.Behave();
    RunFor(3);
    ASSERT_TRUE(RunUntil([&] { return IsHome() || FindActive("Cards/card7"); }));
    if (Cards().IsShowing()) (void)Tap("Frame/Ok", 3);
    ASSERT_TRUE(WaitUntilClosed());
  };

  // With `times` at 0 the trouble lasts until Behave is called. Whether the retry happens inside
  // the dialog or through Claim, the sum must be one gift and not two.
  claimDespite({.path = "punchcard/claim", .trouble = server::Trouble::Status, .times = 0, .status = 503});
  if (Cards().IsAvailableToday()) Claim();
  EXPECT_EQ(ServerChips() - before, GiftOfDay(1));

  // The server has granted this one, and its reply is lost.
  clock.Advance(24h);
  claimDespite({.path = "punchcard/claim", .trouble = server::Trouble::Dropped, .times = 0});
  // `before` dates from the start of the test, so both days' gifts are expected together.
  EXPECT_EQ(ServerChips() - before, GiftOfDay(1) + GiftOfDay(2));
  EXPECT_FALSE(Cards().IsAvailableToday());
  EXPECT_TRUE(MetersReachTheServersBalances());
}

TEST_F(PunchCardsTest, TheLobbyGoesOnAndTheCardStaysHoweverTheDialogCloses) {
  StartAtHome();
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"close button", [&] { EXPECT_TRUE(Tap("Frame/NP-closeButton")); }},
      {"back key", [&] { PressBackKey(); }},
      {"dismissed", [&] { Dialogs().DismissAllDialogs(); }},
      {"destroyed", [&] { Dialogs().DeactivateActiveDialog(); }},
  };
  // No way of closing claims the award, so the card is still available and the lobby can show it
  // again in the next round.
  for (const auto& [name, close] : ways) {
    SCOPED_TRACE(name);
    const TaskHandle lobby = StartLobbyPrompts();
    // True as soon as the prompts have started, before the dialog itself is there.
    EXPECT_TRUE(Cards().IsShowing());
    Cards().TryShowPellaqDialog(true);  // opens no second dialog
    ASSERT_TRUE(WaitForCards());
    EXPECT_TRUE(lobby.IsRunning());
    close();
    RunFor(1);
    ASSERT_TRUE(!lobby.IsRunning() && IsHome());
    EXPECT_TRUE(Cards().IsAvailableToday());
  }
}

TEST_F(PunchCardsTest, ATapDoesNotWaitForTheReplyToTheLobby) {
  StartAtHome();
  // One request goes unanswered, the lobby's. The tap in the menu has to send its own, which the
  // server answers, and must not join the wait for the first.
  server.Misbehave({.path = "punchcard/preview", .trouble = server::Trouble::NoAnswer, .times = 1});
  const TaskHandle lobby = StartLobbyPrompts();
  RunFor(1);
  ASSERT_TRUE(Tap("MenuButton") && Tap("MainMenu/DailyGift"));
  EXPECT_TRUE(WaitForCards());
  EXPECT_TRUE(lobby.IsRunning());
}

TEST_F(PunchCardsTest, TheLobbyGoesOnWhenTheCardsHaveNoLook) {
  // Emptied before the start, so the client finds no look for the cards. The error is expected and
  // taken out of the log; the lobby's task has to end all the same.
  documents.edited["PellaqClientMeta"] = Json();
  StartAtHome();
  const TaskHandle lobby = StartLobbyPrompts();
  EXPECT_TRUE(RunUntil([&] { return !lobby.IsRunning() && IsHome(); }, 10));
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("configData is null!")));
}

}  // namespace
}  // namespace velkor::meta
