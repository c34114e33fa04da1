/*
 * Checks the small language in which sequences refer to the event: "@" reads a property of the
 * parameters, "$...$" a variable. The same fixture serves the replacing of texts, the requirements
 * that decide whether an item is played, and the selectors that pick from lists. Tests may change
 * the parameters freely, as each gets a fresh fixture.
 */
#include "sequencer/params/expressions.h"

#include "sequencer/params/event_param.h"
#include "sequencer/params/requirement_selector.h"
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::HasSubstr;

class ExpressionTest : public SequencerTest {
 protected:
  // The asset holds a variable in its value, and "$Which$" holds the name of a property, so
  // variables are tested on both sides of a lookup. Target and TimerTags are left unset for the
  // cases that need something absent.
  ExpressionTest() {
    params.amount = Decimal::FromUnits(250, 2);
    params.index = 1;
    params.isFreeSpin = true;
    params.bundle = "cards";
    params.asset = "$Theme$/King";
    params.args = std::make_shared<ListParam>(std::initializer_list<std::string>{"a", "b"});
    params.taggedCounters = std::make_shared<DictionaryParam>(DictionaryParam::Map{{"spins", "7"}}, "0");
    variables.values = {{"$Theme$", "gold"}, {"$Which$", "Amount"}};
  }
  EventParams params;
};

TEST_F(ExpressionTest, ReadsWhatTheEventBrings) {
  // A property that makes up the whole text keeps its kind: a number, a bool or null. Next to
  // other text it becomes text, so "@{Amount}@{Index}" gives "2.501", which is 2.50 followed by 1.
  // An unknown key of TaggedCounters gives the "0" set as its default.
  const std::pair<const char*, Json> cases[] = {
      {"plain", "plain"},
      {"@Amount", Json::Number("2.50")},
      {"@IsFreeSpin", true},
      {"@Target", nullptr},
      {"Win @{Amount}!", "Win 2.50!"},
      {"@{Amount}@{Index}", "2.501"},
      {"@{Index} of @{Amount}", "1 of 2.50"},
      {"free: @IsFreeSpin", "free: True"},
      {"a{b}c", "abc"},
      {"@Args[0]", "a"},
      {"@Args[@Index]", "b"},
      {"@Args[0]@Bundle", "acards"},
      {"@TaggedCounters[spins]", "7"},
      {"@TaggedCounters[none]", "0"},
      {"@{Bundle}/@{Asset}", "cards/gold/King"},
      {"@{Bundle}/", "cards/"},
      {"@$Which$", Json::Number("2.50")},
      {"$Theme$ card", "gold card"},
  };
  for (const auto& [text, value] : cases) {
    const Json result = replacer.ReplacePassthroughParams(text, &params);
    EXPECT_EQ(result, value) << text;
    EXPECT_EQ(result.Kind(), value.Kind()) << text;
  }
}

TEST_F(ExpressionTest, SaysWhatIsWrong) {
  // A name without braces runs on over blanks, hence "Amount now". Braces end the property before
  // an index is seen, so "@{Args}[0]" lacks its index. An absent Target gives null on its own but
  // is an error inside a text.
  const std::pair<const char*, const char*> cases[] = {
      {"@amount", "Unknown property 'amount'."},
      {"@Amount now", "Unknown property 'Amount now'."},
      {"@Args", "Missing index operator on indexable property 'Args'."},
      {"@Amount[0]", "Cannot index property 'Amount' because it is non-indexable."},
      {"@TimerTags[0]", "Cannot index property 'TimerTags' because it is null."},
      {"@Args[0", "Expecting ']'"},
      {"@Args[2]", "out of range"},
      {"a]", "Unexpected operator ']'."},
      {"list[0]", "An index needs a property"},
      {"@{Args}[0]", "Missing index operator"},
      {"mail@", "Expecting a name"},
      {"@{Amount", "Expecting '}'"},
      {"by @{Target}", "absent"},
  };
  for (const auto& [text, message] : cases) {
    try {
      replacer.ReplacePassthroughParams(text, &params);
      // Reached only if nothing was thrown.
      ADD_FAILURE() << text;
    } catch (const std::runtime_error& error) {
      EXPECT_THAT(error.what(), HasSubstr(message)) << text;
    }
  }
}

TEST_F(ExpressionTest, EveryMemberIsFoundByItsName) {
  // Adding or removing a parameter fails here until the number is changed with it.
  EXPECT_EQ(EventParam::All().size(), 418);
  const EventParams fresh;
  EXPECT_EQ(EventParam::Find("IsProgressiveOff")->Read(fresh), Json(true));
  EXPECT_EQ(EventParam::Find("EventId")->Read(fresh), Json(fresh.EventId()));
  // A copy gets an id of its own, so it counts as another event.
  EXPECT_NE(EventParams(fresh).EventId(), fresh.EventId());
  EXPECT_EQ(EventParam::Find("TargetLocalPosition")->Read(fresh), Json::Array({0, 0, 0}));
}

struct Condition {
  const char* json;
  bool passes;
};

TEST_F(ExpressionTest, RequirementsTestTheEvent) {
  params.count = 15;
  params.symbol = "";
  params.currentReelGroupCount = {{"Wild", 3}, {"King", 1}};
  params.betTierAward["Gold"] = {{"Chips", "5"}};
  params.symbolInteraction = std::make_shared<SymbolInteractionEvent>("A", "B");
  // The view is looked up when the requirement is tested, as Panel is created only after this
  // line.
  params.isViewExist = std::make_shared<IsViewExistEvent>(views);
  scene.Create("Panel");
  // Count is equal by its text, so "15.0" fails, while "<" and ">" compare numbers. With several
  // values one match is enough: 15 differs from 2, so "!=" passes although 15 is listed too. To
  // exclude a whole list takes Invert, which turns the final result around. An index out of range
  // and a divisor of 0 fail the requirement without an error. BetTierAward without Args is
  // compared by its keys.
  const Condition cases[] = {
      {R"({"Key": "Count", "Value": "15"})", true},
      {R"({"Key": "Count", "Value": "15.0"})", false},
      {R"({"Key": "Amount", "Value": "2.5"})", true},  // money by its value
      {R"({"Key": "Amount", "ComparisonType": "!=", "Value": "2.5"})", false},
      {R"({"Key": "Count", "Value": "1", "Values": ["2", "15"]})", true},
      {R"({"Key": "Count", "ComparisonType": "!=", "Values": ["15", "2"]})", true},
      {R"({"Key": "Count", "Invert": true, "Values": ["15", "2"]})", false},
      {R"({"Key": "Count"})", false},
      {R"({"Key": "Count", "ComparisonType": "divisible", "Value": "5"})", true},
      {R"({"Key": "Count", "ComparisonType": "divisible", "Value": "0"})", false},
      {R"({"Key": "Count", "ComparisonType": ">", "Value": "@Amount"})", true},
      {R"({"Key": "IsFreeSpin", "Value": "True"})", true},
      {R"({"Key": "IsFreeSpin", "Value": "true"})", false},
      {R"({"Key": "Bundle", "Value": "@{Bundle}"})", true},
      {R"({"Key": "Target", "Value": ""})", false},  // absent
      {R"({"Key": "Target", "Value": "x", "Invert": true})", true},
      {R"({"Key": "Symbol", "Value": ""})", true},  // empty
      {R"({"Key": "Args", "Args": ["Any"], "Value": "b"})", true},
      {R"({"Key": "Args", "Args": ["Last"], "Value": "a"})", false},
      {R"({"Key": "Args", "Args": ["Count"], "ComparisonType": ">=", "Value": "2"})", true},
      {R"({"Key": "Args", "Args": ["5"], "Value": "a"})", false},
      {R"({"Key": "TaggedCounters", "Args": ["spins"], "ComparisonType": "<", "Value": "7.5"})", true},
      {R"({"Key": "CurrentReelGroupCount", "Args": ["Wild"], "Values": ["2", "3"]})", true},
      {R"({"Key": "CurrentReelGroupCount", "Args": ["King"], "Value": "3"})", false},
      {R"({"Key": "BetTierAward", "Value": "Gold"})", true},
      {R"({"Key": "SymbolInteraction", "Args": ["Destination"], "Value": "B"})", true},
      {R"({"Key": "IsViewExist", "Value": "Panel"})", true},
      {R"({"Key": "IsViewExist", "Value": "Panel/Title"})", false},
  };
  for (const auto& [json, passes] : cases) {
    EXPECT_EQ(checker.Passes({Read<Requirement>(Json::Parse(json))}, params), passes) << json;
  }
}

TEST_F(ExpressionTest, SelectorsChooseFromLists) {
  const std::vector<Json> values{1, "2.5", 4};
  const auto passes = [&values](std::string_view selector, std::string_view wanted) {
    return PassesSelector(selector, values, [wanted](const Json& value) { return ParamToText(value) == wanted; });
  };
  EXPECT_TRUE(passes("First", "1") && passes("Last", "4") && passes("Any", "2.5") && passes("Sum", "7.5"));
  EXPECT_FALSE(passes("All", "1"));
  // 1 + 2.5 + 4, where the text counts as a number. Any names no single value and an empty list
  // has no last one, so those two throw, while an empty sum is "0".
  EXPECT_EQ(GetSelected("Sum", values), "7.5");
  EXPECT_EQ(GetSelected("Sum", {}), "0");
  EXPECT_THROW(GetSelected("Any", values), InvalidEventParamsException);
  EXPECT_THROW(GetSelected("Last", {}), InvalidEventParamsException);
}

// A count of 1 is already above the first value "0", yet the unreadable "x" still throws.
// Requirements are tested in order up to the first that fails: 1 is not 9, so the broken one
// behind it is not looked at.
TEST_F(ExpressionTest, BrokenRequirementsAreErrorsUnlessOneBeforeFails) {
  const auto broken =
      Read<Requirement>(Json::Parse(R"({"Key": "Count", "ComparisonType": ">", "Values": ["0", "x"]})"));
  const auto fails = Read<Requirement>(Json::Parse(R"({"Key": "Count", "Value": "9"})"));
  params.count = 1;
  EXPECT_THROW(checker.Passes({broken}, params), std::invalid_argument);
  EXPECT_FALSE(checker.Passes({fails, broken}, params));
}

}  // namespace
}  // namespace velkor::sequencer
