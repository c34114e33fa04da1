#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/json_forms.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::config {

/// Which edition of a document this player gets. In JSON [version], [version, segment overlay] or
/// [version, segment overlay, config overlay], with 0 for a segment overlay that isn't there.
struct YendraManifestItem {
  int32_t version = 0;
  std::optional<int32_t> segmentConfigOverlayId = {}, configOverlayId = {};
  bool operator==(const YendraManifestItem&) const = default;
  /// For the log: "version: 12, segmentOverlay: 3, overlay: 0".
  std::string ToText() const;
};
/// Empty for an overlay that isn't there.
std::string ToText(const std::optional<int32_t>& overlay);

/// What the server publishes for this player just now.
struct YendraManifest {
  std::string yendraConfigUrl;  // where the documents are
  OrderedMap<std::string, YendraManifestItem> manifestList;
  Json abTests;  // for the analytics

  /// Throws a `JsonError` for a reply that can't serve: without an address, a list, or a version for each document.
  static YendraManifest FromReply(const Json& reply);
};

}  // namespace velkor::config

template <>
struct velkor::JsonForm<velkor::config::YendraManifestItem> {
  static void Read(FieldContext& context, const Json& json, config::YendraManifestItem& item);
  static Json Write(FieldContext& context, const config::YendraManifestItem& item);
};
