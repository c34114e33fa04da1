#pragma once

#include "base/async/task.h"
#include "base/log/log.h"
#include "base/ref_counted.h"
#include "config/asset_data.h"
#include "engine/audio/audio_clip.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

/// The sounds that were used last, so that they can be played at once.
class SoundCache {
 public:
  SoundCache(config::IAssetBundleLoader& bundles, Logger& log) : bundles_(bundles), log_(log) {}

  /// Null, and an error in the log, when there is no such sound. Locked ones stay until they are removed.
  Task<Shared<AudioClip>> CoLoad(config::AssetData sound, bool isLocked);
  void Remove(const config::AssetData& sound);
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    config::AssetData sound;
    Shared<AudioClip> clip;
    bool isLocked;
  };
  Entry* Find(const config::AssetData& sound);
  void MakeRoom();

  config::IAssetBundleLoader& bundles_;
  Logger& log_;
  std::vector<Entry> entries_;  // the oldest first
};

}  // namespace velkor::ui
