/*
 * Plays a bonus game made of two parts, a balloon picker and a wheel, in the whole client against
 * the test server. Each test wins the game by a forced outcome, or resumes one with rules of its
 * own, then picks options and compares the screen, the advances sent and the final balance.
 * Several tests first alter the configuration documents. Such changes go through bind, which must
 * be set before the program starts.
 */
#include "analytics/events/bi_events_list.h"
#include "base/log/log.h"
#include "base/text/number_format.h"
#include "tests/games/bonus/bonus_game_fixture.h"
#include "tests/support/edited_documents.h"
#include "tests/support/recorded_events.h"
#include "ui/widgets/buttons/base_button.h"

#include <ranges>

namespace velkor::bonus {
namespace {

struct CombinedGameTest : BonusGameTest {
  CombinedGameTest() {
    // The lookups below read the rules of this slot, so the game must be set first.
    game = "MoonWheel";
    multiplier = MultiplierOf("PopAndSpin", 14);
    soFar = (ChipsOf("PopAndSpin", 1) + ChipsOf("PopAndSpin", 6)) * multiplier;
    third = ChipsOf("PopAndSpin", 2);
    total = soFar + third + ChipsOf("PopAndSpin", 4);
  }

  /// The index of the slice that the flipper points at.
  int SliceAtFlipper() {
    const auto height = [this](int slice) { return FindActive(fmt::format("Booth/Disc/{}", slice))->Position().y; };
    // The slices turn with the disc, so the one that is highest at the moment is at the flipper.
    return std::ranges::max(std::views::iota(0, 8), {}, height);
  }

  analytics::RecordedEvents events;
  // The outcome draws two balloons, which the wheel multiplies, and two more.
  int multiplier = 0, soFar = 0, third = 0, total = 0;
};

constexpr const char* kOutcome = "PopAndSpinTimesFive";

TEST_F(CombinedGameTest, PickerAndWheelTakeTurnsAndTheTotalIsPaidOnce) {
  // The events are a member of this fixture and are destroyed before its base, so the test stops
  // the program itself.
  bind = [this](TestModule& root) { root.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  ASSERT_TRUE(Win(kOutcome));
  const std::string chips = TextOf("ChipMeter/Text");
  ASSERT_TRUE(Pick("Balloon4"));
  // Clicks the button directly while it is still the picker's turn. If the wheel reacted, its
  // touch would show up in the stage state of the next advance.
  FindActive("Booth/Stand")->Require<ui::BaseButton>("WheelButton").Click();
  ASSERT_TRUE(Pick("Balloon0"));
  EXPECT_EQ(advances.back()["StageState"].ToText(), "[4,0]") << "the wheel has spun out of turn";

  EXPECT_EQ(SliceAtFlipper(), 0);
  ASSERT_TRUE(Pick("WheelButton"));
  RunFor(2);
  EXPECT_FALSE(Tap("Balloon1", 1)) << "the new balloons wait for the wheel";
  EXPECT_TRUE(Shows("Hub/Text", fmt::format("×{}", multiplier)));
  EXPECT_EQ(SliceAtFlipper(), 3);
  EXPECT_TRUE(Shows("Booth/Win/Amount", FormatNumber(soFar)));
  ASSERT_TRUE(Pick("Balloon4"));
  EXPECT_EQ(TextOf("ChipMeter/Text"), chips) << "the wheel has paid before the end";
  ASSERT_TRUE(Pick("Balloon2"));
  EXPECT_TRUE(Shows("BigWin/Amount/Text", FormatNumber(total)));
  ExpectToEndWith(total);
  // Three picks of balloons would be too few: there are four, one spin, and the closing advance
  // without a choice.
  EXPECT_EQ(advances.size(), 6);
  EXPECT_TRUE(RunUntil([&] { return !FindActive("Booth"); }, 2));
  StopProgram();

  // Adds up the claims of all completion events, so a part that claimed the total a second time
  // would be noticed.
  Decimal claimed;
  for (const Json& details : events.DetailsOf(analytics::BIEventsList::BonusGameComplete))
    claimed += details["c1"].AsDecimal();
  EXPECT_EQ(claimed, total);
}

// The prizes follow the order of the picks and not the balloons, so these options differ from the
// first test and still give the same total.
TEST_F(CombinedGameTest, ARestartAfterEveryAdvanceResumesInTheRightPart) {
  ASSERT_TRUE(Win(kOutcome));
  for (const char* control : {"Balloon5", "Balloon3", "WheelButton", "Balloon1"}) {
    ASSERT_TRUE(Pick(control));
    ASSERT_TRUE(Restart());
  }
  EXPECT_TRUE(Shows("Balloon1/Award/Text", FormatNumber(third)));
  EXPECT_EQ(TextOf("Hub/Text"), "") << "the multiplier doesn't count for these balloons";
  ASSERT_TRUE(Pick("Balloon5"));
  ExpectToEndWith(total);
}

TEST_F(CombinedGameTest, AGameThatEndsOnTheWheelIsClosedOnlyWhenItHasStopped) {
  // One prize of 10 at a bet of 50 makes 500, and slice 12 triples it to 1,500.
  ASSERT_TRUE(Resume("PopAndSpin", R"({"Stages": [{"Key": "Balloons", "Prizes": [{"Id": 1, "Chips": [10]}]},
      {"Key": "Wheel", "Kind": "Spin", "Prizes": [{"Id": 11, "Multiplier": 2}, {"Id": 12, "Multiplier": 3}]}]})",
                     {1, 12}));
  ASSERT_TRUE(Pick("Balloon0"));
  ASSERT_TRUE(Pick("WheelButton"));
  ASSERT_TRUE(Shows("Hub/Text", "×3"));
  // The pick and the spin are sent, but the closing advance must still be waiting when the
  // multiplier appears.
  EXPECT_EQ(advances.size(), 2);
  ExpectToEndWith(1500);
}

/// Its spin button is never shown. The stage's intro plays itself, or a faulty document forgets that.
struct WheelWithoutButtonTest : CombinedGameTest, testing::WithParamInterface<std::string_view> {};

TEST_P(WheelWithoutButtonTest, SpinsWhenItsTurnComes) {
  EditedDocuments documents(*this);
  // Renames the sequence that gives the wheel its turn, so it no longer runs under the id that the
  // game asks for, and puts the parameter in front of it.
  documents.EditText("PopAndSpinWheel", R"("EventSequences":[{"Id":"TakeTurn")",
                     fmt::format(R"("EventSequences":[{}{{"Id":"ShowsNoButton")", GetParam()));
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(kOutcome));
  // No tap on the wheel follows. The multiplier can appear only if the wheel spins by itself.
  for (const char* control : {"Balloon4", "Balloon0"}) ASSERT_TRUE(Pick(control));
  EXPECT_TRUE(Shows("Hub/Text", fmt::format("×{}", multiplier)));
  StopProgram();
}

// The inserted sequence ends with a comma, because another entry follows it in the array.
INSTANTIATE_TEST_SUITE_P(
    Documents, WheelWithoutButtonTest,
    testing::Values("",
                    R"({"Id": "StageIntro", "Root": "play", "Items": [{"Id": "play", "Method": "AutoPlayRounds"}]},)"));

// Gives the wheel a view named like the slot's cabinet, and lets the balloons hide that name
// before their usual sequence. The slot's own cabinet must stay visible, since the view of the
// neighbouring part is found first.
TEST_F(CombinedGameTest, PartsFindEachOthersViewsBeforeThoseOfTheSlot) {
  EditedDocuments documents(*this);
  documents.EditText("PopAndSpinWheel", R"("Views":[)",
                     R"("Views":[{"GameObjectName": "Cabinet", "InstantiatableId": "Stand"},)");
  documents.EditText("PopAndSpinBalloons", R"("Root":"picks","Items":[)", R"("Root": "hide", "Items": [
      {"Id": "hide", "Method": "SetActive", "NextItems": ["picks"],
       "MethodParams": {"Target": "^Cabinet", "Active": false}},)");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(kOutcome));
  EXPECT_TRUE(FindActive("Cabinet/Frame"));
  StopProgram();
}

TEST_F(CombinedGameTest, APartCelebratesTheTierOfWhatHasBeenWonSoFar) {
  EditedDocuments documents(*this);
  // The limits lie one bet below and one bet above what the balloons and the wheel have won by
  // then, so a tier taken from the whole game's total would be the wrong one.
  const std::string tiers = fmt::format(R"({{"Tiers": [{{"WinCelebrationTier": "SoFar", "MinMultiplier": {}}},
                                                      {{"WinCelebrationTier": "WholeGame", "MinMultiplier": {}}}]}})",
                                        soFar / kBet - 1, soFar / kBet + 1);
  documents.EditText("PopAndSpinWheel", R"("EventSequences":[)", R"("WinCelebrationTiers": )" + tiers + R"(,
      "EventSequences": [{"Id": "WinCelebration", "Root": "log", "Items": [
        {"Id": "log", "Method": "Log", "MethodParams": {"Text": "tier @{WinCelebrationTier}"}}]},)");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(kOutcome));
  Logger::Get("OMBRANT").SetLevel(LogLevel::Trace);
  // These are expectations and not assertions, because a return at this point would leave the
  // logger at Trace for later tests.
  for (const char* control : {"Balloon4", "Balloon0", "WheelButton"}) EXPECT_TRUE(Pick(control));
  EXPECT_TRUE(RunUntil([this] { return HasLogged("tier SoFar"); }, 20));
  StopProgram();
  Logger::Get("OMBRANT").SetLevel(LogLevel::Info);
}

TEST_F(CombinedGameTest, ItEndsWhenItsAdvanceEventsOutlastThePartsAndAStagePlaysItself) {
  EditedDocuments documents(*this);
  // One picker plays both stages, the other part refers to a stage that doesn't exist, and the
  // advance sequence waits for 9 s, longer than the picker needs.
  documents.edited["PopAndSpin"] = Json::Parse(R"({
      "Init": {"DefaultInitSettingId": "Default"}, "InitSettings": [{"Id": "Default"}],
      "PartialBonusGames": [{"Id": "Picker", "SystemType": "BasicPicker", "ConfigId": "FoxHollow", "StageIndices": [0, 1]},
                            {"Id": "Unused", "SystemType": "BasicPicker", "ConfigId": "PopAndSpinBalloons", "StageKey": "X"}],
      "ChoiceKeyMap": {"ChoiceKeys": [{"ChoiceKey": "Any", "ChoiceIds": [1, 2, 3, 4, 5, 6, 11, 12, 13, 14, 15, 16, 17, 18]}]},
      "Views": [{"GameObjectName": "Picker", "InstantiatableId": "Picker", "Anchor": "MiddleCenter"},
                {"GameObjectName": "Unused", "InstantiatableId": "Unused"}],
      "EventSequences": [{"Id": "Advance", "Root": "wait", "Items": [{"Id": "wait", "DelayMS": 9000}]}]})");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Resume("PopAndSpin", R"({"Stages": [
      {"Key": "Lanterns", "Rounds": 2, "AutoPlay": true, "Prizes": [{"Id": 1, "Chips": [10]}, {"Id": 2, "Chips": [30]}]},
      {"Key": "Chests", "Rounds": 2, "Prizes": [{"Id": 11, "Multiplier": 2}, {"Id": 12, "Multiplier": 3}]}]})",
                     {}));
  // Drops the errors logged so far, as the final check demands that there are none.
  TakeErrors();
  // One tap sets off both rounds of the first stage, which plays itself.
  ASSERT_TRUE(Pick("Lantern0"));
  ASSERT_TRUE(Pick("Chest0"));
  ASSERT_TRUE(Pick("Chest1"));
  // No prizes are fixed, but each stage has as many rounds as prizes, so the order doesn't matter:
  // (10 + 30) × 50 × 2 × 3.
  ExpectToEndWith(12'000);
  StopProgram();
}

}  // namespace

}  // namespace velkor::bonus
