/*
 * Checks the rules of bonus games without a scene: the order of play, the sums of awards, the
 * lookup of choices, validation, and the division of a game into parts. The fixture feeds a parsed
 * state and a configuration into two sources, from which the progress, model, choices, key map and
 * award calculator take their data. Moving the progress then changes what the others answer. The
 * remaining tests call the state, the init configuration and the functions for partial games
 * directly.
 */
#include "base/log/log_capture.h"
#include "games/bonus/engine/bonus_game_award_calculator.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/multicontext/partial_bonus_game_rules.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::bonus {
namespace {

using testing::ElementsAre;
using enum AwardType;

template <class T>
T Parse(std::string_view text) {
  return Read<T>(Json::Parse(text));
}

// The first stage plays its rounds 2 and 0, in that order; the second waits for the player.
constexpr const char* kState =
    R"({"WagerPerLine": 10, "BonusAwardsTotal": [{"Type": 1, "Value": 500}], "BonusData": {"Stages": [
  {"StageKey": "A", "SelectedRoundIndices": [2, 0], "Rounds": [
    {"SelectedChoiceIndices": [1, 0], "CumulativeAward": [{"Type": 1, "Value": 22}], "Choices": [
      {"ChoiceId": 1, "Awards": [{"Type": 1, "Value": 10}, {"Type": 7, "Value": 30}]},
      {"ChoiceId": 3, "Awards": [{"Type": 1, "Value": 5}, {"Type": 8, "Id": "Grand", "Value": 900}]}]},
    {"SelectedChoiceIndices": [0], "Choices": [{"ChoiceId": 2, "Awards": [{"Type": 1, "Value": 99}]}]},
    {"SelectedChoiceIndices": [0], "CumulativeAward": [{"Type": 1, "Value": 7}], "Choices": [
      {"ChoiceId": 3, "Awards": [{"Type": 1, "Value": 7}, {"Type": 7, "Value": 30}]}]}]},
  {"StageKey": "B", "SelectedRoundIndices": [1], "Rounds": [
    {"SelectedChoiceIndices": [0], "Choices": [{"ChoiceId": 1}]}, {"Choices": [{"ChoiceId": 2}, {"ChoiceId": 3}]}]}]}})";

struct BonusGameRulesTest : testing::Test {
  // Fills the sources after the services have been built on them. The two counters say how many
  // stages, and how many rounds of the current stage, are already played. Choices 1, 2 and 3 get
  // the keys Red, Green and Blue.
  void Open(int stagesPlayed, int roundsPlayed) {
    auto opened = Parse<BasicBonusGameState>(kState);
    opened.bonusData.bonusGameState.stagesPlayed = stagesPlayed;
    opened.bonusData.bonusGameState.roundsPlayed = roundsPlayed;
    state.Set(std::move(opened));
    document.Set(std::make_shared<BonusGameConfig>(Parse<BonusGameConfig>(R"({"ChoiceKeyMap": {"ChoiceKeys": [
        {"ChoiceKey": "Red", "ChoiceIds": [1]}, {"ChoiceKey": "Green", "ChoiceIds": [2]},
        {"ChoiceKey": "Blue", "ChoiceIds": [3]}]}})")));
  }

  // The order of these members matters, since each service takes references to those above it.
  Source<BasicBonusGameState> state;
  Source<games::GameConfig> document;
  BonusGameProgress progress{state};
  BonusGameModel model{state, progress};
  BonusGameChoices choices{model};
  ChoiceKeyMap keys{document};
  BonusGameAwardCalculator awards{model, keys};
};

TEST_F(BonusGameRulesTest, RoundsArePlayedAndRecoveredInTheServersOrder) {
  Open(0, 1);
  // With one round played, the recovered one is the round at index 2, the first in the server's
  // order, where choice 3 paid 7.
  EXPECT_THAT(choices.GetSelectedBonusGameChoicesForRecovery(), ElementsAre(BonusGameChoice{3, {Chips, "", 7}}));
  EXPECT_EQ(awards.GetCumulativeAwards(Chips), 7);
  // The round at index 0 is next, and its first selected index is 1, which is choice 3 with 5
  // chips. The touched option 5 has no influence here, because the server has already chosen.
  EXPECT_EQ(choices.GetCurrent(5), (BonusGameChoice{3, {Chips, "", 5}}));
  // The round at index 1 isn't among the selected ones, so its choice counts as missed.
  EXPECT_THAT(choices.GetUnselectedForCurrentStage(), ElementsAre(BonusGameChoice{2, {Chips, "", 99}}));

  progress.AdvanceRound();
  // Both selected rounds are played now, so until the stage advances there is no current round to
  // ask for.
  EXPECT_THROW(model.CurrentRound(), std::logic_error);
  EXPECT_EQ(awards.GetCurrentRevealedAward(Chips).value, 0);
  progress.Reveal();
  EXPECT_TRUE(progress.AreAllRevealed());
  // Revealing covers what was missed: choice 2 has the key Green and 99 chips.
  EXPECT_EQ(awards.GetCurrentRevealedAwardsForChoiceKey(Chips, "Green"), 99);
  progress.AdvanceStage();
  // The total comes from the round played last, index 0, and not from the last one in the list,
  // which says 7.
  EXPECT_EQ(awards.GetCumulativeAwards(Chips), 22);
}

TEST_F(BonusGameRulesTest, AwardsOfARoundAreCombinedAndKeepTheJackpotsId) {
  Open(1, 0);
  // The stage has moved on, but the current award is still that of the round played last, where
  // choices 3 and 1 give 5 + 10.
  EXPECT_EQ(awards.GetCurrentAward(Chips), (Award{Chips, "", 15}));
  EXPECT_EQ(awards.GetCurrentAward(ProgressiveChips), (Award{ProgressiveChips, "Grand", 900}));
  // Blue is choice 3, which gave 7 in the first round played and 5 in the second.
  EXPECT_EQ(awards.GetCumulativeAwardsForChoiceKey(Chips, "Blue"), 12);
  // Choices 1 and 3 both have 30, and a tie has several winners, listed in the order of the key
  // map. For a type that nobody has, all keys tie at zero.
  EXPECT_THAT(awards.GetWinners(Points), ElementsAre("Red", "Blue"));
  EXPECT_THAT(awards.GetWinners(Loyalty), ElementsAre("Red", "Green", "Blue"));
  // Awards by choice id are those of the last round, so this is 5 and not the 12 from both rounds.
  EXPECT_EQ(awards.GetChoiceIdAwardsForType(Chips).At(3), 5);
  EXPECT_EQ(awards.GetRevealedChoiceKeyCounts().At("Blue"), 2);
  EXPECT_EQ(awards.GetCurrentRoundRevealedChoiceKeyCounts().At("Blue"), 1);
}

// Choice 1 stands under two keys and keeps the first, Green, whose first format gives look 1.
// Choice 2 is Blue, which has no format, and choice 3 has no key, so both fall back to the default
// look 0. Choice 3 logs two lines, one for the missing key and one for the missing format.
TEST_F(BonusGameRulesTest, AWrongEntryCostsAChoiceItsLookButNotTheGame) {
  document.Set(std::make_shared<BonusGameConfig>(Parse<BonusGameConfig>(R"({"ChoiceKeyMap": {"ChoiceKeys": [
      {"ChoiceKey": "Green", "ChoiceIds": [1]}, {"ChoiceKey": "Blue", "ChoiceIds": [1, 2]}]}})")));
  struct Format {
    std::string choiceKey;
    int look = 0;
  };
  const std::vector<Format> formats{{"Green", 1}, {"Green", 2}, {"Bleu", 3}};
  LogCapture log;
  std::vector<int> looks;
  for (const int choice : {1, 2, 3}) looks.push_back(keys.GetFormatConfig(formats, choice).look);
  EXPECT_THAT(looks, ElementsAre(1, 0, 0));
  const auto line = [](const char* text) { return testing::Field(&LogCapture::Line::text, testing::HasSubstr(text)); };
  EXPECT_THAT(log.Take(), ElementsAre(line("duplicate ChoiceId '1'"), line("ChoiceKey 'Blue'"), line("ChoiceId of '3'"),
                                      line("ChoiceKey ''")));
}

TEST_F(BonusGameRulesTest, InAnInteractiveRoundTheTouchedIndexIsTheChoice) {
  // The second stage selects its round at index 1, which has no selected choices, so the touched
  // index decides between choices 2 and 3. Index 2 is past the end.
  Open(1, 0);
  EXPECT_TRUE(model.IsInteractive());
  EXPECT_EQ(choices.GetCurrent(1).choiceId, 3);
  EXPECT_THROW(choices.GetCurrent(2), ConfigException);
}

TEST(BonusGameStateTest, IndicesAndCountersOutOfRangeAreRefusedAndNoWagerGivesTheRatioZero) {
  // Indices must lie inside their lists: the first stage has the rounds 0 to 2, so 3 is refused.
  // Its two selected rounds allow the counter 0 or 1, as 2 would mean that the stage is over.
  void (*const kFaults[])(BasicBonusGameData&) = {
      [](BasicBonusGameData& d) { d = {}; },
      [](BasicBonusGameData& d) { d.stages[1].selectedRoundIndices = {}; },
      [](BasicBonusGameData& d) { d.stages[0].selectedRoundIndices = {3}; },
      [](BasicBonusGameData& d) { d.stages[0].rounds[1].selectedChoiceIndices = {-1}; },
      [](BasicBonusGameData& d) { d.bonusGameState.stagesPlayed = 3; },
      [](BasicBonusGameData& d) { d.bonusGameState.roundsPlayed = 2; },
  };
  auto sound = Parse<BasicBonusGameState>(kState);
  EXPECT_NO_THROW(sound.Validate());
  for (const auto& spoil : kFaults) {
    // Every fault gets a fresh copy, since otherwise the first one, which clears the data, would
    // hide the rest.
    BasicBonusGameState state = sound;
    spoil(state.bonusData);
    EXPECT_THROW(state.Validate(), UnexpectedResponseException) << &spoil - kFaults;
  }
  // The chips won are 500 and the wager per line is 10.
  EXPECT_EQ(sound.GetWinRatio(SumOf(sound.bonusAwardsTotal, AwardType::Chips)), 50);
  sound.wagerPerLine = 0;
  EXPECT_EQ(sound.GetWinRatio(100), 0);
}

TEST(BonusGameInitConfigTest, TheProgressChoosesTheInitSetting) {
  auto init = Parse<BonusGameInitConfig>(R"({"DefaultInitSettingId": "Fresh",
      "InitSettingBindings": [{"InitSettingId": "Second", "BonusGameStates": [{"StagesPlayed": 1}]}]})");
  // The binding leaves out the rounds, which counts as 0, so it fits one stage and no rounds. One
  // round more and the default applies.
  EXPECT_EQ(init.GetInitSettingId(1, 0), "Second");
  EXPECT_EQ(init.GetInitSettingId(1, 1), "Fresh");
  init.initSettingBindings.push_back(init.initSettingBindings[0]);
  // Two bindings for the same progress are refused even when another progress is asked for.
  EXPECT_THROW(init.GetInitSettingId(0, 0), ConfigException);
}

TEST(PartialBonusGameTest, APartSeesItsOwnStagesProgressAndTouches) {
  auto full =
      Parse<BasicBonusGameState>(R"({"BonusData": {"BonusGameState": {"StagesPlayed": 2, "RoundsPlayed": 1}, "Stages": [
      {"StageKey": "A", "SelectedRoundIndices": [0, 1]},
      {"StageKey": "B", "SelectedRoundIndices": [0, 1, 2], "IsAutoPlayRounds": true},
      {"StageKey": "A", "SelectedRoundIndices": [0, 1]}]}})");
  const auto cut = [&](const char* part) {
    // There are four touches for six played rounds: two for the first stage, a single one for the
    // whole second stage, because it plays itself, and one for the round played in the third.
    return GetSubState(Parse<PartialBonusGameConfig>(part), full, std::vector{4, 5, 3, 7});
  };

  // A stage key takes precedence over indices, so the 9, which is out of range, does no harm.
  const BasicBonusGameState a = cut(R"({"StageKey": "A", "StageIndices": [9]})"), b = cut(R"({"StageIndices": [1]})");
  EXPECT_EQ(a.Stages().size(), 2);
  EXPECT_THAT(a.Record(), testing::FieldsAre("", 1, 1, ElementsAre(4, 5, 7)));
  EXPECT_THAT(b.Record(), testing::FieldsAre("", 1, 0, ElementsAre(3)));
  // Refused are a part without stages, a key in the wrong case, indices that don't ascend, and an
  // index beyond the last stage.
  for (const char* wrong :
       {"{}", R"({"StageKey": "a"})", R"({"StageIndices": [1, 0]})", R"({"StageIndices": [0, 5]})"}) {
    EXPECT_THROW(cut(wrong), std::invalid_argument) << wrong;
  }
}

TEST(PartialBonusGameTest, TapsGoByStageKeyOrElseByOrderOfFirstOccurrence) {
  using Parts = std::vector<PartialBonusGameConfig>;
  const auto keyed = Parse<Parts>(R"([{"StageKey": "A"}, {"InteractiveOrder": 0}, {"StageKey": "B"}])");
  // Once parts have stage keys, the interactive order is ignored, and a part without a key gets no
  // answer instead of false.
  EXPECT_THAT(GetInteractivity(keyed, 0, "B"), ElementsAre(false, std::nullopt, true));
  EXPECT_THAT(GetInteractivity(keyed, 2, std::nullopt), ElementsAre(false, std::nullopt, false));
  const auto ordered =
      Parse<Parts>(R"([{"InteractiveOrder": 2}, {"InteractiveOrder": 1}, {"InteractiveOrder": 2}, {}])");
  // The numbers aren't sorted: 2 occurs first, so its two parts have the first turn and the part
  // with 1 the second. After that no part takes taps.
  EXPECT_THAT(GetInteractivity(ordered, 0, "A"), ElementsAre(true, false, true, std::nullopt));
  EXPECT_THAT(GetInteractivity(ordered, 1, "A"), ElementsAre(false, true, false, std::nullopt));
  EXPECT_THAT(GetInteractivity(ordered, 2, "A"), ElementsAre(false, false, false, std::nullopt));
}

}  // namespace

}  // namespace velkor::bonus
