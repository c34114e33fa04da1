#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "config/documents/yendra_manifest.h"
#include "config/forward.h"

#include <optional>
#include <string_view>
#include <utility>

namespace velkor::config {

/// The manifest that holds just now. Until the first one has come there is none, and documents wait for it.
class YendraModel {
 public:
  INJECT(YendraModel(const YendraLocal& local)) : local_(local) {}

  /// Null when the server doesn't publish such a document, or this device has its own.
  const YendraManifestItem* GetManifestItem(std::string_view configId) const;
  /// Whether there is such a document.
  bool HasManifestItem(std::string_view configId) const;
  /// Missing before the first manifest.
  Json GetABTests() const { return manifest_ ? manifest_->abTests : Json(); }

  const std::optional<YendraManifest>& Manifest() const { return manifest_; }
  void SetManifest(YendraManifest manifest) { manifest_ = std::move(manifest); }
  /// Until there is a manifest, or the request for one has failed.
  Task<> CoWaitForManifest() const;
  void SetManifestMissing(bool isMissing) { isMissing_ = isMissing; }

 private:
  const YendraLocal& local_;
  std::optional<YendraManifest> manifest_;
  bool isMissing_ = false;
};

}  // namespace velkor::config
