/*
 * Moves, turns, scales and fades objects over a duration, at a speed, or at once. Both directions
 * build the same tweens; the one that starts from the given values swaps their ends. A speed is
 * first turned into a duration that all targets share, because tweens take their length when they
 * are added.
 */
#include "engine/animation/spline.h"
#include "engine/scene/game_object.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/actions/tween_action.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"

#include <algorithm>

namespace velkor::sequencer {

namespace {

struct TransformParams : TargetsParams {
  std::optional<PositionTweenProperties> position;
  std::optional<TweenProperties> rotation, scale;  // in degrees; in factors
  std::optional<float> alpha;
  float duration = 0;       // in milliseconds; with a speed the least
  bool isRelative = false;  // how the length of a path is estimated
};
void Describe(Fields& f, TransformParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("PositionProperty", p.position)("RotationProperty", p.rotation)("ScaleProperty", p.scale)("Alpha", p.alpha);
  f("Duration", p.duration)("IsRelative", p.isRelative);
}

/// A control point of the curve between two positions.
Vector3 PlaceOf(const ParametricOffset& point, Vector3 from, Vector3 to, bool isRelativeToLength) {
  // From x = 0 to x = 10, a parameter of 0.5 and an offset of y = 0.2 give (5, 0.2), or (5, 2) if
  // offsets are relative to the length.
  return Lerp(from, to, point.parameter) + point.offset * (isRelativeToLength ? Distance(from, to) : 1);
}

Spline PathOf(const SplineProperties& spline, Vector3 from, Vector3 to) {
  const auto place = [&](const ParametricOffset& point) {
    return PlaceOf(point, from, to, spline.isRelativeToMagnitude);
  };
  std::vector<Vector3> nodes{from};
  std::ranges::transform(spline.controlPoints, std::back_inserter(nodes), place);
  nodes.push_back(to);
  // Beyond two control points the list gets one more node at either end, in the order start
  // control, from, points, to, end control. Three control points thus make seven nodes. An end
  // without a control point of its own repeats the position there.
  if (spline.controlPoints.size() > 2) {
    nodes.insert(nodes.begin(), spline.startControlPoint ? place(*spline.startControlPoint) : from);
    nodes.push_back(spline.endControlPoint ? place(*spline.endControlPoint) : to);
  }
  return Spline(std::move(nodes));
}

/// The ends of a movement, in the space that it takes place in.
struct Way {
  Vector3 from, to;
  Space space;
  bool isRelative = false;  // then it starts from 0
};

Way WayOf(const GameObject& object, const PositionTweenProperties& p) {
  // A target object goes before the target value and the relative flag, and the way is then in
  // world space even if local positions are asked for.
  if (const GameObject* goal = p.targetTransform.TryGet()) return {object.Position(), goal->Position(), Space::World};
  const Space space = p.useLocalPosition ? Space::Local : Space::World;
  if (p.isRelative) return {{}, p.targetValue, space, true};
  return {p.useLocalPosition ? object.LocalPosition() : object.Position(), p.targetValue, space};
}

void Move(Tween& tween, const Way& way) {
  way.isRelative ? tween.MoveBy(way.to, way.space) : tween.MoveTo(way.to, way.space);
}
void Turn(Tween& tween, const TweenProperties& p) {
  const Space space = p.useLocalRotation ? Space::Local : Space::World;
  p.isRelative ? tween.RotateBy(p.targetValue, space) : tween.RotateTo(p.targetValue, space);
}
void Scale(Tween& tween, const TweenProperties& p) {
  p.isRelative ? tween.ScaleBy(p.targetValue) : tween.ScaleTo(p.targetValue);
}

/// Moves, turns, scales and fades objects to the given values, or from there to where they are.
template <bool kIsFrom>
class TransformAction final : public TweenAction {
 public:
  INJECT(TransformAction(TransformParams params, CoroutineRunner& runner))
      : TweenAction(runner, params.duration), params_(std::move(params)) {}

  // With a speed, a duration of 0 isn't instant, since the duration is then just the lower limit.
  bool IsInstant() const override { return !HasSpeed() && params_.duration <= 0; }
  std::optional<double> GetPlannedDurationMS() const override {
    // Measured from where the objects are at the time of the call. If they move before the action
    // begins, the real duration can differ.
    return HasSpeed() ? std::optional(SecondsAtSpeed(*params_.position) * 1000) : std::nullopt;
  }
  /// Applies the target values at once. Ignores start values, the distance to a target object and the alpha.
  void ExecuteInstant() override {
    for (const TargetGameObject& target : params_.targets) {
      GameObject& object = target.Get();
      if (params_.position) {
        Tween& tween = AddTween(object, TweenedValue::Position);
        Move(tween, WayOf(object, *params_.position));
      }
      if (params_.scale) Scale(AddTween(object, TweenedValue::Scale), *params_.scale);
      if (params_.rotation) Turn(AddTween(object, TweenedValue::Rotation), *params_.rotation);
      // Completing within the loop puts this object at its end before the way of the next one is
      // worked out. That matters if one target is the parent of another or the object it moves to.
      Complete();
    }
  }

 private:
  bool HasSpeed() const { return params_.position && params_.position->speed.value_or(0) > 0; }

  void AddTweens() override {
    // Must come before the first tween is added, as each takes the total seconds at that moment.
    if (HasSpeed()) SetTotalSeconds(SecondsAtSpeed(*params_.position));
    for (const TargetGameObject& target : params_.targets) {
      GameObject& object = target.Get();
      if (params_.position) AddMove(object, *params_.position);
      if (params_.scale) AddScale(object, *params_.scale);
      if (params_.rotation) AddTurn(object, *params_.rotation);
      if (params_.alpha) AddFade(AddChange(object, TweenedValue::Color), object, *params_.alpha);
    }
  }

  Tween& AddChange(GameObject& object, TweenedValue value, Ease ease = Ease::Linear) {
    // An object at x = 5 with a target of 0 goes from 0 to 5 here when swapped. It ends where it
    // is now, so it is added as a returning tween, and a later tween of the same value completes
    // it first.
    return kIsFrom ? AddReturningTween(object, value, ease).SwapEnds() : AddTween(object, value, ease);
  }

  void AddMove(GameObject& object, const PositionTweenProperties& p) {
    // Comes before the start is set and the way is read: adding the tween may complete an earlier
    // one, which moves the object.
    Tween& tween = AddChange(object, TweenedValue::Position, p.easeType);
    if (!kIsFrom && p.startValue) object.SetLocalPosition(*p.startValue);
    const GameObject* start = p.startTransform.TryGet();
    // Overrides the start value if both are given.
    if (!kIsFrom && start) object.SetPosition(start->Position());
    Way way = WayOf(object, p);
    // With a target object the target value is an offset from it: a goal at x = 10 and a value of
    // x = 2 end at x = 12.
    if (!kIsFrom && p.targetTransform.TryGet()) way.to += p.targetValue;
    p.spline ? void(tween.MoveAlong(PathOf(*p.spline, way.from, way.to), way.space, way.isRelative)) : Move(tween, way);
  }
  void AddScale(GameObject& object, const TweenProperties& p) {
    Tween& tween = AddChange(object, TweenedValue::Scale, p.easeType);
    if (!kIsFrom && p.startValue) object.SetLocalScale(*p.startValue);
    Scale(tween, p);
  }
  void AddTurn(GameObject& object, const TweenProperties& p) {
    Tween& tween = AddChange(object, TweenedValue::Rotation, p.easeType);
    if (!kIsFrom && p.startValue) {
      p.useLocalRotation ? object.SetLocalRotation(*p.startValue) : object.SetRotation(*p.startValue);
    }
    Turn(tween, p);
  }

  /// The time of the object with the longest path. A curve is measured along its control points.
  double SecondsAtSpeed(const PositionTweenProperties& p) const {
    // With a duration of 500 ms and a speed of 5, a way of 10 takes 2 seconds, while a way of 1
    // would take 0.2 and gets 0.5. Objects with shorter ways move more slowly, so that all arrive
    // together.
    double seconds = params_.duration / 1000;
    for (const TargetGameObject& target : params_.targets) {
      const Way way = WayOf(target.Get(), p);
      float length = 0;
      Vector3 last = way.from;
      const auto goTo = [&](Vector3 next) { length += Distance(std::exchange(last, next), next); };
      // Without a spline there are no points to visit, and the length is the straight distance.
      for (const ParametricOffset& point : p.spline.value_or(SplineProperties()).controlPoints) {
        goTo(PlaceOf(point, way.from, way.to, params_.isRelative));
      }
      goTo(way.to);
      seconds = std::max<double>(seconds, length / *p.speed);
    }
    return seconds;
  }

  TransformParams params_;
};

}  // namespace

void AddTransformActions(EventSequencerActionMap& actions) {
  actions.Add<TransformAction<false>>("TransformTo");
  actions.Add<TransformAction<true>>("TransformFrom");
}

}  // namespace velkor::sequencer
