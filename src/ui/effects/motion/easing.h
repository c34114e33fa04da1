#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>

namespace velkor::ui {

/// The eases of `Randomizer`. The back, elastic and bounce curves differ from those of `Ease`.
enum class EaseType : uint8_t {
  Linear,
  SineEaseIn,
  SineEaseOut,
  SineEaseInOut,
  QuadraticEaseIn,
  QuadraticEaseOut,
  QuadraticEaseInOut,
  CubicEaseIn,
  CubicEaseOut,
  CubicEaseInOut,
  QuarticEaseIn,
  QuarticEaseOut,
  QuarticEaseInOut,
  QuinticEaseIn,
  QuinticEaseOut,
  QuinticEaseInOut,
  ExponentialEaseIn,
  ExponentialEaseOut,
  ExponentialEaseInOut,
  CircularEaseIn,
  CircularEaseOut,
  CircularEaseInOut,
  BackEaseIn,
  BackEaseOut,
  BackEaseInOut,
  ElasticEaseIn,
  ElasticEaseOut,
  ElasticEaseInOut,
  BounceEaseOut
};
ENUM_NAMES(EaseType, Linear, SineEaseIn, SineEaseOut, SineEaseInOut, QuadraticEaseIn, QuadraticEaseOut,
           QuadraticEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut, QuarticEaseIn, QuarticEaseOut,
           QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut, QuinticEaseInOut, ExponentialEaseIn, ExponentialEaseOut,
           ExponentialEaseInOut, CircularEaseIn, CircularEaseOut, CircularEaseInOut, BackEaseIn, BackEaseOut,
           BackEaseInOut, ElasticEaseIn, ElasticEaseOut, ElasticEaseInOut, BounceEaseOut)

/// The eases of shine sweeps and sequenced fades.
enum class SimpleEase : uint8_t { Linear, Exponential, EaseIn, EaseOut, EaseInOut, EaseInOutSmoother };
ENUM_NAMES(SimpleEase, Linear, Exponential, EaseIn, EaseOut, EaseInOut, EaseInOutSmoother)

/// The progress at `t`, which is not clamped. An unknown ease is linear.
float Evaluate(EaseType ease, float t);
float Evaluate(SimpleEase ease, float t);

}  // namespace velkor::ui
