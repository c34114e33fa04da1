/*
 * Checks a model that keeps a count and a delta for each id, together with their sums by tag. Each
 * update carries a time that decides whether it still applies.
 */
#include "meta/consumables/model/countables_model.h"

#include <gtest/gtest.h>

namespace velkor::meta {
namespace {

DateTime At(int minute) { return DateTime(2024, 1, 1) + std::chrono::minutes(minute); }

struct CountablesModelTest : testing::Test {
  CountablesModelTest() { model.UpdateNew({{"a", {5, 2}}, {"b", {1, -1}}}, At(10)); }

  // "a" names "all" twice but is summed once: 5 + 1 = 6, and the deltas give 2 - 1 = 1.
  CountablesModel<CountAndDelta> model{[](std::string_view id) {
    return id == "a" ? std::vector<std::string>{"all", "first", "all"} : std::vector<std::string>{"all"};
  }};
};

TEST_F(CountablesModelTest, AnOlderRequestChangesNothing) {
  model.UpdateNew({{"a", {9, 9}}, {"c", {1, 1}}}, At(9));
  model.UpdateExisting(At(9));
  EXPECT_EQ(model.Get("a"), (CountAndDelta{5, 2}));
  EXPECT_EQ(model.Get("c"), CountAndDelta());
}

TEST_F(CountablesModelTest, AChangeIsReportedOnceAndItsCountStays) {
  // An equal time is still accepted. It clears the delta of "a", which the update does not
  // mention, and keeps its count.
  model.UpdateNew({{"b", {4, 3}}}, At(10));
  EXPECT_EQ(model.Get("a"), (CountAndDelta{5, 0}));
  EXPECT_EQ(model.Get("b"), (CountAndDelta{4, 3}));
  model.UpdateExisting(At(11));
  EXPECT_EQ(model.Get("b"), (CountAndDelta{4, 0}));
}

TEST_F(CountablesModelTest, TheSumsByTagFollowEveryChange) {
  EXPECT_EQ(model.GetTagged("all"), (CountAndDelta{6, 1}));
  EXPECT_EQ(model.GetTaggedUpdatedCounterDeltasDictionaryParam()->GetValueForIndex("first"), "2");
  model.UpdateNew({{"b", {3, 2}}}, At(11));
  EXPECT_EQ(model.GetTaggedCountersDictionaryParam()->GetValueForIndex("all"), "8");
  model.Reset();
  EXPECT_EQ(model.GetTaggedCountersDictionaryParam()->GetValueForIndex("all"), "0");
}

}  // namespace
}  // namespace velkor::meta
