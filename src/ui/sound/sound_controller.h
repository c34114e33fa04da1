#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

/// Plays a sound when an animation or a button of its template sends it "PlaySoundEffect".
class SoundController final : public Component {
 public:
  void Inject(SoundManager& sounds) { sounds_ = &sounds; }
  void PlaySoundEffect();

 private:
  friend void Describe(Fields& f, SoundController& controller);

  SoundManager* sounds_ = nullptr;
  std::vector<Shared<AudioClip>> soundEffects_;
  bool isRandom_ = false;  // any of them, instead of the first
  float volume_ = 1;
  float delay_ = 0;  // in seconds
};

}  // namespace velkor::ui
