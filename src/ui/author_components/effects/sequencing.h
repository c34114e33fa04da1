#pragma once

#include "base/color.h"
#include "engine/scene/component.h"
#include "ui/effects/motion/easing.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace velkor::ui {

/// Base of the effects that step through a ring of objects at a fixed rate, such as chasing bulbs.
class Sequencing : public Component {
 public:
  void OnEnabled() override;

 protected:
  friend void Describe(Fields& f, Sequencing& sequencing);

  int Count() const { return static_cast<int>(objects_.size()); }
  /// There must be an object.
  int Wrap(int index) const { return (index % Count() + Count()) % Count(); }
  /// Null when it is gone.
  GameObject* At(int index) const { return objects_[Wrap(index)].Get(); }
  int DrawIndex() const;

  /// Counts the frame's time. False during the start delay, and without objects or a positive rate.
  bool AdvanceTimer();
  /// How many steps have become due. Those that an excessive rate asks for are dropped.
  int TakeDueSteps();

  float sequenceRate_ = 1;  // steps a second

 private:
  std::vector<Ref<GameObject>> objects_;
  float startDelay_ = 0;
  float time_ = 0;  // towards the next step; negative during the start delay
};

enum class ActivationPattern : uint8_t {
  SingleRandom,
  SingleLinear,
  SingleReverseLinear,
  SinglePursuit,
  SingleReversePursuit,
  SingleCrissCross,
  DoubleRandom,
  DoubleLinear,
  DoubleReverseLinear,
  DoublePursuit,
  DoubleReversePursuit,
  DoubleCrissCross,
  SnakeLinear,
  SnakeReverseLinear,
  SnakePursuit,
  SnakeReversePursuit,
  SnakeCrissCross,
  HalfRandomSingles,
  HalfRandomDoubles,
  HalfRandomQuarter
};
ENUM_NAMES(ActivationPattern, SingleRandom, SingleLinear, SingleReverseLinear, SinglePursuit, SingleReversePursuit,
           SingleCrissCross, DoubleRandom, DoubleLinear, DoubleReverseLinear, DoublePursuit, DoubleReversePursuit,
           DoubleCrissCross, SnakeLinear, SnakeReverseLinear, SnakePursuit, SnakeReversePursuit, SnakeCrissCross,
           HalfRandomSingles, HalfRandomDoubles, HalfRandomQuarter)

/// Shows and hides its objects in a pattern, made for four or more. Disabling it shows them all.
class SequencingActivation final : public Sequencing {
 public:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, SequencingActivation& activation);
  using Indices = std::array<int, 4>;

  bool IsHalfRandom() const { return pattern_ >= ActivationPattern::HalfRandomSingles; }
  bool IsShown(int index) const { return At(index) && At(index)->IsActive(); }
  void Show(int index, bool isShown) const;
  void Restart(int index) const;
  /// One of the indices that are allowed, if any is.
  template <class Predicate>
  std::optional<int> DrawIndexIf(Predicate isAllowed) const;
  Indices NextIndices() const;
  void Step();
  void StepHalfRandom(bool isFirst) const;

  ActivationPattern pattern_ = ActivationPattern::SingleRandom;
  std::optional<Indices> previous_;
};

enum class FadePattern : uint8_t {
  Linear,
  ReverseLinear,
  Pursuit,
  ReversePursuit,
  CrissCross,
  RandomOne,
  RandomTwo,
  PingPong
};
ENUM_NAMES(FadePattern, Linear, ReverseLinear, Pursuit, ReversePursuit, CrissCross, RandomOne, RandomTwo, PingPong)

/// Lights up its objects' sprites in a pattern. Each fades on its own, so a fast rate leaves a trail.
class SequencingFade final : public Sequencing {
 public:
  SequencingFade() { sequenceRate_ = 30; }

  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override { ResetColors(); }

 private:
  friend void Describe(Fields& f, SequencingFade& fade);
  struct Fade {
    Color start, resting;
    float elapsed = 0;
  };

  void ResetColors();
  void StartPattern();
  void Step();
  void StartFades();
  Color ColorOf(const Fade& fade) const;

  FadePattern pattern_ = FadePattern::Pursuit;
  int startingObjectOffset_ = 0;
  Color inactiveColor_, activeColor_;
  SimpleEase colorEase_ = SimpleEase::Linear;
  float fadeInTime_ = 0.1f, holdOnTime_ = 0, fadeOutTime_ = 0.4f;
  bool useColorWheelFade_ = false;

  std::vector<std::optional<Fade>> fades_;  // one an object: a new fade replaces the running one
  bool hasStarted_ = false;
  int first_ = -1, second_ = -1, pingPongDelta_ = 1;
};

}  // namespace velkor::ui
