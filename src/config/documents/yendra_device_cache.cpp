/*
 * Keeps configuration documents and the manifest as files under the device's "yendra" folder.
 * Writes and the removal of one document's editions go through Change, which notes the id in
 * changing_ and hands the job to a writer with a single worker. Lookups and reads run on the
 * caller's thread, and wait for the writer first only if the id they need is in changing_. No lock
 * guards changing_ and the jobs don't touch it, so the public methods have to be called from one
 * thread.
 */
#include "config/documents/yendra_device_cache.h"

#include "base/files.h"
#include "base/log/log.h"
#include "config/yendra_settings.h"
#include "engine/device/device.h"

#include <future>

namespace velkor::config {

// Stands for the manifest in changing_, among the ids of documents. A document with the same id
// would only cause a needless wait.
static constexpr std::string_view kManifest = "manifest";

YendraDeviceCache::YendraDeviceCache(Device& device, const YendraSettings& settings, Named<Logger, "YENDRA"> log)
    : folder_(device.Folder() / "yendra" / "cache"),
      manifestFile_(device.Folder() / "yendra" / fmt::format("manifest-{}.json", settings.cacheFileEnvironmentName)),
      environment_(settings.cacheFileEnvironmentName),
      log_(log) {}

YendraDeviceCache::~YendraDeviceCache() { WaitForWriter(); }

void YendraDeviceCache::WaitForWriter() {
  // This job queues behind all earlier ones, so with one worker they are finished when it runs.
  // With a second worker it could overtake them. Nothing is pending afterwards, which is why the
  // whole set can be cleared.
  std::promise<void> written;
  writer_.Run([&] { written.set_value(); });
  written.get_future().wait();
  changing_.clear();
}

void YendraDeviceCache::Change(std::string_view configId, std::function<void()> job) {
  // A finished job doesn't take its id out again. The id stays until the next WaitForWriter, so
  // the first lookup after a write goes through the queue even if the file has long been there.
  changing_.emplace(configId);
  writer_.Run(std::move(job));
}

void YendraDeviceCache::WaitForChanges(std::string_view configId) {
  if (changing_.contains(configId)) WaitForWriter();
}

std::filesystem::path YendraDeviceCache::FileOf(std::string_view configId, const YendraManifestItem& item) const {
  // Id "HudMeta", environment "PROD", version 12, segment overlay 3 and config overlay 0 give
  // "HudMeta-PROD-12-s-3-o-0.json". An overlay of 0 is named too, because only an absent one is
  // left out. The result is an empty path if the name is refused, and callers have to check for
  // that.
  std::string name = fmt::format("{}-{}-{}", configId, environment_, item.version);
  if (item.segmentConfigOverlayId) name += fmt::format("-s-{}", *item.segmentConfigOverlayId);
  if (item.configOverlayId) name += fmt::format("-o-{}", *item.configOverlayId);
  name += ".json";
  // Ids come from outside.
  if (!IsPlainFileName(name) || name.find("..") != name.npos || name.find_first_of("*?[") != name.npos) return {};
  return folder_ / name;
}

std::optional<std::filesystem::path> YendraDeviceCache::FindFile(std::string_view configId,
                                                                 const YendraManifestItem& item) {
  WaitForChanges(configId);
  std::filesystem::path file = FileOf(configId, item);
  std::error_code error;
  return !file.empty() && std::filesystem::exists(file, error) ? std::optional(std::move(file)) : std::nullopt;
}

void YendraDeviceCache::Write(std::string_view configId, const YendraManifestItem& item, std::string text) {
  std::filesystem::path file = FileOf(configId, item);
  if (file.empty()) return log_.Warn("'{}' can't name a file, so the device doesn't keep this document.", configId);
  Change(configId, [this, file = std::move(file), text = std::move(text), id = std::string(configId)] {
    try {
      // The new edition is written before the others go. If writing throws, the removal is skipped
      // and the older editions stay.
      WriteFile(file, text);
      RemoveEditions(id, file);
    } catch (const std::exception& error) {
      log_.Warn(error, "The device can't keep the document {}.", id);
    }
  });
}

void YendraDeviceCache::ClearSavedCache(std::string_view configId) {
  // No entry equals the empty path, so every edition goes.
  Change(configId, [this, id = std::string(configId)] { RemoveEditions(id, {}); });
}

void YendraDeviceCache::RemoveEditions(std::string_view configId, const std::filesystem::path& except) const {
  const std::string beginning = fmt::format("{}-{}-", configId, environment_);
  std::error_code error;
  std::vector<std::filesystem::path> editions;
  for (std::filesystem::directory_iterator entry(folder_, error), end; entry != end; entry.increment(error)) {
    const std::string name = entry->path().filename().string();
    if (!name.starts_with(beginning) || entry->path() == except) continue;
    // More after the ending: the program was ended while it wrote this one.
    const size_t ending = name.find_first_not_of("0123456789-so", beginning.size());
    // After the beginning "Hud-PROD-", the name "Hud-PROD-12-s-3.json" runs through digits,
    // dashes, "s" and "o" up to ".json" and is an edition. "Hud-PROD-Big-12.json" stops at "B", so
    // it belongs to something else and stays.
    if (ending != name.npos && name.substr(ending).starts_with(".json")) editions.push_back(entry->path());
  }
  // Removed only after the walk, so that the folder doesn't change under the iterator.
  for (const std::filesystem::path& file : editions) std::filesystem::remove(file, error);
}

void YendraDeviceCache::ClearSavedCache() {
  // Otherwise a write that is still queued would bring its file back after the folder is gone. The
  // manifest lies outside this folder and survives.
  WaitForWriter();
  std::error_code error;
  std::filesystem::remove_all(folder_, error);
}

std::optional<std::string> YendraDeviceCache::ReadManifest() {
  WaitForChanges(kManifest);
  try {
    return ReadFile(manifestFile_);
  } catch (const std::exception& error) {
    log_.Warn(error, "The stored manifest is lost.");
    return std::nullopt;
  }
}

void YendraDeviceCache::WriteManifest(std::string text) {
  Change(kManifest, [this, text = std::move(text)] {
    try {
      WriteFile(manifestFile_, text);
    } catch (const std::exception& error) {
      log_.Warn(error, "The device can't keep the manifest.");
    }
  });
}

}  // namespace velkor::config
