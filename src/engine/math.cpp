/*
 * Builds rotations and projections, inverts matrices and moves boxes. Matrix elements lie at
 * m[column * 4 + row] throughout. Quaternions are made from the sine and cosine of half the angle,
 * and ToEuler is derived from the order of turns in FromEuler, so the two must change together.
 */
#include "engine/math.h"

namespace velkor {
namespace {

float FullTurn(float degrees) {
  float turned = std::fmod(degrees, 360.0f);
  if (turned < 0) turned += 360;
  // A tiny negative angle plus 360 rounds to 360 itself, which must become 0 to stay below a full
  // turn; -90 simply becomes 270.
  return turned >= 360 || std::abs(turned) < 1e-5f ? 0 : turned;
}

}  // namespace

Quaternion Quaternion::AboutAxis(Vector3 axis, float degrees) {
  float half = degrees * kDegreesToRadians / 2;
  // A zero axis stays zero here, and the resulting quaternion leaves vectors unturned.
  Vector3 v = Normalized(axis) * std::sin(half);
  return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::FromEuler(Vector3 degrees) {
  Vector3 half = degrees * (kDegreesToRadians / 2);
  Quaternion aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
  if (degrees.x == 0 && degrees.y == 0) return aboutZ;
  Quaternion aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
  Quaternion aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
  return aboutY * aboutX * aboutZ;
}

Vector3 Quaternion::ToEuler() const {
  float sinX = 2 * (w * x - y * z);
  Vector3 radians;
  // Near the poles only the difference of y and z can be told, so y takes it all: (90, 30, 10)
  // comes back as (90, 20, 0). This also keeps a sine rounded past 1 from asin, which would give
  // NaN.
  if (std::abs(sinX) > 0.99999f) {  // looking straight up or down: y and z turn about the same axis
    radians = {std::copysign(std::numbers::pi_v<float> / 2, sinX), 2 * std::atan2(y, w), 0};
  } else {
    radians = {std::asin(sinX), std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)),
               std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z))};
  }
  Vector3 degrees = radians * kRadiansToDegrees;
  return {FullTurn(degrees.x), FullTurn(degrees.y), FullTurn(degrees.z)};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
  Matrix r;
  // Scale and offset map each range to -1 to 1: from 0 to 200, the factor is 0.01 and the offset
  // -1.
  r.m[0] = 2 / (right - left);
  r.m[5] = 2 / (top - bottom);
  r.m[10] = 2 / (far - near);
  r.m[12] = -(right + left) / (right - left);
  r.m[13] = -(top + bottom) / (top - bottom);
  r.m[14] = -(far + near) / (far - near);
  return r;
}

Matrix Matrix::Perspective(float verticalDegrees, float aspect, float near, float far) {
  float scale = 1 / std::tan(verticalDegrees * kDegreesToRadians / 2);
  Matrix r;
  r.m[0] = scale / aspect;
  r.m[5] = scale;
  r.m[10] = (far + near) / (far - near);
  // Puts z into the fourth coordinate, by which Project divides. With near 1 and far 3, z = 1
  // gives (2 - 3) / 1 = -1 and z = 3 gives (6 - 3) / 3 = 1.
  r.m[11] = 1;
  r.m[14] = -2 * far * near / (far - near);
  r.m[15] = 0;
  return r;
}

Vector3 Matrix::Project(Vector3 p) const {
  float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
  // Points in the plane of the camera have w = 0 and are returned undivided.
  return w != 0 ? Point(p) / w : Point(p);
}

Matrix operator*(const Matrix& a, const Matrix& b) {
  Matrix r;
  for (int column = 0; column < 4; ++column) {
    const float* by = &b.m[column * 4];
    for (int row = 0; row < 4; ++row) {
      // Each column of the result is a column of b sent through a, so b acts first on a point.
      r.m[column * 4 + row] = a.m[row] * by[0] + a.m[4 + row] * by[1] + a.m[8 + row] * by[2] + a.m[12 + row] * by[3];
    }
  }
  return r;
}

Matrix Matrix::Inverse() const {
  // Two by two minors of the first two and the last two columns.
  float a0 = m[0] * m[5] - m[1] * m[4], a1 = m[0] * m[6] - m[2] * m[4], a2 = m[0] * m[7] - m[3] * m[4];
  float a3 = m[1] * m[6] - m[2] * m[5], a4 = m[1] * m[7] - m[3] * m[5], a5 = m[2] * m[7] - m[3] * m[6];
  float b0 = m[8] * m[13] - m[9] * m[12], b1 = m[8] * m[14] - m[10] * m[12], b2 = m[8] * m[15] - m[11] * m[12];
  float b3 = m[9] * m[14] - m[10] * m[13], b4 = m[9] * m[15] - m[11] * m[13], b5 = m[10] * m[15] - m[11] * m[14];
  float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
  // The last element stays 1, so that Project through this matrix divides by 1 and gives the
  // origin.
  if (determinant == 0) return {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
  float s = 1 / determinant;
  return {{(m[5] * b5 - m[6] * b4 + m[7] * b3) * s, (-m[1] * b5 + m[2] * b4 - m[3] * b3) * s,
           (m[13] * a5 - m[14] * a4 + m[15] * a3) * s, (-m[9] * a5 + m[10] * a4 - m[11] * a3) * s,
           (-m[4] * b5 + m[6] * b2 - m[7] * b1) * s, (m[0] * b5 - m[2] * b2 + m[3] * b1) * s,
           (-m[12] * a5 + m[14] * a2 - m[15] * a1) * s, (m[8] * a5 - m[10] * a2 + m[11] * a1) * s,
           (m[4] * b4 - m[5] * b2 + m[7] * b0) * s, (-m[0] * b4 + m[1] * b2 - m[3] * b0) * s,
           (m[12] * a4 - m[13] * a2 + m[15] * a0) * s, (-m[8] * a4 + m[9] * a2 - m[11] * a0) * s,
           (-m[4] * b3 + m[5] * b1 - m[6] * b0) * s, (m[0] * b3 - m[1] * b1 + m[2] * b0) * s,
           (-m[12] * a3 + m[13] * a1 - m[14] * a0) * s, (m[8] * a3 - m[9] * a1 + m[10] * a0) * s}};
}

Bounds Transformed(const Bounds& bounds, const Matrix& matrix) {
  Vector3 center = matrix.Point(bounds.Center()), half = bounds.Size() / 2, reach;
  for (int axis = 0; axis < 3; ++axis) {
    const float* column = &matrix.m[axis * 4];
    float length = axis == 0 ? half.x : axis == 1 ? half.y : half.z;
    // Absolute values add up to the farthest corner along each axis without visiting all eight.
    // Half sizes (2, 1, 0) turned by 90 degrees about z reach (1, 2, 0).
    reach += Vector3(std::abs(column[0]), std::abs(column[1]), std::abs(column[2])) * length;
  }
  return {center - reach, center + reach};
}

}  // namespace velkor
