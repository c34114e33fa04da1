#pragma once

#include "base/inject.h"
#include "ui/sound/i_sound_loader.h"

#include <string>

namespace velkor {
class Resources;
}

namespace velkor::ui {

/// Finds sounds among the program's own files, whatever bundle they are asked for from.
class BuiltInSounds final : public ISoundLoader {
 public:
  INJECT(BuiltInSounds(Resources& resources));
  Task<Shared<AudioClip>> CoLoad(std::string bundle, std::string path) override;

 private:
  Resources& resources_;
};

}  // namespace velkor::ui
