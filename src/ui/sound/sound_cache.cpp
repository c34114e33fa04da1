#include "ui/sound/sound_cache.h"

#include "ui/sound/i_sound_loader.h"

#include <algorithm>

namespace velkor::ui {

Task<Shared<AudioClip>> SoundCache::CoLoad(std::string bundle, std::string path, bool isLocked) {
  Shared<AudioClip> clip;
  if (const Entry* entry = Find(bundle, path)) {
    clip = entry->clip;
  } else {
    clip = co_await loader_.CoLoad(bundle, path);
  }
  if (!clip) {
    log_.Error("Unable to load missing sfx: bundle[{}] name[{}]", bundle, path);
    co_return clip;
  }
  Entry* entry = Find(bundle, path);  // somebody else may have loaded it meanwhile
  if (!entry) {
    MakeRoom();
    entry = &entries_.emplace_back(bundle, path, clip, false);
  }
  entry->isLocked |= isLocked;
  co_return clip;
}

void SoundCache::Remove(std::string_view bundle, std::string_view path) {
  if (const Entry* entry = Find(bundle, path)) entries_.erase(entries_.begin() + (entry - entries_.data()));
}

SoundCache::Entry* SoundCache::Find(std::string_view bundle, std::string_view path) {
  auto found =
      std::ranges::find_if(entries_, [&](const Entry& entry) { return entry.path == path && entry.bundle == bundle; });
  return found == entries_.end() ? nullptr : &*found;
}

void SoundCache::MakeRoom() {
  constexpr size_t kMost = 31, kLeft = 20;
  if (entries_.size() < kMost) return;
  size_t surplus = entries_.size() - kLeft;
  std::erase_if(entries_, [&surplus](const Entry& entry) { return !entry.isLocked && surplus > 0 && surplus--; });
}

}  // namespace velkor::ui
