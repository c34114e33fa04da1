/*
 * Shakes objects for a while and leaves them where they were. A target gets a tween that runs from
 * 0 to 1, and its callback works out the offset anew from the rest position, as a sum of sine
 * waves times a damping factor. The first target also gets a turning tween of the same kind.
 */
#include "base/random.h"
#include "engine/scene/game_object.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/tween_action.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace velkor::sequencer {

namespace {

struct ShakeParams : TargetsParams {
  float duration = 0;  // in milliseconds
  ShakeProperties shake;
};
void Describe(Fields& f, ShakeParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Duration", p.duration)("ShakeProperty", p.shake);
}

/// The factor of the amplitude at `t`, which goes from 0 to 1.
float Damp(DampingEase ease, float t) {
  if (ease == DampingEase::Linear) return 1 - t;
  // At 1 this is still about 0.001, not 0. The callbacks handle t == 1 apart, so the object comes
  // to rest exactly.
  if (ease == DampingEase::ExpOut) return std::exp2(-10 * t);
  // Full strength up to t = 0.9, then a smooth fall to 0. At t = 0.95, left is 0.5 and the factor
  // is 0.25 * 2 = 0.5.
  const float left = std::min((1 - t) / 0.1f, 1.f);
  return left * left * (3 - 2 * left);
}

float Swing(float frequency, float t) { return std::sin(2 * std::numbers::pi_v<float> * frequency * t); }

struct Wave {
  Vector3 amplitude;
  float frequency;  // in cycles per shake
};

class ShakeAction final : public TweenAction {
 public:
  INJECT(ShakeAction(ShakeParams params, CoroutineRunner& runner, Random& random))
      : TweenAction(runner, params.duration), params_(std::move(params)), random_(random) {}

 private:
  void AddTweens() override {
    if (IsInstant()) return;
    for (const TargetGameObject& target : params_.targets) AddMove(target.Get());
    if (!params_.targets.empty()) AddTurn(params_.targets[0].Get());
  }

  void AddMove(GameObject& object) {
    Tween& tween = AddReturningTween(object, TweenedValue::Position);
    // The rest position is read after the tween was added, because adding it completes an earlier
    // returning move of the object. Read before, it could be a point on the way of that move.
    const auto move = [&object, rest = object.LocalPosition(), waves = MakeWaves(),
                       damping = params_.shake.damping](float t) {
      object.SetLocalPosition(rest);  // which moves with its parent
      if (t == 1) return;
      Vector3 offset;
      for (const Wave& wave : waves) offset += wave.amplitude * Swing(wave.frequency, t);
      // The offset is in world space. It is added to the position that was just reset, so the
      // offsets of earlier frames don't pile up.
      object.SetPosition(object.Position() + offset * Damp(damping, t));
    };
    tween.Value(0.f, 1, move);
  }

  std::vector<Wave> MakeWaves() const {
    const ShakeProperties& shake = params_.shake;
    const auto seconds = static_cast<float>(TotalSeconds());
    // With a frequency of 10 and 2 seconds this is 20. The main wave then gets 40 cycles and the
    // random ones between 15 and 25.
    const float frequency = shake.frequency * seconds;
    // Longer shakes are faster, too: content is written for that.
    std::vector<Wave> waves{{shake.amplitude, frequency * seconds}};
    for (int i = 0; i < shake.randomness; ++i) {
      const float angle = random_.Between(0.f, 2 * std::numbers::pi_v<float>);
      const float size = std::sqrt(random_.Between(0.f, 1.f)) * Length(shake.amplitude);  // evenly in a circle
      waves.push_back({{std::cos(angle) * size, std::sin(angle) * size}, frequency * random_.Between(0.75f, 1.25f)});
    }
    return waves;
  }

  void AddTurn(GameObject& object) {
    if (params_.shake.rotation == Vector3()) return;
    Tween& tween = AddReturningTween(object, TweenedValue::Rotation);
    const auto turn = [&object, rest = object.LocalTurn(), shake = params_.shake,
                       frequency = params_.shake.frequency * static_cast<float>(TotalSeconds())](float t) {
      object.SetLocalTurn(rest);
      if (t == 1) return;
      const Vector3 degrees = shake.rotation * (Swing(frequency, t) * Damp(shake.damping, t));
      object.SetTurn(Quaternion::FromEuler(degrees) * object.Turn());
    };
    tween.Value(0.f, 1, turn);
  }

  const ShakeParams params_;
  Random& random_;
};

}  // namespace

void AddShakeActions(EventSequencerActionMap& actions) { actions.Add<ShakeAction>("Shake"); }

}  // namespace velkor::sequencer
