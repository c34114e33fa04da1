/*
 * Checks the engine's vectors, quaternions, matrices and bounds by values worked out by hand and
 * by round trips. A round trip sends a point through a matrix and its inverse, or angles through a
 * quaternion and back, and expects to land where it began. Results are floats, so they are
 * compared within a tolerance.
 */
#include "engine/math.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-3f) {
  EXPECT_NEAR(actual.x, expected.x, tolerance);
  EXPECT_NEAR(actual.y, expected.y, tolerance);
  EXPECT_NEAR(actual.z, expected.z, tolerance);
}

TEST(Math, EulerAnglesTurnAboutZThenXThenY) {
  ExpectNear(Quaternion::FromEuler({0, 0, 90}) * Vector3(1, 0, 0), {0, 1, 0});
  ExpectNear(Quaternion::FromEuler({0, 90, 0}) * Vector3(0, 0, 1), {1, 0, 0});
  // x goes to y about z, then to z about x, then to x about y.
  ExpectNear(Quaternion::FromEuler({90, 90, 90}) * Vector3(1, 0, 0), {1, 0, 0});
}

TEST(Math, EulerAnglesReadBackFrom0To360) {
  for (Vector3 degrees : {Vector3(0, 0, 0), Vector3(0, 0, 270), Vector3(30, 200, 359), Vector3(330, 10, 180)}) {
    ExpectNear(Quaternion::FromEuler(degrees).ToEuler(), degrees, 0.05f);
  }
  ExpectNear(Quaternion::FromEuler({0, 0, -90}).ToEuler(), {0, 0, 270});
  // Straight down: other angles, the same rotation.
  Quaternion down = Quaternion::FromEuler({90, 40, 10});
  ExpectNear(Quaternion::FromEuler(down.ToEuler()) * Vector3(1, 2, 3), down * Vector3(1, 2, 3), 0.01f);
}

TEST(Math, InverseUndoesAMatrix) {
  Matrix place = Matrix::FromPlace({3, -4, 5}, Quaternion::FromEuler({10, 20, 30}), {2, 3, -1});
  Matrix camera = Matrix::Perspective(60, 1.5f, 1, 100) * place;
  ExpectNear(place.Inverse().Point(place.Point({7, 8, 9})), {7, 8, 9});
  // The place brings this point to a depth of about 14.8, between the near 1 and the far 100,
  // where the projection can be undone.
  ExpectNear(camera.Inverse().Project(camera.Project({1, 2, -9})), {1, 2, -9}, 0.01f);
}

TEST(Math, ProjectionsPutNearAndFarAtTheEnds) {
  for (const Matrix& m : {Matrix::Orthographic(-10, 10, -5, 5, 2, 50), Matrix::Perspective(60, 2, 2, 50)}) {
    EXPECT_NEAR(m.Project({0, 0, 2}).z, -1, 1e-4);
    EXPECT_NEAR(m.Project({0, 0, 50}).z, 1, 1e-4);
  }
}

TEST(Math, TransformedBoundsHoldTheTurnedBox) {
  Matrix turned = Matrix::FromPlace({100, 0, 0}, Quaternion::FromEuler({0, 0, 90}), {2, 1, 1});
  // The box grows to 20 by 4, then x turns to y and y to -x: x runs from -4 to 0, and 100 is
  // added.
  Bounds bounds = Transformed({{0, 0, 0}, {10, 4, 0}}, turned);
  ExpectNear(bounds.low, {96, 0, 0});
  ExpectNear(bounds.high, {100, 20, 0});
}

}  // namespace
}  // namespace velkor
