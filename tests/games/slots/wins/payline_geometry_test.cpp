/*
 * Checks the pure geometry of paylines with plain numbers and no scene: the points of a line, the
 * rounding of its corners, and the offsets that keep lines apart.
 */
#include "games/slots/wins/paylines/payline_geometry.h"

#include "games/slots/model/config/win_config.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::slots {
namespace {

using Points = std::vector<Vector3>;

MATCHER(IsNear, "") { return Distance(std::get<0>(arg), std::get<1>(arg)) < 0.01f; }

TEST(PaylineGeometry, AStyleReplacesEachCellByItsOffsetPointsButKeepsTheEnds) {
  const Points cells{{0, 0}, {100, 0}};
  PaylinesConfig paylines;
  // Without a style each cell gives one point, and the two ends are added even where they repeat a
  // cell.
  EXPECT_EQ(BuildPoints(cells, paylines, nullptr), (Points{{0, 0}, {0, 0}, {100, 0}, {100, 0}}));

  paylines.offsetIn = {-70, 0};
  paylines.offsetOut = {50, 0};
  LineStyle style;
  style.offsetPoints = {{-50, 0}, {50, 0}};
  // The cells at 0 and 100 give -50, 50 and 50, 150. The shared 50 is kept once, but the end, 100
  // + 50, stays although it repeats the last point.
  EXPECT_EQ(BuildPoints(cells, paylines, &style), (Points{{-70, 0}, {-50, 0}, {50, 0}, {150, 0}, {150, 0}}));
}

TEST(PaylineGeometry, OnlyRealCornersAreRounded) {
  const Points rightAngle{{0, 0}, {100, 0}, {100, 100}};
  // The corner becomes an arc around (90, 10): its middle lies at 90 + 7.07 and 10 - 7.07.
  EXPECT_THAT(ProcessRoundCorner(rightAngle, 10),
              testing::Pointwise(IsNear(), Points{{0, 0}, {90, 0}, {97.07f, 2.93f}, {100, 10}, {100, 100}}));

  // In turn: a straight line, since 200/256 equals 400/512; a segment without length; and a line
  // that turns straight back.
  const Points kUnchanged[] = {
      {{0, 0}, {256, 200}, {768, 600}}, {{0, 0}, {100, 0}, {100, 0}}, {{0, 0}, {9, 0}, {0, 0}}};
  for (const Points& points : kUnchanged) EXPECT_EQ(ProcessRoundCorner(points, 10), points);
}

TEST(PaylineGeometry, LinesShownTogetherSpreadUpAndDownInTurn) {
  PaylinesConfig paylines;
  paylines.lines.emplace(20);
  // The first two lines share the middle, and later ones move 15 down, 15 up, then 30 down.
  for (int index = 0; const float y : {0, 0, -15, 15, -30})
    EXPECT_NEAR(GetPaylineOffset(index++, paylines, 3, 200).y, y, 0.001f);
}

}  // namespace
}  // namespace velkor::slots
