/*
 * Steps through a list of objects at a fixed rate, either showing and hiding them or fading the
 * colours of their sprites. The shared base turns game time into a number of due steps, and the
 * derived `OnUpdate` methods call `AdvanceTimer` first and `TakeDueSteps` only if that returns
 * true. The activation works out up to four positions per step from the previous ones and then
 * shows or hides objects there. The fade only starts fades in its steps; they run on every frame,
 * also between steps.
 */
#include "ui/author_components/effects/sequencing.h"

#include "base/log/static_logger.h"
#include "base/random.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {
namespace {

constexpr float kMaxStepsPerFrame = 64;

// Where up to four positions begin and how far each moves in a step. Entries that a pattern leaves
// at 0 have no effect on what it shows.
struct Course {
  std::array<int, 4> start, step;
};

/// Of the patterns that aren't random, over `n` objects.
Course CourseOf(ActivationPattern pattern, int n) {
  using enum ActivationPattern;
  constexpr std::array kForward{1, 1, 1, 1}, kBackward{-1, -1, -1, -1}, kCrossing{1, -1, 1, -1};
  const int q = n / 4;
  switch (pattern) {
    case SinglePursuit:
    case SnakeLinear:
      return {{0, n / 2}, kForward};
    case SingleReverseLinear:
    case DoubleReverseLinear:
      return {{n - 1, n - 2}, kBackward};
    case SingleReversePursuit:
    case SnakeReverseLinear:
      return {{n - 1, n / 2}, kBackward};
    case SingleCrissCross:
    case DoubleCrissCross:
      return {{0, 2 * q, 1, 2 * q - 1}, kCrossing};
    case DoublePursuit:
      return {{0, 2 * q, 1, 2 * q + 1}, kForward};
    case SnakePursuit:
      // With 8 objects the heads start at 0 and 4 and the tails at 6 and 2, each two behind its
      // head, which makes two snakes of two objects.
      return {{0, 2 * q, 3 * q, q}, kForward};
    case DoubleReversePursuit:
      return {{n - 1, 2 * q, n - 2, 2 * q - 1}, kBackward};
    case SnakeReversePursuit:
      return {{0, 2 * q, q, 3 * q}, kBackward};
    case SnakeCrissCross:
      return {{0, 2 * q, 3 * q, 3 * q}, kCrossing};
    default:
      return {{0, 1}, kForward};
  }
}

}  // namespace

void Sequencing::OnEnabled() {
  // Time below 0 is what remains of the delay. The first step falls due one interval after it
  // reaches 0.
  time_ = -std::max(startDelay_, 0.0f);
  if (objects_.empty()) QvLog::Log("WARNING: There are no objects in the 'Sequence these objects' array.");
}

int Sequencing::DrawIndex() const { return GetScene().System<Random>().Between(0, Count() - 1); }

bool Sequencing::AdvanceTimer() {
  if (objects_.empty() || sequenceRate_ <= 0) return false;
  time_ += GetScene().Clock().DeltaTime();
  return time_ >= 0;
}

int Sequencing::TakeDueSteps() {
  const float due = std::floor(time_ * sequenceRate_);
  // At 4 steps a second, 0.6 s makes 2 steps due and leaves 0.1 s for later. Above the limit the
  // backlog is dropped, so that a long frame isn't caught up with. The maximum keeps a rounding
  // error from passing for a start delay.
  time_ = due > kMaxStepsPerFrame ? 0 : std::max(time_ - due / sequenceRate_, 0.0f);
  return static_cast<int>(std::min(due, kMaxStepsPerFrame));
}

void Describe(Fields& f, Sequencing& s) {
  f("SequenceTheseObjects", s.objects_)("StartDelay", s.startDelay_)("SequenceRate", s.sequenceRate_);
}

void SequencingActivation::OnEnabled() {
  Sequencing::OnEnabled();
  previous_.reset();
  // These patterns work from what is shown already.
  if (IsHalfRandom()) return;
  for (int i = 0; i < Count(); ++i) Show(i, false);
}

void SequencingActivation::OnDisabled() {
  for (int i = 0; i < Count(); ++i) Show(i, true);
}

void SequencingActivation::OnUpdate() {
  if (!AdvanceTimer()) return;
  // A step can lead to this component being disabled. `OnDisabled` has then shown all objects, and
  // further steps would hide some again.
  for (int steps = TakeDueSteps(); steps > 0 && IsActiveAndEnabled(); --steps) Step();
}

void SequencingActivation::Show(int index, bool isShown) const {
  GameObject* object = At(index);
  // The component's own object may be in the list; hiding it would stop the sequence.
  if (object && object != &Object()) object->SetActive(isShown);
}

// Switching off first makes an object that is already shown start over.
void SequencingActivation::Restart(int index) const {
  Show(index, false);
  Show(index, true);
}

template <class Predicate>
std::optional<int> SequencingActivation::DrawIndexIf(Predicate isAllowed) const {
  std::vector<int> allowed;
  for (int i = 0; i < Count(); ++i) {
    if (isAllowed(i)) allowed.push_back(i);
  }
  if (allowed.empty()) return std::nullopt;
  return GetScene().System<Random>().Pick(allowed);
}

SequencingActivation::Indices SequencingActivation::NextIndices() const {
  const bool isDouble = pattern_ == ActivationPattern::DoubleRandom;
  if (isDouble || pattern_ == ActivationPattern::SingleRandom) {
    const auto isNew = [&](int i) {
      return !previous_ || (i != (*previous_)[0] && !(isDouble && i == (*previous_)[1]));
    };
    // The two draws are independent and may agree. If no index is allowed, as with a single object
    // after its first step, 0 is used.
    return {DrawIndexIf(isNew).value_or(0), DrawIndexIf(isNew).value_or(0)};
  }
  const Course course = CourseOf(pattern_, Count());
  Indices next;
  for (size_t i = 0; i < next.size(); ++i) {
    next[i] = Wrap(previous_ ? (*previous_)[i] + course.step[i] : course.start[i]);
  }
  return next;
}

void SequencingActivation::Step() {
  using enum ActivationPattern;
  const Indices next = NextIndices();
  // Empty on the first step after enabling, so nothing is hidden then.
  const std::optional<Indices> previous = std::exchange(previous_, next);
  const auto hidePrevious = [&](int head) {
    if (previous) Show((*previous)[head], false);
  };
  switch (pattern_) {
    case SingleRandom:
    case SingleLinear:
    case SingleReverseLinear:
      hidePrevious(0);
      return Show(next[0], true);
    case SinglePursuit:
    case SingleReversePursuit:
    case SingleCrissCross:
    case DoubleRandom:
      for (int head : {0, 1}) {
        hidePrevious(head);
        Restart(next[head]);
      }
      return;
    case DoubleLinear:
    case DoubleReverseLinear:
      // The new pair overlaps the old one: going from 0 and 1 to 1 and 2, only 0 goes dark.
      hidePrevious(0);
      Show(next[0], true);
      return Show(next[1], true);
    case DoublePursuit:
    case DoubleReversePursuit:
    case DoubleCrissCross:
      for (int head : {0, 1}) {
        // The index at `head + 2` runs one ahead of its partner. It alone is restarted, because
        // the partner moves to where it was and stays lit.
        Restart(next[head + 2]);
        hidePrevious(head);
        Show(next[head], true);
      }
      return;
    case SnakeLinear:
    case SnakeReverseLinear:
      Show(next[0], true);
      return Show(next[1], false);
    case SnakePursuit:
    case SnakeReversePursuit:
    case SnakeCrissCross: {
      const auto [head1, head2, tail1, tail2] = next;
      for (int head : {head1, head2}) {
        // Heads are restarted, except where both are on the same object.
        if (head1 != head2) Show(head, false);
        Show(head, true);
      }
      const bool crosses = pattern_ == SnakeCrissCross;
      // Where the snakes cross, a tail must not hide what the other snake covers. With 16 objects,
      // the eighth step has heads at 7 and 1 and tails at 3 and 5: both tails lie within the other
      // snake, so neither hides anything.
      if (!crosses || tail1 < head2 || tail2 < tail1) Show(tail1, false);
      if (!crosses || head1 < tail2 || tail2 < tail1) Show(tail2, false);
      return;
    }
    case HalfRandomSingles:
    case HalfRandomDoubles:
    case HalfRandomQuarter:
      return StepHalfRandom(!previous);
  }
}

void SequencingActivation::StepHalfRandom(bool isFirst) const {
  const auto drawShown = [this](bool isShown) { return DrawIndexIf([&](int i) { return IsShown(i) == isShown; }); };
  const int quarter = Count() / 4;
  // The first step hides half of the objects, rounded down to two whole quarters: 4 of 8, but also
  // 4 of 10.
  for (int left = isFirst ? 2 * quarter : 0; left > 0; --left) {
    if (const auto index = drawShown(true)) Show(*index, false);
  }
  if (pattern_ == ActivationPattern::HalfRandomQuarter) {
    std::array left{quarter, quarter};  // to hide, to show
    // Tries to hide and to show alternate, and a draw that is already in the wanted state is
    // wasted. With 8 objects, 16 tries change at most 2 each way, sometimes fewer.
    for (int i = 0; i < 2 * Count(); ++i) {
      const bool shows = i % 2 == 1;
      if (const int index = DrawIndex(); IsShown(index) != shows && left[i % 2]-- > 0) Show(index, shows);
    }
    return;
  }
  for (int swaps = pattern_ == ActivationPattern::HalfRandomDoubles ? 2 : 1; swaps > 0; --swaps) {
    if (isFirst) {
      Show(DrawIndex(), true);
    } else if (const auto hidden = drawShown(false), shown = drawShown(true); hidden && shown) {
      Show(*hidden, true);
      Show(*shown, false);
    }
  }
}

void Describe(Fields& f, SequencingActivation& activation) {
  Describe(f, static_cast<Sequencing&>(activation));
  f("Pattern", activation.pattern_);
}

void SequencingFade::OnEnabled() {
  Sequencing::OnEnabled();
  hasStarted_ = false;
  ResetColors();
}

void SequencingFade::ResetColors() {
  fades_.assign(Count(), std::nullopt);
  for (int i = 0; i < Count(); ++i) {
    if (SpriteRenderer* sprite = ComponentOf<SpriteRenderer>(At(i))) sprite->SetColor(inactiveColor_);
  }
}

void SequencingFade::OnUpdate() {
  fades_.resize(Count());  // automation can change the list
  if (AdvanceTimer()) {
    // The first fades begin as soon as the delay is over, ahead of the first due step.
    if (!std::exchange(hasStarted_, true)) StartPattern();
    for (int steps = TakeDueSteps(); steps > 0; --steps) Step();
  }
  for (int i = 0; i < Count(); ++i) {
    std::optional<Fade>& fade = fades_[i];
    SpriteRenderer* sprite = fade ? ComponentOf<SpriteRenderer>(At(i)) : nullptr;
    if (!fade || !sprite) continue;
    const bool hasEnded = fade->elapsed >= fadeInTime_ + holdOnTime_ + fadeOutTime_;
    sprite->SetColor(hasEnded ? fade->resting : ColorOf(*fade));
    // Time is added after drawing, so a fade's first frame still has the starting colour. A fade
    // without a sprite doesn't age.
    fade->elapsed += GetScene().Clock().DeltaTime();
    if (hasEnded) fade.reset();
  }
}

void SequencingFade::StartPattern() {
  using enum FadePattern;
  if (pattern_ == RandomOne || pattern_ == RandomTwo) return;
  const int start = Wrap(startingObjectOffset_);
  first_ = Wrap(pattern_ == ReverseLinear || pattern_ == ReversePursuit ? start - 1 : start);
  second_ = Wrap(start + (pattern_ == CrissCross ? Count() / 4 * 2 : Count() / 2));
  StartFades();
}

void SequencingFade::Step() {
  using enum FadePattern;
  if (pattern_ == RandomOne || pattern_ == RandomTwo) {
    const int first = DrawIndex(), second = DrawIndex();
    // A draw that repeats the previous step makes this one pass.
    if (Count() > 2 && (first == first_ || second == first_)) return;
    if (Count() > 2 && pattern_ == RandomTwo && (first == second_ || second == second_)) return;
    first_ = first;
    second_ = second;
  } else if (pattern_ == PingPong) {
    // The direction changes only at the ends: 4 objects give 0, 1, 2, 3, 2, 1, 0.
    if (first_ == 0 || first_ == Count() - 1) pingPongDelta_ = first_ == 0 ? 1 : -1;
    first_ = Wrap(first_ + pingPongDelta_);
  } else {
    const int step = pattern_ == ReverseLinear || pattern_ == ReversePursuit ? -1 : 1;
    first_ = Wrap(first_ + step);
    second_ = Wrap(second_ + (pattern_ == CrissCross ? -step : step));
  }
  StartFades();
}

void SequencingFade::StartFades() {
  using enum FadePattern;
  const bool isPair =
      pattern_ == Pursuit || pattern_ == ReversePursuit || pattern_ == CrissCross || pattern_ == RandomTwo;
  // Without a pair the first index is handled twice, and the second pass leaves the fade as it
  // was.
  for (int index : {first_, isPair ? second_ : first_}) {
    const SpriteRenderer* sprite = ComponentOf<SpriteRenderer>(At(index));
    if (!sprite) continue;
    std::optional<Fade>& fade = fades_[index];
    // A fade that interrupts another takes over its resting colour; the sprite's current one is
    // only a stage on the way, and the object would never get back to its own.
    const Color resting = !useColorWheelFade_ ? inactiveColor_ : fade ? fade->resting : sprite->GetColor();
    fade = Fade{sprite->GetColor(), resting, 0};
  }
}

Color SequencingFade::ColorOf(const Fade& fade) const {
  const auto blend = [this](Color from, Color to, float t) {
    t = Evaluate(colorEase_, t);
    return useColorWheelFade_ ? LerpHue(from, to, t) : Lerp(from, to, t);
  };
  // A time of 0 skips this branch, so there is no division by 0. With 0.5 s in, 1 s held and 2 s
  // out, an elapsed time of 2.5 s is 1 s into fading out, so t = 0.5 before easing.
  if (fade.elapsed < fadeInTime_) return blend(fade.start, activeColor_, fade.elapsed / fadeInTime_);
  const float fadingOut = fade.elapsed - fadeInTime_ - holdOnTime_;
  return fadingOut <= 0 ? activeColor_ : blend(activeColor_, fade.resting, fadingOut / fadeOutTime_);
}

void Describe(Fields& f, SequencingFade& fade) {
  Describe(f, static_cast<Sequencing&>(fade));
  f("Pattern", fade.pattern_)("StartingObjectOffset", fade.startingObjectOffset_)("ColorEaseType", fade.colorEase_);
  f("InactiveColor", fade.inactiveColor_)("ActiveColor", fade.activeColor_);
  f("UseColorWheelFade", fade.useColorWheelFade_);
  f("FadeInTime", fade.fadeInTime_)("HoldOnTime", fade.holdOnTime_)("FadeOutTime", fade.fadeOutTime_);
}

}  // namespace velkor::ui
