/*
 * Maps ids to the shared documents in memory, each with the manifest item it was loaded under.
 * When the manifest changes, that item is compared with the present one, and a document whose item
 * differs is dropped. Listeners hear only of dropped documents that had been read into a record.
 */
#include "config/documents/yendra_active_cache.h"

#include "base/log/log.h"
#include "config/documents/yendra_model.h"

namespace velkor::config {

std::shared_ptr<ConfigDocument> YendraActiveCache::Find(std::string_view configId) const {
  const auto entry = documents_.find(configId);
  return entry == documents_.end() ? nullptr : entry->second.document;
}

std::shared_ptr<ConfigDocument> YendraActiveCache::Add(std::string configId, std::optional<YendraManifestItem> item,
                                                       std::shared_ptr<ConfigDocument> document) {
  return (documents_[std::move(configId)] = {item, std::move(document)}).document;
}

void YendraActiveCache::Clear(std::string_view configId) {
  if (const auto entry = documents_.find(configId); entry != documents_.end()) documents_.erase(entry);
}

bool YendraActiveCache::ClearOutdated(const YendraModel& model) {
  std::vector<std::string> unloaded;
  std::erase_if(documents_, [&](const auto& one) {
    const auto& [id, entry] = one;
    const YendraManifestItem* now = model.GetManifestItem(id);
    // These stay: local documents, those whose id has left the manifest, and those whose item is
    // the same.
    if (!entry.item || !now || *now == *entry.item) return false;
    if (!entry.document->IsInUse()) return true;
    log_.Info("Unloading Config {} version: {} -> {}, segmentOverlay: {} -> {}, overlay: {} -> {}", id,
              entry.item->version, now->version, ToText(entry.item->segmentConfigOverlayId),
              ToText(now->segmentConfigOverlayId), ToText(entry.item->configOverlayId), ToText(now->configOverlayId));
    unloaded.push_back(id);
    return true;
  });
  if (unloaded.empty()) return false;
  log_.Info("{} configs unloaded.", unloaded.size());
  // Sent after the erasing, so a listener that asks again at once neither finds the old copy nor
  // disturbs the loop.
  configsUnloadedSignal.Dispatch(std::move(unloaded));
  return true;
}

}  // namespace velkor::config
