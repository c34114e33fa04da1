#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/animation/tween.h"
#include "engine/scene/render_layer.h"
#include "ui/forward.h"
#include "ui/widgets/tap_effect.h"

#include <string_view>
#include <vector>

namespace velkor::ui {

class FreeSpinDooberController;
struct AccumulatorConfig;

struct BounceOptions {
  Vector3 offset = {};
  float scale = 1.5f;
  RenderLayer newLayer = RenderLayer::TopUI;
  float shownTime = 0.4f;  // seconds on that layer after the bounce
};

/// The small effects that go with meters and input. Everything here returns at once, and outlives its caller.
class EffectsManager final : public ITapEffect {
 public:
  INJECT(EffectsManager(CoroutineRunner& runner, SmallEffectsController& smallEffects,
                        FreeSpinDooberController& doobers))
      : smallEffects_(smallEffects), doobers_(doobers), tasks_(runner) {}

  /// A token flies from each symbol into the accumulator.
  void CreateFreeSpinDooberEffect(GameObject& accumulator, std::vector<Ref<GameObject>> symbols, Vector3 offset,
                                  const AccumulatorConfig& config);

  void CreateMeterFill(std::string_view effectKey, const GameObject& target);
  /// Does nothing for an inactive object.
  void BounceTargetObject(GameObject& object, const BounceOptions& options = {});

  void CreateTapEffect() override;
  void SetTapEffectEnabled(bool isEnabled) { tapEffectEnabled_ = isEnabled; }

  /// Plays a tween that hasn't been started, in real time, also while game time is paused.
  static Tween ForceTweenPlay(Tween tween) { return tween.Unscaled().Start(); }

 private:
  SmallEffectsController& smallEffects_;
  FreeSpinDooberController& doobers_;
  bool tapEffectEnabled_ = true;
  TaskScope tasks_;
};

}  // namespace velkor::ui
