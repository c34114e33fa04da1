#pragma once

#include "base/containers/ordered_map.h"
#include "base/json/json.h"
#include "server/documents.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::server {

/// An edition's documents as clients get them. A changed document gets a new version, so that clients fetch it again.
class PublishedDocuments {
 public:
  struct Document {
    int32_t version = 0;
    std::string text;
  };

  /// Documents name the server's own files without knowing its address: `url`, with "/" at its end, replaces
  /// "{ServerUrl}" in them.
  PublishedDocuments(std::filesystem::path content, std::string url, std::string edition, std::string regionSuffix)
      : content_(std::move(content)),
        url_(std::move(url)),
        edition_(std::move(edition)),
        regionSuffix_(std::move(regionSuffix)) {}

  /// Reads the content folder again if anything has changed. A broken file leaves its documents as they were. The hash
  /// of the asset bundles replaces "{AssetHash}".
  void Refresh(std::string_view assetHash);
  /// What "POST yendra/manifest" answers.
  Json Manifest() const;

  const OrderedMap<std::string, Document>& Current() const { return documents_; }
  /// Any version that this run has published, since a client may still have an older manifest. Null for others.
  const std::string* Find(std::string_view id, int32_t version) const;

 private:
  struct Sources {
    std::string assetHash;
    std::map<std::filesystem::path, std::filesystem::file_time_type> files;
    bool operator==(const Sources&) const = default;
  };

  Document Publish(const Json& json) const;
  void AddRegionalNames(OrderedMap<std::string, Document>& documents) const;

  const std::filesystem::path content_;
  const std::string url_, edition_, regionSuffix_;
  std::optional<Sources> sources_;
  ContentDocuments read_;
  OrderedMap<std::string, Document> documents_;
  std::map<std::pair<std::string, int32_t>, std::string> published_;
};

}  // namespace velkor::server
