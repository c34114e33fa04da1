/*
 * Computes how far a movement has come at a part of its time. `Apply` takes the number of an
 * `Ease` as an index into a table of functions, so the table and the enumeration must keep the
 * same order. Most entries are built from a few curves that start slowly: `Out` turns such a curve
 * around and `InOut` joins both forms at the middle.
 */
#include "engine/animation/ease.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <iterator>
#include <numbers>

namespace velkor {
namespace {

using EaseFunction = float (*)(float t);
constexpr float kPi = std::numbers::pi_v<float>;

// The curves that start slowly; the others are made of them.

float Linear(float t) { return t; }
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return Quad(t * t); }
float Quint(float t) { return Quart(t) * t; }
// The power alone would give 2^-10 at 0, about 0.001, and the movement would begin with a small
// jump.
float Expo(float t) { return t == 0 ? 0 : std::exp2(10 * (t - 1)); }
// Keeps the root from a negative number, and so from NaN, if `t` is slightly above 1.
float Circ(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }

// A wave whose swings double in height with every tenth of the time, up to 1 at the end. `period`
// is the part of the whole time that one swing takes, so 0.3 makes a bit more than three of them.
float Swing(float t, float period) {
  // The formula leaves a small remainder at 0, so the ends are given exactly.
  if (t == 0 || t == 1) return t;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1) * 2 * kPi / period - kPi / 2);
}
float Elastic(float t) { return Swing(t, 0.3f); }
float SlowElastic(float t) { return Swing(t, 0.45f); }

// Below 0 until `t` reaches overshoot / (overshoot + 1), and 1 at the end whatever the overshoot.
// With 1.70158 it stays negative up to about 0.63 and goes as low as -0.1.
float Back(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
float UsualBack(float t) { return Back(t, 1.70158f); }
float FarBack(float t) { return Back(t, 2.59491f); }
float NearBack(float t) { return Back(t, 1); }

/// Four arcs of a ball that falls from 0 to 1.
float BounceOut(float t) {
  struct Arc {
    float end, top, height;
  };
  // Time is stretched to 2.75 here. Each arc is a parabola around `top`, moved up by `height`, and
  // neighbours meet at 1, the floor. A `t` of 0.5 becomes 1.375, which is in the second arc: 0.125
  // squared plus 0.75 is about 0.766.
  static constexpr Arc kArcs[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
  t *= 2.75f;
  // The search stops at the last arc, because a `t` of 1 becomes 2.75, which isn't below any end.
  const Arc* arc = kArcs;
  while (t >= arc->end && arc != std::end(kArcs) - 1) ++arc;
  return Quad(t - arc->top) + arc->height;
}

// Each tenth of the time halves the swing. The end is set to 0 by hand, as the wave hasn't quite
// died down by then.
float Punch(float t) { return t == 0 || t == 1 ? 0 : std::exp2(-10 * t) * std::sin(t * 2 * kPi / 0.3f); }

// The same curve backwards and upside down. For `Quad`, 0.2 gives 1 - 0.8 * 0.8 = 0.36.
template <EaseFunction in>
float Out(float t) {
  return 1 - in(1 - t);
}
template <EaseFunction in>
float InOut(float t) {
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

// In the order of the enumeration.
constexpr std::array<EaseFunction, 34> kCurves = {Linear,
                                                  Sine,
                                                  Out<Sine>,
                                                  InOut<Sine>,
                                                  Quad,
                                                  Out<Quad>,
                                                  InOut<Quad>,
                                                  Cubic,
                                                  Out<Cubic>,
                                                  InOut<Cubic>,
                                                  Quart,
                                                  Out<Quart>,
                                                  InOut<Quart>,
                                                  Quint,
                                                  Out<Quint>,
                                                  InOut<Quint>,
                                                  Expo,
                                                  Out<Expo>,
                                                  InOut<Expo>,
                                                  Circ,
                                                  Out<Circ>,
                                                  InOut<Circ>,
                                                  Elastic,
                                                  Out<Elastic>,
                                                  InOut<SlowElastic>,
                                                  Punch,
                                                  UsualBack,
                                                  Out<UsualBack>,
                                                  InOut<FarBack>,
                                                  InOut<NearBack>,
                                                  Out<BounceOut>,
                                                  BounceOut,
                                                  InOut<Out<BounceOut>>,
                                                  Linear};

}  // namespace

float Apply(Ease ease, float t) {
  const auto index = static_cast<size_t>(ease);
  // A number beyond the table counts as linear instead of reading past its end.
  return index < kCurves.size() ? kCurves[index](t) : t;
}

}  // namespace velkor
