#include "ui/hud/effects_manager.h"

#include "ui/effects/free_spin_doobers.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/effects/small_effects_controller.h"
#include "ui/hud/currency_fly.h"
#include "ui/sound/sound_manager.h"

namespace velkor::ui {
namespace {

constexpr double kDooberSeconds = 3.25, kMeterFillSeconds = 2;
constexpr Vector3 kLaunchOffset{0, -10, 0};
/// By `ResourceFlyOffType`.
constexpr SoundList kLaunchSounds[] = {SoundList::SFX_ui_doober_chips, SoundList::SFX_ui_doober_loyalty,
                                       SoundList::SFX_ui_doober_premium};

Task<> CoComplete(EffectsManager::DooberComplete dooberComplete) {
  co_await RealSeconds(kDooberSeconds);
  dooberComplete();
}

}  // namespace

EffectsManager::EffectsManager(CoroutineRunner& runner, SoundManager& sounds, SmallEffectsController& smallEffects,
                               CurrencyFly& fly, FreeSpinDooberController& doobers)
    : sounds_(sounds), smallEffects_(smallEffects), fly_(fly), doobers_(doobers), tasks_(runner) {}

void EffectsManager::CreateChip(Vector3 position, int claimId, DooberComplete dooberComplete) {
  Launch(ResourceFlyOffType::Chip, position, claimId, std::move(dooberComplete));
}

void EffectsManager::CreateLoyalty(Vector3 position, int claimId, DooberComplete dooberComplete) {
  Launch(ResourceFlyOffType::Loyalty, position, claimId, std::move(dooberComplete));
}

void EffectsManager::CreatePremium(Vector3 position, int claimId, DooberComplete dooberComplete) {
  Launch(ResourceFlyOffType::Premium, position, claimId, std::move(dooberComplete));
}

void EffectsManager::CreateHourlyBonus(Vector3 position, ResourceFlyOffType flyOffType, int claimId,
                                       DooberComplete dooberComplete) {
  fly_.Fly(flyOffType, claimId, position, CurrencyFly::Tokens::HourlyBonus);
  if (flyOffType != ResourceFlyOffType::Loyalty)
    sounds_.PlaySoundEffect({"main", kLaunchSounds[static_cast<size_t>(flyOffType)]});
  if (dooberComplete) tasks_.Start(CoComplete(std::move(dooberComplete)));
}

void EffectsManager::Launch(ResourceFlyOffType type, Vector3 position, int claimId, DooberComplete dooberComplete) {
  fly_.Fly(type, claimId, position + kLaunchOffset);
  sounds_.PlaySoundEffect({"main", kLaunchSounds[static_cast<size_t>(type)]});
  if (dooberComplete) tasks_.Start(CoComplete(std::move(dooberComplete)));
}

void EffectsManager::CreateFreeSpinDooberEffect(GameObject& accumulator, std::vector<Ref<GameObject>> symbols,
                                                Vector3 offset, const AccumulatorConfig& config) {
  tasks_.Start(doobers_.CoCreateFreeSpinDooberEffect(accumulator, std::move(symbols), offset, config));
}

void EffectsManager::CreateMeterFill(std::string_view effectKey, const GameObject& target) {
  smallEffects_.Play(effectKey, target.Position(), kMeterFillSeconds);
}

void EffectsManager::BounceTargetObject(GameObject& object, const BounceOptions& options) {
  if (!object.IsActiveInHierarchy()) return;
  object.GetOrAddComponent<BounceScript>().Bounce(options.newLayer, options.scale, options.offset, options.shownTime);
}

void EffectsManager::CreateTapEffect() {
  if (tapEffectEnabled_) smallEffects_.CreateTapEffects();
}

}  // namespace velkor::ui
