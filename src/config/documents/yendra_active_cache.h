#pragma once

#include "base/reflect/inject.h"
#include "config/documents/config_document.h"
#include "config/documents/yendra_manifest.h"
#include "config/forward.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

/// The documents in memory, all of them as the present manifest wants them.
class YendraActiveCache {
 public:
  INJECT(YendraActiveCache(Named<Logger, "YENDRA"> log)) : log_(log) {}

  /// Null when it isn't here.
  std::shared_ptr<ConfigDocument> Find(std::string_view configId) const;
  /// Local documents have no manifest item.
  std::shared_ptr<ConfigDocument> Add(std::string configId, std::optional<YendraManifestItem> item,
                                      std::shared_ptr<ConfigDocument> document);

  /// The next who asks gets a new copy. Those who have the old one keep it.
  void Clear(std::string_view configId);
  void ClearAll() { documents_.clear(); }
  /// After a change of the manifest. Whether anything went that somebody has.
  bool ClearOutdated(const YendraModel& model);

  Signal<std::vector<std::string>> configsUnloadedSignal;  // their ids

 private:
  struct Entry {
    std::optional<YendraManifestItem> item;
    std::shared_ptr<ConfigDocument> document;
  };
  Logger& log_;
  std::map<std::string, Entry, std::less<>> documents_;
};

}  // namespace velkor::config
