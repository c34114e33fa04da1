#pragma once

#include "base/reflect/enum_names.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

namespace velkor {

/// How a movement speeds up and slows down. Configuration knows these names and numbers.
enum class Ease : uint8_t {
  Linear,
  SineIn,
  SineOut,
  SineInOut,
  QuadIn,
  QuadOut,
  QuadInOut,
  CubicIn,
  CubicOut,
  CubicInOut,
  QuartIn,
  QuartOut,
  QuartInOut,
  QuintIn,
  QuintOut,
  QuintInOut,
  ExpoIn,
  ExpoOut,
  ExpoInOut,
  CircIn,
  CircOut,
  CircInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut,
  Punch,  // swings out and back to the start
  BackIn,
  BackOut,
  BackInOut,
  BackInOutSmallBounce,
  BounceIn,
  BounceOut,
  BounceInOut,
  AnimationCurve  // linear: the curve itself is given as an `EaseCurve`
};
ENUM_NAMES(Ease, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn,
           QuartOut, QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut,
           ElasticIn, ElasticOut, ElasticInOut, Punch, BackIn, BackOut, BackInOut, BackInOutSmallBounce, BounceIn,
           BounceOut, BounceInOut, AnimationCurve)

/// How far a movement has come after the part `t` of its time, both from 0 to 1. Some eases swing beyond the ends.
float Apply(Ease ease, float t);

/// A named ease, or a function of your own from time to progress.
class EaseCurve {
 public:
  EaseCurve(Ease ease) : ease_(ease) {}  // NOLINT: either is given where a curve is wanted
  template <std::invocable<float> Function>
    requires(!std::is_same_v<std::remove_cvref_t<Function>, EaseCurve>)
  EaseCurve(Function curve) : own_(std::move(curve)) {}  // NOLINT

  float operator()(float t) const { return own_ ? own_(t) : Apply(ease_, t); }

 private:
  Ease ease_ = Ease::Linear;
  std::function<float(float)> own_;
};

}  // namespace velkor
