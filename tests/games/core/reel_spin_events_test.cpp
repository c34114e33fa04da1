/*
 * Checks how the list of events in a spin's reply is read from JSON and then searched. Reading
 * turns each entry's type name into a kind of event with its own data. An unknown type name is
 * logged and skipped, while a known type with malformed data throws JsonError for the whole list.
 * The later tests look at what is done across events: finding them by type and id, counting
 * replaced cells, and dropping an older form of a jackpot.
 */
#include "games/core/spins/reel_spin_events.h"

#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "games/core/spins/spin_event_data.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::games {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::ThrowsMessage;

// Adds the brackets of the list, so callers pass one object or several separated by commas.
ReelSpinEvents ReadEvents(std::string_view objects) {
  return Read<ReelSpinEvents>(Json::Parse(fmt::format("[{}]", objects)));
}

TEST(SymbolCoordinateTest, CellsAreArraysOfTwoNumbers) {
  // Numbers after the second are ignored.
  EXPECT_EQ(Read<SymbolCoordinate>(Json::Parse("[4, 0, 9]")), (SymbolCoordinate{4, 0}));
  EXPECT_EQ(Write(SymbolVector{0, -1}).ToText(), "[0,-1]");
  // A cell needs two numbers in an array, and 2147483647 is refused although it fits an int.
  for (const char* bad : {"[4]", "[4, null]", "7", "[0, 2147483647]", R"({"x": 1, "y": 2})"}) {
    EXPECT_THROW(Read<SymbolCoordinate>(Json::Parse(bad)), JsonError) << bad;
  }
  EXPECT_EQ((SymbolCoordinate{1, 2} - SymbolVector{-1, 3}).ToString(), "SymbolCoordinate(2, -1)");
  // The difference is (-2, 3), and its magnitude is 2 + 3 = 5, the steps along both axes and not
  // the straight distance of about 3.6.
  EXPECT_EQ((SymbolCoordinate{1, 5} - SymbolCoordinate{3, 2}).Magnitude(), 5);
}

TEST(ReelSpinEventsTest, EveryTypeNameGivesItsEvent) {
  using enum SpinEventType;
  // Each row has the event type, a small value that this type accepts, and the names that must
  // lead to it. Quest needs an element in its list, because each element becomes an event and an
  // empty list would give none.
  const std::tuple<SpinEventType, const char*, std::vector<std::string>> kCases[] = {
      {BonusGame, "null", {"Game", "BonusGame", "WheelBonusInstant", "PickBonusInstant", "RacingBonus"}},
      {Accumulator, "7", {"Accumulator", "FreeSpinBonusAccumulate"}},
      {InstantBonusFreeSpin, "null", {"FreeSpinBonusInstant"}},
      {RandomSymbol, "[[]]", {"SubstituteSymbolInRandomPosition", "RandomSymbol", "AnchoredOverlayingSymbol"}},
      {TransformSymbol, "[]", {"TransformSymbol"}},
      {ConnectSymbol, "[[]]", {"ConnectSymbol"}},
      {ExpandingSymbol, "[[]]", {"ExpandingSymbol"}},
      {ScatterTriggeredAllWinLinesMultiplier, "{}", {"ScatterTriggeredAllWinLinesMultiplier"}},
      {WinLineMultiplier, "[[]]", {"WinLineMultiplier"}},
      {StickySymbol, "[[]]", {"StickySymbol"}},
      {StickySymbolUpdate, "[]", {"StickySymbolUpdate"}},
      {NudgingReel, "[]", {"NudgingReel"}},
      {OverlayingReel, "[[]]", {"OverlayingReel"}},
      {TumblingReel, "{}", {"TumblingReel"}},
      {ProgressiveWin, "{}", {"Progressive", "ProgressiveWin"}},
      {Quest, "[{}]", {"Quest", "Quests"}},
      {VelkorCounter, "[]", {"VelkorCounter"}},
      {ReelStripSwapper, "[]", {"ReelStripSwapper"}},
  };
  for (const auto& [type, value, names] : kCases) {
    for (const std::string& name : names) {
      // Value and Values are both present since some names, such as ProgressiveWin, take their
      // data from the second. The doubled braces are how fmt writes a single one.
      const ReelSpinEvents events =
          ReadEvents(fmt::format(R"({{"Type": "{}", "Id": "wheel1", "Value": {}, "Values": []}})", name, value));
      ASSERT_TRUE(events.ContainsEvent(type)) << name;
      // The trigger keeps the name as it was sent, so names of the same type can still be told
      // apart.
      EXPECT_EQ(GetData(*events.begin()).trigger, name);
      EXPECT_EQ(GetData(*events.begin()).bonusId, "wheel1");
    }
  }
}

TEST(ReelSpinEventsTest, AnUnknownTypeIsSkippedAndAMalformedEventFailsTheReply) {
  LogCapture log;
  // The event after the unknown one must still be read.
  const ReelSpinEvents events = ReadEvents(R"({"Type": "Comet"}, {"Type": "Accumulator", "Value": 7})");
  EXPECT_EQ(events.Get<AccumulatorSpinEventData>().amount, 7);
  EXPECT_THAT(log.Take(), ElementsAre(Field(&LogCapture::Line::text, HasSubstr("Type: Comet Not Found."))));

  // Covers a missing type, missing values, an object in place of a list, text in place of a
  // number, an index into an empty list of choices, and an empty position. The last one shows that
  // an unknown type of award is an error, unlike an unknown type of event.
  for (
      const char* bad : {
          R"({"Value": 7})",
          R"({"Type": "Accumulator"})",
          R"({"Type": "VelkorCounter"})",
          R"({"Type": "StickySymbol", "Value": {}})",
          R"({"Type": "NudgingReel", "Value": [{"Reel": "left"}]})",
          R"({"Type": "WinLineMultiplier", "Value": [[{"Pos": [0, 0], "Choices": [], "SelectedChoiceIndices": [0]}]]})",
          R"({"Type": "WinLineMultiplier", "Value": [[{"Pos": []}]]})",
          R"({"Type": "ScatterTriggeredAllWinLinesMultiplier", "Value": {"Choices": [{"Awards": [{"Type": "X"}]}]}})",
      }) {
    EXPECT_THROW(ReadEvents(bad), JsonError) << bad;
  }
}

TEST(ReelSpinEventsTest, EventsAreFoundByTypeAndId) {
  const ReelSpinEvents events = ReadEvents(R"({"Type": "TumblingReel", "Value": {"EventId": "t1"}},
                                              {"Type": "TumblingReel", "Value": {"EventId": "t2"}})");
  // Without an id the first event of the type is returned.
  EXPECT_EQ(events.Get<TumblingReelSpinEventData>().eventId, "t1");
  EXPECT_EQ(events.Get<TumblingReelSpinEventData>("t2").eventId, "t2");
  // Ids are compared with regard to case. For this type the id comes from EventId inside the
  // value.
  EXPECT_FALSE(events.ContainsEvent(SpinEventType::TumblingReel, "T2"));
  EXPECT_EQ(events.GetAll<TumblingReelSpinEventData>().size(), 2u);
  // Asking for an absent event throws and names the type, so callers that aren't sure should use
  // ContainsEvent() first.
  EXPECT_THAT([&] { events.Get<StickySymbolSpinEventData>(); },
              ThrowsMessage<std::invalid_argument>("Cannot get ReelSpinEvent of type 'StickySymbol'."));
}

TEST(ReelSpinEventsTest, OnlyCellsWithAnOriginCountAsReplaced) {
  const ReelSpinEvents events = ReadEvents(R"(
      {"Type": "TransformSymbol", "Value": [{"Pos": [0, 0], "Orig": 1}, {"Pos": [0, 1]}, {"Pos": [0, 2], "Orig": 0}]},
      {"Type": "StickySymbolUpdate", "Value": [{"Pos": [1, 1]}]},
      {"Type": "ConnectSymbol", "Value": [[{}, {}], [{}, {"Orig": 3}, {}]]})");
  std::vector<std::pair<size_t, int>> counts;
  for (const auto* event : events.GetAllSymbolOverlay()) {
    counts.emplace_back(event->symbolOverlays.size(), event->OrigEventsCount());
  }
  // TransformSymbol drops its cell without an origin and keeps two of three, where Orig 0 counts
  // as an origin too. StickySymbolUpdate keeps such a cell but doesn't count it. ConnectSymbol
  // joins its lists to 2 + 3 = 5 cells, one of them with an origin.
  EXPECT_THAT(counts, ElementsAre(testing::Pair(2, 2), testing::Pair(1, 0), testing::Pair(5, 1)));
  // The search starts behind the given type and passes over StickySymbolUpdate, which has no
  // origins. Behind the last event it finds nothing.
  EXPECT_EQ(events.GetNextHasOrig(SpinEventType::TransformSymbol), events.Find<ConnectSymbolsEventData>());
  EXPECT_EQ(events.GetNextHasOrig(SpinEventType::ConnectSymbol), nullptr);
}

TEST(ReelSpinEventsTest, ALegacyJackpotIsDroppedOnlyBesideTheNewForm) {
  const std::string old = R"({"Type": "Progressive", "Value": {"PoolId": "old"}})";
  const std::string current = R"({"Type": "ProgressiveWin", "Values": [{"PoolId": "new",
      "SymbolPositions": [{"Pos": [2, 1]}, {"Pos": [0, 2]}, {"Pos": [0, 0]}]}]})";
  // Without the new form, both old events stay.
  EXPECT_EQ(ReadEvents(old + "," + old).GetAll<ProgressiveWinSpinEventData>().size(), 2u);

  const ReelSpinEvents both = ReadEvents(old + "," + current);
  ASSERT_EQ(both.GetAll<ProgressiveWinSpinEventData>().size(), 1u);
  const auto at = [](int reel, int row) { return Field(&SymbolEvent::pos, SymbolCoordinate{reel, row}); };
  // The positions come out sorted by reel and then by row, not in the order of the reply.
  EXPECT_THAT(both.Get<ProgressiveWinSpinEventData>().progressiveWins.at(0).symbolPositions,
              ElementsAre(at(0, 0), at(0, 2), at(2, 1)));
}

TEST(ReelSpinEventsTest, MultipliersKeepTheSelectedChoicesAndQuestsAreOneEventEach) {
  const ReelSpinEvents events = ReadEvents(R"(
      {"Type": "WinLineMultiplier", "Value": [[{"Pos": [3, 1], "SelectedChoiceIndices": [2, 0], "Choices": [
        {"ChoiceId": 10, "Awards": [{"Type": "Chips", "Value": 50}]}, {"ChoiceId": 11},
        {"ChoiceId": 12, "Awards": [{"Type": "Multiplier", "Value": 3}]}]}]]},
      {"Type": "Quests", "Value": [{"NumSpinsRemaining": null}, {"NumSpinsRemaining": 4}]})");
  const auto& multiplier = events.Get<WinLineMultiplierSpinEventData>().values.at(0);
  // The selected numbers are places in Choices and not choice ids, and their order is kept: 2 and
  // 0 give the ids 12 and 10.
  EXPECT_THAT(multiplier.selectedChoices, ElementsAre(Field(&Choice::choiceId, 12), Field(&Choice::choiceId, 10)));
  EXPECT_EQ(multiplier.location, (SymbolCoordinate{3, 1}));
  // The multiplier comes from the award of that type alone, and the 50 chips play no part in it.
  EXPECT_EQ(GetAwardedMultiplier(multiplier.selectedChoices), 3);

  const auto spins = [](std::optional<int> left) { return Field(&QuestSpinEventData::numSpinsRemaining, left); };
  // Each quest in the list becomes an event of its own, and null is read as no number.
  EXPECT_THAT(events.GetAll<QuestSpinEventData>(), ElementsAre(spins(std::nullopt), spins(4)));
}

}  // namespace
}  // namespace velkor::games
