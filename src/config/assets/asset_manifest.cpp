/*
 * Reads the manifest by its JSON keys and judges whether it is fit to be kept.
 */
#include "config/assets/asset_manifest.h"

#include "base/reflect/fields.h"

namespace velkor::config {

void Describe(Fields& f, AssetManifestBundle& b) {
  f("type", b.type)("rootUrl", b.rootUrl)("route", b.route)("file", b.file)("size", b.size)("files", b.files);
  f("dependencies", b.dependencies)("crc", b.crc)("hash", b.hash);
}

void Describe(Fields& f, AssetManifestMeta& m) { f("_date", m.date)("_hash", m.hash); }

bool AssetManifest::IsComplete() const {
  const auto canBeFound = [this](const AssetManifestBundle& bundle) {
    // Exported bundles need all three, since they are downloaded and stored under their hash; a
    // checksum of 0 is given and passes.
    const bool isExported = bundle.type == AssetManifestBundle::kExported;
    if (bundle.type.empty() || (isExported && (bundle.file.empty() || bundle.hash.empty() || !bundle.crc)))
      return false;
    return std::ranges::all_of(bundle.dependencies, [this](const std::string& id) { return bundles.Contains(id); });
  };
  for (const auto& [id, bundle] : bundles) {
    if (!canBeFound(bundle)) return false;
  }
  // Without this test an empty manifest would pass, as the loop finds nothing wrong.
  return !bundles.IsEmpty();
}

void Describe(Fields& f, AssetManifest& m) { f("bundles", m.bundles)("meta", m.meta); }

}  // namespace velkor::config
