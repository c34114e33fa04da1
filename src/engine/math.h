#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

// Space: x right, y up, z away from the viewer. Angles are in degrees.

namespace velkor {

inline constexpr float kDegreesToRadians = std::numbers::pi_v<float> / 180;
inline constexpr float kRadiansToDegrees = 180 / std::numbers::pi_v<float>;

struct Vector2 {
  float x = 0, y = 0;

  constexpr bool operator==(const Vector2&) const = default;
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = {x + b.x, y + b.y}; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = {x - b.x, y - b.y}; }
  constexpr Vector2& operator*=(float s) { return *this = {x * s, y * s}; }
  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return a += b; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return a -= b; }
  friend constexpr Vector2 operator*(Vector2 a, float s) { return a *= s; }
  friend constexpr Vector2 operator*(float s, Vector2 a) { return a *= s; }
  friend constexpr Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}  // NOLINT: a point of the plane is one of space
  constexpr Vector2 XY() const { return {x, y}; }

  constexpr bool operator==(const Vector3&) const = default;
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3& operator+=(Vector3 b) { return *this = {x + b.x, y + b.y, z + b.z}; }
  constexpr Vector3& operator-=(Vector3 b) { return *this = {x - b.x, y - b.y, z - b.z}; }
  constexpr Vector3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
  friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return a += b; }
  friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return a -= b; }
  friend constexpr Vector3 operator*(Vector3 a, float s) { return a *= s; }
  friend constexpr Vector3 operator*(float s, Vector3 a) { return a *= s; }
  friend constexpr Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
/// Component by component.
constexpr Vector2 Scale(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

template <class V>
float Length(V v) {
  return std::sqrt(Dot(v, v));
}
template <class V>
float Distance(V a, V b) {
  return Length(a - b);
}
/// Of length 1; the zero vector stays as it is.
template <class V>
V Normalized(V v) {
  float length = Length(v);
  return length > 0 ? v / length : v;
}

/// Not limited to the two ends: eases that swing over need that.
template <class T>
constexpr T Lerp(T a, T b, float t) {
  return a + (b - a) * t;
}

/// A rotation.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  /// Turned about z, then x, then y.
  static Quaternion FromEuler(Vector3 degrees);
  static Quaternion AboutAxis(Vector3 axis, float degrees);
  /// Each angle from 0 up to 360.
  Vector3 ToEuler() const;
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }

  constexpr bool operator==(const Quaternion&) const = default;
  /// First `b`, then `a`.
  friend constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  friend constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    Vector3 axis(q.x, q.y, q.z), twice = 2 * Cross(axis, v);
    return v + twice * q.w + Cross(axis, twice);
  }
};

/// Four by four, column by column, as OpenGL takes it.
struct Matrix {
  std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  /// Position, rotation and scale. Inline, as every moving object needs it in every frame.
  static constexpr Matrix FromPlace(Vector3 p, Quaternion q, Vector3 s) {
    const float xx = 2 * q.x * q.x, yy = 2 * q.y * q.y, zz = 2 * q.z * q.z;
    const float xy = 2 * q.x * q.y, xz = 2 * q.x * q.z, yz = 2 * q.y * q.z;
    const float wx = 2 * q.w * q.x, wy = 2 * q.w * q.y, wz = 2 * q.w * q.z;
    return {{(1 - yy - zz) * s.x, (xy + wz) * s.x, (xz - wy) * s.x, 0,  //
             (xy - wz) * s.y, (1 - xx - zz) * s.y, (yz + wx) * s.y, 0,  //
             (xz + wy) * s.z, (yz - wx) * s.z, (1 - xx - yy) * s.z, 0,  //
             p.x, p.y, p.z, 1}};
  }
  static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);
  static Matrix Perspective(float verticalDegrees, float aspect, float near, float far);

  constexpr Vector3 Translation() const { return {m[12], m[13], m[14]}; }
  /// For matrices without perspective.
  constexpr Vector3 Point(Vector3 p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
  }
  /// Turned and scaled, not moved.
  constexpr Vector3 Direction(Vector3 d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
  }
  /// Through a perspective: divided by the fourth coordinate.
  Vector3 Project(Vector3 p) const;
  /// Of a matrix that can't be inverted (a scale of 0): all zeros but the last element.
  Matrix Inverse() const;

  bool operator==(const Matrix&) const = default;
  friend Matrix operator*(const Matrix& a, const Matrix& b);
};

struct Rectangle {
  float x = 0, y = 0, width = 0, height = 0;  // x, y: the corner with the smallest coordinates

  static constexpr Rectangle FromCorners(Vector2 low, Vector2 high) {
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vector2 Low() const { return {x, y}; }
  constexpr Vector2 High() const { return {Right(), Top()}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  /// The low edges belong to it, the high ones don't, so that adjacent rectangles share no point.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
  constexpr bool Overlaps(const Rectangle& b) const {
    return x < b.Right() && b.x < Right() && y < b.Top() && b.y < Top();
  }
  constexpr bool operator==(const Rectangle&) const = default;
};

/// The common part; empty (no width or height) when there is none.
constexpr Rectangle Intersection(const Rectangle& a, const Rectangle& b) {
  Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
  Vector2 high(std::max(low.x, std::min(a.Right(), b.Right())), std::max(low.y, std::min(a.Top(), b.Top())));
  return Rectangle::FromCorners(low, high);
}

/// A box along the axes.
struct Bounds {
  Vector3 low, high;

  constexpr Vector3 Center() const { return (low + high) / 2; }
  constexpr Vector3 Size() const { return high - low; }
  constexpr Rectangle XY() const { return Rectangle::FromCorners(low.XY(), high.XY()); }
  constexpr bool Contains(Vector3 p) const {
    return p.x >= low.x && p.y >= low.y && p.z >= low.z && p.x <= high.x && p.y <= high.y && p.z <= high.z;
  }
  constexpr void Include(Vector3 p) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
  }
  constexpr void Include(const Bounds& b) {
    Include(b.low);
    Include(b.high);
  }
  constexpr bool operator==(const Bounds&) const = default;
};

/// The box that holds `bounds` after `matrix` has moved, turned and scaled it.
Bounds Transformed(const Bounds& bounds, const Matrix& matrix);

}  // namespace velkor
