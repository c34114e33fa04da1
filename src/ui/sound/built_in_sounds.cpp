/*
 * Loads a sound from `Resources` by its path alone; the bundle is ignored and the task never
 * waits.
 */
#include "ui/sound/built_in_sounds.h"

#include "engine/resources.h"
#include "engine/sound/audio_clip.h"

namespace velkor::ui {

BuiltInSounds::BuiltInSounds(Resources& resources) : resources_(resources) {}

Task<Shared<AudioClip>> BuiltInSounds::CoLoad(std::string /*bundle*/, std::string path) {
  co_return resources_.Load<AudioClip>(path);
}

}  // namespace velkor::ui
