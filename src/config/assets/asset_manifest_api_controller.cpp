/*
 * Keeps the manifest in two places: its JSON text in a file, and the hash from its address in a
 * preference. Comparing that preference with the current address tells whether the stored manifest
 * is still the right one. Deleting the preference is enough to disown the manifest, while its file
 * stays.
 */
#include "config/assets/asset_manifest_api_controller.h"

#include "base/files.h"
#include "base/log/log.h"
#include "engine/device/device.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::config {

namespace {

constexpr std::string_view kManifestHash = "MANIFEST_HASH";  // a preference

/// "ab12" of "https://assets.example/client/ab12/AssetManifest.json".
std::string_view HashOf(std::string_view url) {
  url = url.substr(0, url.find_first_of("?#"));
  // The search starts behind "://", whose slashes don't count. The example becomes
  // "/client/ab12/AssetManifest.json", then "/client/ab12", then "ab12".
  const size_t path = url.find('/', url.find("://") == url.npos ? 0 : url.find("://") + 3);
  if (path == url.npos) return {};
  url.remove_prefix(path);
  if (url.ends_with('/')) url.remove_suffix(1);
  // When nothing is left, rfind gives npos: min keeps the cut in range, and npos + 1 is 0 in the
  // next step, so the result is empty.
  url = url.substr(0, std::min(url.rfind('/'), url.size()));
  return url.substr(url.rfind('/') + 1);
}

}  // namespace

AssetManifestApiController::AssetManifestApiController(network::ApiDependencies& api, PlayerPrefs& prefs,
                                                       Device& device, Named<Logger, "ASSETBUNDLES"> log)
    : ApiController(api, ""), prefs_(prefs), file_(device.Folder() / "AssetManifest"), log_(log) {}

bool AssetManifestApiController::IsTheSameAsPreviousSession(std::string_view currentUrl) const {
  const std::string_view hash = HashOf(currentUrl);
  // An address without a hash never counts as the same, or it would match an empty preference.
  return !hash.empty() && hash == prefs_.GetString(kManifestHash);
}

std::optional<AssetManifest> AssetManifestApiController::GetCachedManifest() {
  try {
    const auto text = ReadFile(file_);
    // A missing file gives an empty manifest, which isn't complete, so it ends like a broken one:
    // the preference goes and nothing is returned.
    auto manifest = text ? Read<AssetManifest>(Json::Parse(*text)) : AssetManifest();
    if (manifest.IsComplete()) return manifest;
  } catch (const std::exception& error) {
    log_.Error(error, "The stored manifest of the asset bundles is lost.");
  }
  prefs_.DeleteKey(kManifestHash);
  return std::nullopt;
}

void AssetManifestApiController::InvalidateCachedManifest() { prefs_.DeleteKey(kManifestHash); }

Task<std::optional<AssetManifest>> AssetManifestApiController::CoGetManifest(std::string assetManifestUrl) {
  if (assetManifestUrl.empty()) co_return std::nullopt;
  std::error_code unreadable;
  const bool hasOldOne = std::filesystem::exists(file_, unreadable);  // which will do
  const network::ApiReply<network::HttpReply> reply = co_await Send<network::HttpReply>(
      hasOldOne ? Interactive : Essential, network::Request::Get(assetManifestUrl, {{"Cache-Control", "no-cache"}}),
      {.showsNotice = false, .unauthenticated = network::HttpHeaders()});
  if (!reply) co_return std::nullopt;
  std::optional<AssetManifest> manifest;
  try {
    auto read = Read<AssetManifest>(Json::Parse(reply->body));
    if (read.bundles.IsEmpty()) throw JsonError("expected at least one bundle", "bundles");
    // Set before it is stored, so that a failed write still leaves a manifest to return; the log
    // below also tells the two failures apart by it.
    manifest = std::move(read);
    if (!manifest->IsComplete()) {
      log_.Error("The manifest of the asset bundles is incomplete. It is used, but not cached.");
      co_return manifest;
    }
    WriteFile(file_, reply->body);
    // Comes after the file, or a failed write would leave the hash of a manifest that isn't there.
    prefs_.SetString(kManifestHash, HashOf(assetManifestUrl));
    prefs_.DelaySave();
    log_.Info("AssetManifest cached at:{}", file_.string());
  } catch (const std::exception& error) {
    log_.Error(error, "Can't {} the manifest of the asset bundles.", manifest ? "keep" : "read");
  }
  co_return manifest;
}

}  // namespace velkor::config
