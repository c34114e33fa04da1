/*
 * Plays the dice game through its roll button and compares what the player sees with what the
 * server recorded. A press pays for the roll on the client, while the play is sent later, when the
 * finger lifts, is lost or has held until the meter is full. Most tests therefore end in one
 * shared check that a single play was made, both balances agree and the dice lie still. Hooks on
 * the server's reply cover results that do not fit and plays that are refused.
 */
#include "base/text/number_format.h"
#include "devtools/automation/touch_point.h"
#include "engine/animation/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/input.h"
#include "framework/context_view.h"
#include "games/core/game_cheat_resolver.h"
#include "tests/games/casual/premium_game_fixture.h"

namespace velkor::casual {
namespace {

struct DiceTest : PremiumGameTest {
  void SetUp() override { ASSERT_TRUE(Open("LuckyDice", "RollButton")); }

  void Cheat(std::string hand) {
    // The resolver belongs to the game's own context, which is reached through the view that holds
    // the button.
    FindActive("RollButton")
        ->GetComponentInParent<ContextView>()
        ->GetContext()
        .Get<games::GameCheatResolver>()
        .upcomingCheat = std::move(hand);
  }
  Input& Fingers() { return engine->scene.System<Input>(); }
  // The finger stays down afterwards, so the caller decides how the press ends.
  void Press() {
    Fingers().PressFinger(0, devtools::FindTouchPoint(engine->scene, *FindActive("RollButton")));
    RunFor(0.3);
  }
  /// In chips.
  Decimal PrizeFor(std::string_view hand) {
    for (const Json& tier : rules["Tiers"].Items()) {
      if (tier["Name"] == hand) return InChips(tier["Bets"]);
    }
    // A hand that the rules do not know stops the test instead of counting as a prize of nothing.
    throw std::invalid_argument(std::string(hand));
  }
  const Sprite* FaceOf(int die) {
    return FindActive(fmt::format("Die{}/LD_VFX_Dice", die))->Require<SpriteRenderer>().GetSprite().Get();
  }

  void ExpectToComeToRest() {
    // The lock alone would not do, as it may be open before the play is sent.
    ASSERT_TRUE(RunUntil([&] { return !plays.empty() && !IsLocked(); }));
    RunFor(0.5);
    EXPECT_EQ(plays.size(), 1);
    EXPECT_EQ(ClientGems(), ServerGems());
    EXPECT_EQ(ClientChips(), ServerChips());
    for (int die = 0; die < 5; ++die)
      EXPECT_EQ(FindActive(fmt::format("Die{}", die))->Require<Animator>().StateName(), "Rest");
  }

  const Json rules = server.GetWorld().ReadRules("Dice");
  // Needs the rules above, as members are initialized in the order of their declaration.
  const Decimal gemsAfterRoll = kGems - rules["Price"].AsDecimal();
};

TEST_F(DiceTest, AQuickTapIsPaidOnceAndShowsTheServersFaces) {
  const Decimal chips = ServerChips();
  Cheat("Four");
  ASSERT_TRUE(Tap("RollButton"));
  // The second tap may find the button blocked, so its result does not matter. What counts is that
  // only one play is made.
  static_cast<void>(Tap("RollButton", 0.2));
  ExpectToComeToRest();
  EXPECT_EQ(ClientGems(), gemsAfterRoll);
  EXPECT_EQ(ClientChips(), chips + PrizeFor("Four"));
  EXPECT_EQ(TextOf("Win/Hand"), "Four alike");
  // Sprites are compared by address. Dice 1, 3 and 4 must show the face of die 0 and die 2
  // another, which is what four alike means here.
  for (const int die : {1, 2, 3, 4}) EXPECT_EQ(FaceOf(die) == FaceOf(0), die != 2);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(DiceTest, TheTableShowsWhatEachHandPays) {
  ASSERT_TRUE(Tap("PayTableButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("QuarryDicePayTable"); }, 5));
  RunFor(0.5);
  EXPECT_EQ(TextOf("Five/Win"), rules["Tiers"][7]["Win"].ToText()) << "in gems";
  for (const std::string hand : {"Four", "Pair"}) EXPECT_EQ(TextOf(hand + "/Win"), FormatNumber(PrizeFor(hand)));
}

TEST_F(DiceTest, AFullMeterReleasesTheButton) {
  Press();
  // By now the gems are taken although no play was sent. The finger is never lifted, so the play
  // that follows comes from the meter.
  RunFor(1);
  EXPECT_EQ(ClientGems(), gemsAfterRoll);
  EXPECT_THAT(plays, testing::IsEmpty());
  ExpectToComeToRest();
}

TEST_F(DiceTest, ALostFingerSendsTheRoll) {
  Press();
  Fingers().CancelFinger(0);
  ExpectToComeToRest();
}

TEST_F(DiceTest, NothingRollsWithoutGems) {
  Get<player::PlayerProgressManager>().SetPremiumBalance(0);
  ASSERT_TRUE(Tap("RollButton"));
  RunFor(3);
  EXPECT_THAT(plays, testing::IsEmpty());
}

TEST_F(DiceTest, AReplyThatDoesNotFitTheDocumentIsLogged) {
  onPlayed = [](server::HttpReply& reply) {
    // Neither tier 99 nor a list with one face for five dice fits. The dice must come to rest all
    // the same, with the error logged.
    reply.body = Json::Parse(reply.body).Set("PayTierIndex", 99).Set("Faces", Json::Parse(R"(["9"])")).ToText();
  };
  ASSERT_TRUE(Tap("RollButton"));
  ExpectToComeToRest();
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("no win tier 99")));
}

TEST_F(DiceTest, ARefusedRollCostsNothing) {
  refusesPlays = true;
  ASSERT_TRUE(Tap("RollButton"));
  // The gems are taken before the server answers, so the full balance counts only once a play was
  // made and the player is back home.
  EXPECT_TRUE(RunUntil([&] { return !plays.empty() && IsHome() && ClientGems() == kGems; }));
  TakeErrors();
}

}  // namespace
}  // namespace velkor::casual
