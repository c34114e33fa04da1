/*
 * Looks documents up in the current manifest, and lets coroutines wait until there is one or its
 * request has failed.
 */
#include "config/documents/yendra_model.h"

#include "base/async/task_loop.h"
#include "config/documents/yendra_local.h"

namespace velkor::config {

const YendraManifestItem* YendraModel::GetManifestItem(std::string_view configId) const {
  // A local file hides the manifest's item, so this can be null while HasManifestItem is true.
  return manifest_ && !local_.FindFile(configId) ? manifest_->manifestList.Find(configId) : nullptr;
}

bool YendraModel::HasManifestItem(std::string_view configId) const {
  return (manifest_ && manifest_->manifestList.Contains(configId)) || local_.FindFile(configId);
}

Task<> YendraModel::CoWaitForManifest() const {
  co_await Until([this] { return manifest_ || isMissing_; });
}

}  // namespace velkor::config
