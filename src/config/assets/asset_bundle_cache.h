#pragma once

#include "base/reflect/inject.h"
#include "config/assets/asset_manifest.h"
#include "config/forward.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace velkor::config {

/// Where the device has the files of bundles. A downloaded one stays until the manifest wants another content of it;
/// its file is named after both: Bundles/dunmarrow/common/3f2a….zip.
class AssetBundleCache {
 public:
  INJECT(AssetBundleCache(const Device& device, const Resources& resources));

  /// Whether the server has it, and not the program or the player.
  static bool IsDownload(const AssetManifestBundle& bundle);
  /// Where it is or will be; empty when the manifest's names lead elsewhere, or for one that should have come with the
  /// program and hasn't.
  std::filesystem::path FileOf(std::string_view localizedBundleId, const AssetManifestBundle& bundle) const;
  std::optional<std::filesystem::path> FindFile(std::string_view localizedBundleId,
                                                const AssetManifestBundle& bundle) const;
  /// Deletes all files. Unload the bundles first.
  void Clear() const;

  // On any thread:
  /// Throws when a download is damaged.
  static void Check(std::string_view content, const AssetManifestBundle& bundle);
  /// Puts it in the place of older ones. Throws a `std::system_error` when it can't be written.
  static void Store(const std::filesystem::path& file, std::string_view content);

 private:
  const std::filesystem::path folder_;
  const Resources& resources_;
};

}  // namespace velkor::config
