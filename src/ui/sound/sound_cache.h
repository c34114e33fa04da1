#pragma once

#include "base/log.h"
#include "base/ref_counted.h"
#include "base/task.h"
#include "engine/sound/audio_clip.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

class ISoundLoader;

/// The sounds that were used last, so that they can be heard at once.
class SoundCache {
 public:
  SoundCache(ISoundLoader& loader, Logger& log) : loader_(loader), log_(log) {}

  /// Null, and an error in the log, when there is no such sound. Locked ones stay until they are removed.
  Task<Shared<AudioClip>> CoLoad(std::string bundle, std::string path, bool isLocked);
  void Remove(std::string_view bundle, std::string_view path);
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    std::string bundle, path;
    Shared<AudioClip> clip;
    bool isLocked;
  };
  Entry* Find(std::string_view bundle, std::string_view path);
  void MakeRoom();

  ISoundLoader& loader_;
  Logger& log_;
  std::vector<Entry> entries_;  // the oldest first
};

}  // namespace velkor::ui
