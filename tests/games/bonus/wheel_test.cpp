/*
 * Plays wheel, drum and single-reel bonus games from the winning spin to the credited chips,
 * against a server that the tests can inspect, delay or make refuse. A test first brings up a
 * bonus game with Win or Resume, starts the spin with the button or by auto play, and waits for
 * objects in the scene that mark the result. The scene then tells where the spin stopped, the
 * recorded advances tell how often the server was asked, and ExpectToEndWith takes the chips that
 * the game should pay. Hooks and edited documents have to be in place before the step that they
 * are meant to affect.
 */
#include "base/text/number_format.h"
#include "config/localizer.h"
#include "engine/scene/game_object.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "tests/games/bonus/bonus_game_fixture.h"
#include "tests/support/edited_documents.h"

namespace velkor::bonus {
namespace {

struct WheelTest : BonusGameTest {
  WheelTest() { game = "MoonWheel"; }

  /// The name of the slice that is nearest to the flipper, when the game has shown its result.
  std::string SliceAtFlipper(std::string_view wheel) {
    // The slice is found by distance in space and not by angle, so the same search serves a flat
    // wheel and a drum whose panels turn towards the player.
    const Vector3 flipper = FindActive("Board/Flipper")->Position();
    std::vector<GameObject*> slices;
    // Children without an amount are decoration and would otherwise be able to win as the nearest
    // object.
    std::ranges::copy_if(FindActive(wheel)->Children(), std::back_inserter(slices),
                         [](GameObject* o) { return o->Find("Amount"); });
    return std::ranges::min(slices, {}, [&](GameObject* slice) { return Distance(slice->Position(), flipper); })
        ->Name();
  }

  // The sparks on the board mark a shown result. False means that they did not appear within 20
  // seconds.
  bool ShowsResult() {
    return RunUntil([this] { return FindActive("Board/Sparks") != nullptr; }, 20);
  }
};

TEST_F(WheelTest, TheArrowLeadsToTheSecondLevelAndBothWinsAreCreditedOnce) {
  ASSERT_TRUE(Win("GreatWheelGolden"));
  ASSERT_TRUE(Pick("BonusSpin"));
  // A touch during the spin must not ask the server again, which the single advance below
  // confirms.
  TouchBonusGame();
  ASSERT_TRUE(ShowsResult());
  EXPECT_EQ(SliceAtFlipper("Mount/Wheel"), "4");
  EXPECT_EQ(advances.size(), 1u);

  // The jackpot label on slice 7 tells the second level from the first. Without this wait the next
  // pick could still meet the first wheel.
  ASSERT_TRUE(Shows("Wheel/7/Amount", "JACKPOT"));
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(ShowsResult());
  EXPECT_EQ(SliceAtFlipper("Mount/Wheel"), "2");
  ExpectToEndWith(ChipsOf("GreatWheel", 5) + ChipsOf("GreatWheel", 14));
}

TEST_F(WheelTest, IsResumedOnItsSecondLevel) {
  ASSERT_TRUE(Win("GreatWheelGolden"));
  ASSERT_TRUE(Pick("BonusSpin"));
  // The restart comes after the first spin was sent but before its result was awaited, so the
  // first win has to come back from the server's record.
  ASSERT_TRUE(Restart());
  ASSERT_TRUE(Shows("Wheel/7/Amount", "JACKPOT"));
  EXPECT_TRUE(Shows("Board/Win/Amount", FormatNumber(ChipsOf("GreatWheel", 5))));
  ASSERT_TRUE(Pick("BonusSpin"));
  ExpectToEndWith(ChipsOf("GreatWheel", 5) + ChipsOf("GreatWheel", 14));
}

TEST_F(WheelTest, TheJackpotSlicePaysThePoolAndResetsItOnlyAtTheEnd) {
  server::JackpotPools& pools = server.GetWorld().jackpots;
  Decimal pool;  // when its wheel is spun
  onReply = [&](const server::HttpRequest&, server::HttpReply&) {
    // The second advance is the spin of the jackpot wheel. The test for zero keeps the first value
    // seen, as later replies may come while the count is still two.
    if (advances.size() == 2 && pool == 0) pool = pools.Value("MoonPot");
  };
  ASSERT_TRUE(Win("GreatWheelJackpot"));
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(Shows("Wheel/7/Amount", "JACKPOT"));
  // Stays empty if the celebration never starts, so that case fails too instead of passing for
  // some default tier.
  std::optional<std::string> tier;
  const Subscription listening = InBonusGame<sequencer::EventSequenceSignals>().startedEventSequence.AddListener(
      [&](const auto& info, const sequencer::EventParams& params) {
        if (info.eventName == "JackpotCelebration") tier = params.winCelebrationTier;
      });
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("JackpotBanner") != nullptr; }, 20));
  EXPECT_EQ(tier, "Small") << "as in the game's other events";
  // The pool must not be reset while the banner is up. It may have grown since the spin, so it is
  // not compared for equality.
  EXPECT_GE(pools.Value("MoonPot"), pool);
  EXPECT_TRUE(Shows("JackpotBanner/Amount/Text", Get<config::Localizer>().GetFormattedNumber(pool * kBet)));
  const int won = ChipsOf("GreatWheel", 5) + pool.ToInteger<int>() * kBet;
  ExpectToEndWith(won);
  // The shown text has thousands separators, so 12,345 has to become 12345 before it can be
  // compared.
  std::string lastWin = TextOf("Popsicle/Win/Amount");
  std::erase(lastWin, ',');
  EXPECT_EQ(lastWin, std::to_string(won));
  // Only now, after the game has ended, has the pool dropped below what was paid.
  EXPECT_LT(pools.Value("MoonPot"), pool);
}

TEST_F(WheelTest, AJackpotWaitsUntilThePlayerHasReadThePayTable) {
  ASSERT_TRUE(Win("GreatWheelJackpot"));
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(Shows("Wheel/7/Amount", "JACKPOT"));
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(Tap("HelpButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("PayTable/Next") != nullptr; }, 3));
  // Twenty seconds are as long as the other jackpot test grants for the banner to appear, so its
  // absence here is due to the open pay table. Once that is closed, three seconds must do.
  EXPECT_FALSE(RunUntil([this] { return FindActive("JackpotBanner") != nullptr; }, 20));
  ASSERT_TRUE(Tap("PayTable/NP-closeButton"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("JackpotBanner") != nullptr; }, 3));
}

TEST_F(WheelTest, TheDrumStopsWithTheChosenPanelInFront) {
  ASSERT_TRUE(Win("CarouselGoldHare"));
  ASSERT_TRUE(Pick("BonusSpin"));
  ASSERT_TRUE(ShowsResult());
  EXPECT_EQ(SliceAtFlipper("SpinnerContainer/Spinner"), "0");
  ExpectToEndWith(ChipsOf("Carousel", 1));
}

TEST_F(WheelTest, ALevelThatPlaysItselfSpinsAfterItsIntro) {
  // The list after the rules names the prize to be won: prize 2 pays 20 chips, which are
  // multiplied by the bet.
  ASSERT_TRUE(Resume("GreatWheel", R"({"Stages": [{"Key": "Wheel", "Kind": "Spin", "AutoPlay": true,
      "Prizes": [{"Id": 1, "Chips": [10]}, {"Id": 2, "Chips": [20]}, {"Id": 3, "Chips": [30]}]}]})",
                     {2}));
  ASSERT_TRUE(RunUntil([this] { return FindActive("Board") != nullptr; }, 20));
  InBonusGame<IBonusGameController>().AutoPlayAllRounds();
  ExpectToEndWith(20 * kBet);
  EXPECT_EQ(advances.size(), 2u);
}

TEST_F(WheelTest, AFailedAdvanceRevealsNothing) {
  ASSERT_TRUE(Win("CarouselGoldHare"));
  // The refusal has to be set before the pick, as the pick sends the advance.
  RefuseAdvances();
  ASSERT_TRUE(Pick("BonusSpin"));
  // Neither the sparks nor the banner may come, since the client would have to invent a result for
  // them. The error must still be reported.
  EXPECT_FALSE(RunUntil([this] { return FindActive("Board/Sparks") || FindActive("Banner"); }, 10));
  EXPECT_THAT(TakeErrors(), testing::Not(testing::IsEmpty()));
}

TEST_F(WheelTest, ASliceWhoseArtFailsIsAddedPlain) {
  EditedDocuments documents(*this);
  documents.EditText("GreatWheel", "GreatWheel/Slice", "GreatWheel/Missing");
  // The documents are bound when the program's module is set up, so both the edit and this hook
  // come before Win.
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win("GreatWheelGolden"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("Wheel/7") != nullptr; }, 20));
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("has no content")));
  // Each check touches the game first, then asks whether the slot machine waits for input again.
  // That carries the game through both levels without looking for the slice that lacks its art.
  ASSERT_TRUE(RunUntil([this] { return TouchBonusGame(), IsIn(slots::SpinState::WaitingForInput); }));
  EXPECT_EQ(ServerChips(), chipsBefore + ChipsOf("GreatWheel", 5) + ChipsOf("GreatWheel", 14));
  TakeErrors();
  // The documents are local to this test while the program belongs to the fixture. Stopping it
  // here ends its use of them before they are destroyed.
  StopProgram();
}

// The document's name also serves as the key for the chips of the prize, and as the first part of
// the test's name.
struct FaultyButton {
  std::string game, document, outcome;
  int prize;
};

/// A document that never shows the button, or hides what it is on.
struct FaultyButtonTest : BonusGameTest, testing::WithParamInterface<std::tuple<FaultyButton, bool>> {};

const FaultyButton kWheel{"MoonWheel", "Carousel", "CarouselGoldHare", 1};
const FaultyButton kFaultyReel{"OwlHours", "NightMail", "NightMailTimesFifty", 10};
// Two games times two faults give four tests, with names such as CarouselHidesItsParent.
INSTANTIATE_TEST_SUITE_P(, FaultyButtonTest, testing::Combine(testing::Values(kWheel, kFaultyReel), testing::Bool()),
                         [](const auto& test) {
                           const char* fault = std::get<1>(test.param) ? "HidesItsParent" : "NeverShowsIt";
                           return std::get<0>(test.param).document + fault;
                         });

TEST_P(FaultyButtonTest, SpinsByItself) {
  const auto& [faulty, hidesParent] = GetParam();
  game = faulty.game;
  EditedDocuments documents(*this);
  // The first edit turns the entry that hides the sparks into one that hides the whole board, and
  // the button with it. The second gives the PreSpin entry a name that is not known.
  hidesParent ? documents.EditText(faulty.document, R"("Board/Sparks","Active":false)", R"("Board","Active":false)")
              : documents.EditText(faulty.document, R"("PreSpin")", R"("Unknown")");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(faulty.outcome));
  // Nothing is picked before this, so the game can only end if it spins without the button.
  ExpectToEndWith(ChipsOf(faulty.document, faulty.prize));
  StopProgram();
}

struct SingleReelTest : BonusGameTest {
  SingleReelTest() { game = "OwlHours"; }
};

TEST_F(SingleReelTest, SpinsUntilASlowReplyAndStopsOnTheChosenSegment) {
  ASSERT_TRUE(Win("NightMailTimesFifty"));
  onReply = [this](const server::HttpRequest& request, server::HttpReply& reply) {
    // Only replies that come while exactly one advance is recorded are held back. The later ones
    // arrive without the delay, so the end of the game is not slowed down.
    if (request.path.ends_with("bonus/BonusGame") && advances.size() == 1) reply.delay = std::chrono::seconds(7);
  };
  ASSERT_TRUE(Pick("BonusSpin"));
  TouchBonusGame();
  // Six seconds stay below the delay of seven, so the reel must still be turning without a result,
  // and the touch must not have sent a second advance.
  RunFor(6);
  EXPECT_FALSE(FindActive("Board/Sparks"));
  EXPECT_EQ(advances.size(), 1u);

  ASSERT_TRUE(RunUntil([this] { return FindActive("Board/Sparks") != nullptr; }, 20));
  // A stopped reel has its chosen segment at the local origin. Child 9 belongs to prize 10, as the
  // children count from zero.
  EXPECT_EQ(FindActive("Board/Reel")->Children()[9]->LocalPosition(), Vector3());
  const int won = ChipsOf("NightMail", 10);
  EXPECT_EQ(TextOf("Board/Win/Amount"), FormatNumber(won));
  ExpectToEndWith(won);
  EXPECT_EQ(TextOf("Popsicle/Win/Amount"), FormatNumber(won));
}

TEST_F(SingleReelTest, AFailedAdvanceRevealsNothing) {
  ASSERT_TRUE(Win("NightMailTimesFifty"));
  RefuseAdvances();
  ASSERT_TRUE(Pick("BonusSpin"));
  EXPECT_FALSE(RunUntil([this] { return FindActive("Board/Sparks") || FindActive("Banner"); }, 8));
  EXPECT_THAT(TakeErrors(), testing::Not(testing::IsEmpty()));
}

TEST_F(SingleReelTest, APressAfterAutoPlayStartsNoSecondSpin) {
  // The reel shows all prizes of the rules.
  Json rules = server.GetWorld().ReadRules("Slots/OwlHours")["Mechanisms"]["BonusGames"]["NightMail"];
  // Keeps the first stage alone and marks it as playing itself. The stage is copied first, so the
  // rules are read before they are replaced.
  rules.Set("Stages", Json::Array({Json(rules["Stages"][0]).Set("AutoPlay", true)}));
  ASSERT_TRUE(Resume("NightMail", rules.ToText().c_str(), {2}));
  // The button must be there before auto play starts, as the touch that follows is meant to
  // compete with it for the same spin.
  ASSERT_TRUE(RunUntil([this] { return FindActive("BonusSpin") != nullptr; }, 20));
  InBonusGame<IBonusGameController>().AutoPlayAllRounds();
  TouchBonusGame();
  ExpectToEndWith(ChipsOf("NightMail", 2));
  EXPECT_EQ(advances.size(), 2u);
}

}  // namespace
}  // namespace velkor::bonus
