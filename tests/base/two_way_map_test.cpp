/*
 * Checks that a refused pair leaves no half behind in the map, and that removal through one side
 * also clears the other.
 */
#include "base/containers/two_way_map.h"

namespace velkor {
namespace {

TEST(TwoWayMapTest, BothSidesStayInStep) {
  TwoWayMap<int, std::string> map;
  map.Add(1, "one");
  EXPECT_THROW(map.Add(3, "one"), std::invalid_argument);
  EXPECT_FALSE(map.ContainsForward(3));
  EXPECT_EQ(map.Backward("one"), 1);
  map.RemoveBackward("one");
  EXPECT_FALSE(map.ContainsBackward("one"));
  EXPECT_THROW(map.Forward(1), std::out_of_range);
}

}  // namespace
}  // namespace velkor
