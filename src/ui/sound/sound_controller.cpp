/*
 * Answers the message "PlaySoundEffect" by handing one of the template's clips to the
 * `SoundManager`, which needn't load it. `Describe` ties the fields and the message to their
 * names.
 */
#include "ui/sound/sound_controller.h"

#include "base/random.h"
#include "engine/templates/fields.h"
#include "ui/sound/sound_manager.h"

namespace velkor::ui {

void SoundController::PlaySoundEffect() {
  if (!IsActiveAndEnabled() || soundEffects_.empty()) return;
  const Shared<AudioClip>& clip = isRandom_ ? Random().Pick(soundEffects_) : soundEffects_.front();
  sounds_->PlaySoundEffect(clip, {.volume = volume_, .delay = delay_});
}

void Describe(Fields& f, SoundController& controller) {
  f("SoundEffects", controller.soundEffects_)("IsRandom", controller.isRandom_);
  f("Volume", controller.volume_)("Delay", controller.delay_);
  f.Message("PlaySoundEffect", &SoundController::PlaySoundEffect);
}

}  // namespace velkor::ui
