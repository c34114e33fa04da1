/*
 * Registers two actions that tween the opacity of their targets. AddTweens gives each object its
 * own tween through one lambda, which runs for the target alone or for the active objects below it
 * as well. The second action is the first with isRecursive forced on.
 */
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/active_tree.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/actions/tween_action.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

namespace velkor::sequencer {

namespace {

struct AlphaToParams : TargetsParams {
  float duration = 0;  // in milliseconds
  std::optional<float> alpha, startAlpha;
  bool isRecursive = false;
};
void Describe(Fields& f, AlphaToParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Duration", p.duration)("Alpha", p.alpha)("StartAlpha", p.startAlpha)("IsRecursive", p.isRecursive);
}

class AlphaToAction : public TweenAction {
 public:
  INJECT(AlphaToAction(AlphaToParams params, CoroutineRunner& runner))
      : TweenAction(runner, params.duration), params_(std::move(params)) {}

 private:
  void AddTweens() override {
    // Checked before the loop, so a missing alpha leaves all targets untouched.
    if (!params_.alpha) throw InvalidMethodParamsException("AlphaToSequenceAction: Alpha is null.");
    const auto fade = [this](GameObject& object) {
      Tween& tween = AddTween(object, TweenedValue::Color);
      if (params_.startAlpha) SetOpacity(object, *params_.startAlpha);
      AddFade(tween, object, *params_.alpha);
    };
    for (const TargetGameObject& target : params_.targets) {
      // ForEachActive doesn't test the target itself, so that one fades even if it is inactive.
      params_.isRecursive ? ForEachActive(target.Get(), fade) : fade(target.Get());
    }
  }

  AlphaToParams params_;
};

class AlphaToRecursivelyAction final : public AlphaToAction {
 public:
  // The comma expression sets the flag before the parameters are moved to the base, so an
  // IsRecursive of false in the data has no effect.
  INJECT(AlphaToRecursivelyAction(AlphaToParams params, CoroutineRunner& runner))
      : AlphaToAction((params.isRecursive = true, std::move(params)), runner) {}
};

}  // namespace

void AddFadeActions(EventSequencerActionMap& actions) {
  actions.Add<AlphaToAction>("AlphaTo");
  actions.Add<AlphaToRecursivelyAction>("AlphaToRecursively");
}

}  // namespace velkor::sequencer
