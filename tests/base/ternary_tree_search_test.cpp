/*
 * Shows how the tree files values under keys regardless of case, and how it answers prefix and
 * empty-key lookups.
 */
#include "base/text/ternary_tree_search.h"

#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

TEST(TernaryTreeSearchTest, FindsKeysAndValuesByPrefixWhateverTheirCase) {
  TernaryTreeSearch<int> tree;
  int value = 0;
  // Each value is its key's turn in the list. "Cat" is the same key as "cat", so six adds make
  // five keys and "cat" holds 2 and 6.
  for (const char* key : {"cart", "cat", "a", "B", "car", "Cat"}) tree.Add(key, ++value);
  EXPECT_EQ(tree.Count(), 5u);
  EXPECT_THAT(tree.Keys(), ElementsAre("a", "B", "car", "cart", "cat"));
  EXPECT_THAT(tree.GetPrefixMatches("car"), ElementsAre("car", "cart"));
  // Values follow key order, not the order of adding: car 5, cart 1, cat 2 and then 6.
  EXPECT_THAT(tree.PrefixSearch("CA"), ElementsAre(5, 1, 2, 6));
  EXPECT_THAT(tree["B"], testing::Pointee(ElementsAre(4)));
  EXPECT_TRUE(tree.Contains("ca"));
  EXPECT_EQ(tree["ca"], nullptr);
  EXPECT_FALSE(tree.Contains("cab"));
}

TEST(TernaryTreeSearchTest, EmptyKeysAreReported) {
  LogCapture log;
  TernaryTreeSearch<int> tree;
  tree.Add("", 1);
  EXPECT_TRUE(tree.Keys().empty());
  EXPECT_TRUE(tree.PrefixSearch("").empty());
  EXPECT_EQ(log.Take().size(), 2u);
}

}  // namespace
}  // namespace velkor
