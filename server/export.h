#pragma once

#include "framework/editions.h"

#include <filesystem>
#include <string>

namespace velkor::server {

struct ExportOptions {
  std::filesystem::path content = "content";
  std::filesystem::path bundles = {};  // `PackedBundles` if empty
  std::string edition = std::string(kDefaultEdition);
  std::string url = "http://127.0.0.1:8690/";  // where clients will find the server, with "/" at its end
};

/// Writes all that another game server needs to serve an edition's content, as docs/protocol.md describes:
///
///   Manifest.json        the answer to "POST yendra/manifest"
///   documents/<Id>.json  the documents that it lists
///   assets/              the asset bundles and their manifest, for the addresses below "assets/"
///
/// Throws for a broken document, and without asset bundles.
void Export(const ExportOptions& options, const std::filesystem::path& folder);

}  // namespace velkor::server
