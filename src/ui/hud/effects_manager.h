#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/animation/tween.h"
#include "engine/scene/render_layer.h"
#include "ui/hud/i_main_view.h"
#include "ui/widgets/tap_effect.h"

#include <functional>
#include <string_view>
#include <vector>

namespace velkor::ui {

class CurrencyFly;
class FreeSpinDooberController;
class SmallEffectsController;
class SoundManager;
struct AccumulatorConfig;

struct BounceOptions {
  Vector3 offset = {};
  float scale = 1.5f;
  RenderLayer newLayer = RenderLayer::TopUI;
  float shownTime = 0.4f;  // seconds on that layer after the bounce
};

/// The small effects that go with currency and input. Everything here returns at once, and outlives its caller:
///
///   effects.CreateChip(icon.Position(), hud.AddChipClaim(amount));
class EffectsManager final : public ITapEffect {
 public:
  /// Called 3.25 seconds of real time after the launch, wherever the tokens are.
  using DooberComplete = std::function<void()>;

  INJECT(EffectsManager(CoroutineRunner& runner, SoundManager& sounds, SmallEffectsController& smallEffects,
                        CurrencyFly& fly, FreeSpinDooberController& doobers));

  // Tokens fly to the meter and redeem the claim there.
  void CreateChip(Vector3 position, int claimId, DooberComplete dooberComplete = {});
  void CreateLoyalty(Vector3 position, int claimId, DooberComplete dooberComplete = {});
  void CreatePremium(Vector3 position, int claimId, DooberComplete dooberComplete = {});
  void CreateHourlyBonus(Vector3 position, ResourceFlyOffType flyOffType, int claimId,
                         DooberComplete dooberComplete = {});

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
  void Launch(ResourceFlyOffType type, Vector3 position, int claimId, DooberComplete dooberComplete);

  SoundManager& sounds_;
  SmallEffectsController& smallEffects_;
  CurrencyFly& fly_;
  FreeSpinDooberController& doobers_;
  bool tapEffectEnabled_ = true;
  TaskScope tasks_;
};

}  // namespace velkor::ui
