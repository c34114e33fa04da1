/*
 * Checks how a TaggedParam picks records by tag and reduces one of their fields, both as a
 * condition and as an index that yields text. The fixture supplies two records and is itself the
 * variable replacer, handing texts back unchanged, so arguments reach the param as written.
 */
#include "meta/consumables/tagged_param.h"

#include "sequencer/params/expressions.h"
#include "sequencer/params/requirement.h"

#include <gmock/gmock.h>

namespace velkor::meta {
namespace {

struct TaggedParamTest : testing::Test, sequencer::IConfigVariableReplacer {
  std::string ReplaceVariableIfValid(std::string_view text) const override { return std::string(text); }

  // The args are a tag, a field and a way to reduce it, and value is what the outcome is compared
  // with. A tag alone asks whether any record has it.
  bool Passes(std::vector<std::string> args, std::string value = "") const {
    const sequencer::PassthroughParamsReplacer replacer(*this);
    return param.Passes({"Boosts", std::move(args), {std::move(value)}, ""},
                        sequencer::RequirementPassChecker(replacer));
  }

  TaggedParam param{"BoostsParam", "Boost", [] {
                      // Tag x selects both records and y just the first, so sums over Delta are 2
                      // + 5 = 7 and 2.
                      return std::vector<TaggedParam::Member>{
                          {{"x", "y"},
                           Json::Parse(R"({"Delta": 2, "IsOn": false, "Tag": ["a", "b"]})"),
                           Json::Parse(R"({"Name": "Fox"})")},
                          {{"x"}, Json::Parse(R"({"Delta": 5, "IsOn": true, "Tag": []})")}};
                    }};
};

TEST_F(TaggedParamTest, ConditionsSelectAmongTheRecordsOfATag) {
  EXPECT_TRUE(Passes({"y"}));
  EXPECT_FALSE(Passes({"z"}));
  // An unknown tag merely fails a condition, whereas an index with one throws.
  EXPECT_FALSE(Passes({"z", "Delta", "First"}, "2"));
  EXPECT_TRUE(Passes({"x", "Delta", "Sum"}, "7"));
  EXPECT_TRUE(Passes({"y", "Delta", "Sum"}, "2"));
  EXPECT_TRUE(Passes({"x", "IsOn", "Any"}, "False"));
  EXPECT_FALSE(Passes({"x", "IsOn", "All"}, "True"));
  // The first record's tags are a and b; containing the value is enough.
  EXPECT_TRUE(Passes({"x", "Tag", "First"}, "b"));
  EXPECT_THROW(Passes({"x", "Delta"}), sequencer::InvalidEventParamsException);
  // Name is in the record's second document, which an index can read but a condition can't.
  EXPECT_THROW(Passes({"x", "Name", "First"}), sequencer::InvalidEventParamsException);
}

TEST_F(TaggedParamTest, AnIndexReadsAValueOrSaysWhatIsWrong) {
  EXPECT_EQ(param.GetValueForIndex("x, Delta, Last"), "5");
  EXPECT_EQ(param.GetValueForIndex("y,Name,First"), "Fox");
  for (const auto& [index, message] : std::initializer_list<std::pair<const char*, const char*>>{
           {"x,Delta", "Malformed index 'x,Delta' for BoostsParam."},
           {"z,Delta,Sum", "Unknown Boost Tag 'z' for BoostsParam."},
           {"x,Size,Sum", "Unknown arg 'Size' for BoostsParam."},
           {"x,Tag,First", "GetValueForIndex not supported for Tags in BoostsParam."}}) {
    EXPECT_THAT([&] { param.GetValueForIndex(index); },
                testing::ThrowsMessage<std::exception>(testing::StrEq(message)));
  }
}

}  // namespace
}  // namespace velkor::meta
