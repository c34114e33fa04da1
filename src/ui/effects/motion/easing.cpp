/*
 * Turns a linear progress into an eased one for two enumerations. Curves that the engine also has
 * go to `Apply`; back and elastic are written here once as ease-ins, which `Evaluate` mirrors into
 * the ease-out and, through `InOut`, the ease-in-out.
 */
#include "ui/effects/motion/easing.h"

#include "engine/animation/ease.h"

#include <cmath>
#include <numbers>

namespace velkor::ui {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// Up to here both enumerations list the same curves.
static_assert(static_cast<int>(EaseType::CircularEaseInOut) == static_cast<int>(Ease::CircInOut));

// Runs backwards first: at 0.5 it gives 0.125 - 0.5 = -0.375.
float Back(float t) { return t * t * t - t * std::sin(t * kPi); }
float Elastic(float t) { return std::sin(6.5f * kPi * t) * std::exp2(10 * (t - 1)); }
float InOut(float (*in)(float), float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

// Four parabolas that meet at a value of 1, at 4/11, 8/11 and 0.9; the last one also ends at 1.
float BounceOut(float t) {
  if (t < 4.0f / 11) return 121 * t * t / 16;
  if (t < 8.0f / 11) return 9.075f * t * t - 9.9f * t + 3.4f;
  if (t < 0.9f) return 12.066482f * t * t - 19.635458f * t + 8.898061f;
  return 10.8f * t * t - 20.52f * t + 10.72f;
}

}  // namespace

float Evaluate(EaseType ease, float t) {
  switch (ease) {
    case EaseType::BackEaseIn:
      return Back(t);
    case EaseType::BackEaseOut:
      return 1 - Back(1 - t);
    case EaseType::BackEaseInOut:
      return InOut(Back, t);
    case EaseType::ElasticEaseIn:
      return Elastic(t);
    case EaseType::ElasticEaseOut:
      return 1 - Elastic(1 - t);
    case EaseType::ElasticEaseInOut:
      return InOut(Elastic, t);
    case EaseType::BounceEaseOut:
      return BounceOut(t);
    default:
      // The cast needs the shared curves in the same order in both enumerations; the assertion
      // above compares just the last of them.
      return ease <= EaseType::CircularEaseInOut ? Apply(static_cast<Ease>(ease), t) : t;
  }
}

float Evaluate(SimpleEase ease, float t) {
  switch (ease) {
    case SimpleEase::Exponential:
      return Apply(Ease::QuadIn, t);
    case SimpleEase::EaseIn:
      return Apply(Ease::SineIn, t);
    case SimpleEase::EaseOut:
      return Apply(Ease::SineOut, t);
    case SimpleEase::EaseInOut:
      return t * t * (3 - 2 * t);
    case SimpleEase::EaseInOutSmoother:
      return t * t * t * (t * (6 * t - 15) + 10);
    default:
      return t;
  }
}

}  // namespace velkor::ui
