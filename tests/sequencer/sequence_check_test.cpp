/*
 * Runs the check of a whole card document and compares the complete list of mistakes, wording and
 * order included. The one document holds mistakes of several kinds, so the test also shows that
 * the check goes on after each of them. A new kind of mistake, or another order of the checks,
 * changes the expected list.
 */
#include "sequencer/playback/sequence_check.h"

#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

TEST_F(SequencerTest, ReportsAllMistakesOfADocumentAtOnce) {
  // Ids are told apart by case: "A" doesn't count as a second "a", only the last item does. The
  // bare text "c" is no object and so defines no item, which is why the "c" in NextItems leads
  // nowhere.
  const Json document = Json::Parse(R"([
    {"Id": "Open", "Root": "z", "GroupType": "Sometimes", "Items": [
      {"Id": "a", "DelayMS": "soon", "Method": "Note", "NextItems": ["b", "c"],
       "MethodParams": {"Text": "@target", "Duration": "long", "Colour": 3},
       "RequiredEventParams": [{"Key": "amount", "ComparisonType": "=>", "Value": "@{Amount"}]},
      {"Id": "b", "Methode": "Note", "Method": "note"}, "c", {"Id": "A"}, {"Id": "a"}]},
    {"Id": "Close", "Root": "a", "Items": [
      {"Id": "a", "Method": "Note", "MethodParams": {"Text": "@{Target}/$Theme$"}}]},
    {"Id": "Close", "Items": {}}])");
  std::vector<std::string> texts;
  for (const SequenceMistake& mistake : CheckSequences("Card", document, actions, views)) {
    texts.push_back(mistake.ToText());
  }
  // ElementsAre wants every element in this order and nothing beyond them. StartsWith leaves the
  // rest of a message open. Of the two Close sequences only the second has an unusable Items and
  // no Root.
  EXPECT_THAT(
      texts,
      ElementsAre(
          "Card: Open: Items: there is more than one item \"a\"", StartsWith("Card: Open: GroupType: expected a name"),
          "Card: Open: Root: there is no item \"z\"",
          "Card: Open: item a: DelayMS: expected a whole number, found text \"soon\"",
          "Card: Open: item a: NextItems: there is no item \"c\"",
          "Card: Open: item a: RequiredEventParams: events have no value \"amount\"; did you mean \"Amount\"?",
          "Card: Open: item a: RequiredEventParams: nothing compares by \"=>\"",
          StartsWith("Card: Open: item a: RequiredEventParams: Unexpected end"),
          "Card: Open: item a: MethodParams.Text: events have no value \"target\"; did you mean \"Target\"?",
          "Card: Open: item a: MethodParams.Duration: expected a number, found text \"long\"",
          "Card: Open: item a: MethodParams.Colour: Note has no such parameter",
          "Card: Open: item b: Methode: there is no such key; did you mean \"Method\"?",
          "Card: Open: item b: Method: there is no action \"note\"; did you mean \"Note\"?",
          "Card: Open: expected an object, found text \"c\"", "Card: Close: Id: there is more than one such sequence",
          "Card: Close: Items: expected an array, found an object", "Card: Close: Root: there is no item \"\""));
}

}  // namespace
}  // namespace velkor::sequencer
