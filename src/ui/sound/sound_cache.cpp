/*
 * Keeps loaded clips in a vector and fetches the others from the bundles. A sound that can't be
 * loaded is logged and not kept, so the next request tries again.
 */
#include "ui/sound/sound_cache.h"

#include "config/i_asset_bundle_loader.h"

#include <algorithm>

namespace velkor::ui {

Task<Shared<AudioClip>> SoundCache::CoLoad(config::AssetData sound, bool isLocked) {
  Shared<AudioClip> clip;
  if (const Entry* entry = Find(sound)) {
    clip = entry->clip;
  } else {
    clip = co_await bundles_.GetAssetFromBundle<AudioClip>(sound);
  }
  if (!clip) {
    log_.Error("Unable to load missing sfx: bundle[{}] name[{}]", sound.bundle, sound.asset);
    co_return clip;
  }
  Entry* entry = Find(sound);  // somebody else may have loaded it meanwhile
  if (!entry) {
    // Done before the new entry is added, so that it can't be among those dropped.
    MakeRoom();
    entry = &entries_.emplace_back(sound, clip, false);
  }
  // Can only add the lock: a later request without it leaves it on.
  entry->isLocked |= isLocked;
  co_return clip;
}

void SoundCache::Remove(const config::AssetData& sound) {
  if (const Entry* entry = Find(sound)) entries_.erase(entries_.begin() + (entry - entries_.data()));
}

SoundCache::Entry* SoundCache::Find(const config::AssetData& sound) {
  auto found = std::ranges::find(entries_, sound, &Entry::sound);
  return found == entries_.end() ? nullptr : &*found;
}

void SoundCache::MakeRoom() {
  constexpr size_t kMost = 31, kLeft = 20;
  if (entries_.size() < kMost) return;
  // 31 entries give a surplus of 11, so the oldest 11 unlocked ones go. Locked ones are passed
  // over, so more than 20 may stay.
  size_t surplus = entries_.size() - kLeft;
  std::erase_if(entries_, [&surplus](const Entry& entry) { return !entry.isLocked && surplus > 0 && surplus--; });
}

}  // namespace velkor::ui
