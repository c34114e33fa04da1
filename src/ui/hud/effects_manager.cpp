/*
 * Passes each effect on to the controller or component that plays it. Only the free spin flight is
 * a coroutine, so it runs in tasks_ and takes the symbols by move to own the list while it lasts.
 */
#include "ui/hud/effects_manager.h"

#include "ui/effects/free_spin_doobers.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/effects/small_effects_controller.h"

namespace velkor::ui {
namespace {

constexpr double kMeterFillSeconds = 2;

}  // namespace

void EffectsManager::CreateFreeSpinDooberEffect(GameObject& accumulator, std::vector<Ref<GameObject>> symbols,
                                                Vector3 offset, const AccumulatorConfig& config) {
  tasks_.Start(doobers_.CoCreateFreeSpinDooberEffect(accumulator, std::move(symbols), offset, config));
}

void EffectsManager::CreateMeterFill(std::string_view effectKey, const GameObject& target) {
  smallEffects_.Play(effectKey, target.Position(), kMeterFillSeconds);
}

void EffectsManager::BounceTargetObject(GameObject& object, const BounceOptions& options) {
  if (!object.IsActiveInHierarchy()) return;
  // The script stays on the object and is used again, so repeated bounces don't pile up
  // components.
  object.GetOrAddComponent<BounceScript>().Bounce(options.newLayer, options.scale, options.offset, options.shownTime);
}

void EffectsManager::CreateTapEffect() {
  if (tapEffectEnabled_) smallEffects_.CreateTapEffects();
}

}  // namespace velkor::ui
