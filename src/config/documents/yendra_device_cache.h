#pragma once

#include "base/async/workers.h"
#include "base/reflect/inject.h"
#include "config/documents/yendra_manifest.h"
#include "config/forward.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace velkor::config {

/// Keeps documents on the device, so that later starts needn't ask the server for them. A file's name says which
/// edition of which document it holds: "LobbyCards-Dunmarrow-PROD-Tub0-12-s-3-o-0.json".
class YendraDeviceCache {
 public:
  INJECT(YendraDeviceCache(Device& device, const YendraSettings& settings, Named<Logger, "YENDRA"> log));
  /// Waits until everything has been written.
  ~YendraDeviceCache();

  /// Empty when the device doesn't have it. Waits for a write of this document that is under way.
  std::optional<std::filesystem::path> FindFile(std::string_view configId, const YendraManifestItem& item);
  /// Replaces other editions of the document. It is written in the background; what can't be written, such as a
  /// document whose id makes no good file name, is logged, and fetched again by the next start.
  void Write(std::string_view configId, const YendraManifestItem& item, std::string text);
  /// In the background, too.
  void ClearSavedCache(std::string_view configId);
  void ClearSavedCache();

  /// The latest manifest, for when the server can't be reached.
  std::optional<std::string> ReadManifest();
  void WriteManifest(std::string text);

 private:
  std::filesystem::path FileOf(std::string_view configId, const YendraManifestItem& item) const;
  void RemoveEditions(std::string_view configId, const std::filesystem::path& except) const;
  /// Writes or removes files of the document in the background.
  void Change(std::string_view configId, std::function<void()> job);
  void WaitForChanges(std::string_view configId);
  void WaitForWriter();

  const std::filesystem::path folder_, manifestFile_;
  const std::string environment_;
  Logger& log_;
  std::set<std::string, std::less<>> changing_;  // documents that the writer may still be busy with
  Workers writer_{1};
};

}  // namespace velkor::config
