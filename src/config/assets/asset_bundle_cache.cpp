/*
 * Works out the path of a bundle's file from its manifest entry, and checks, stores and deletes
 * such files. The hash is part of a download's path, so new content gets a new path and FindFile
 * doesn't take the old file for it. A download goes through Check first and then Store; both are
 * static and use no member, so a worker thread can run them.
 */
#include "config/assets/asset_bundle_cache.h"

#include "base/files.h"
#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "config/assets/zip_archive.h"
#include "engine/device/device.h"
#include "engine/resources.h"

#include <stdexcept>

namespace velkor::config {

AssetBundleCache::AssetBundleCache(const Device& device, const Resources& resources)
    : folder_(device.Folder() / "Bundles"), resources_(resources) {}

// Any other type counts as a download, even an empty or unknown one.
bool AssetBundleCache::IsDownload(const AssetManifestBundle& bundle) {
  constexpr std::string_view kOthers[] = {AssetManifestBundle::kResource, AssetManifestBundle::kIncluded,
                                          AssetManifestBundle::kPersistent};
  return std::ranges::none_of(kOthers, [&](std::string_view type) { return EqualIgnoringCase(type, bundle.type); });
}

std::filesystem::path AssetBundleCache::FileOf(std::string_view localizedBundleId,
                                               const AssetManifestBundle& bundle) const {
  if (bundle.type == AssetManifestBundle::kIncluded) {
    return resources_.FindFile("Bundles/" + bundle.route + InLowerCase(bundle.file), {""}).value_or("");
  }
  // A hash has to be a plain file name by itself: a slash in it would put the file into a deeper
  // folder, where Store wouldn't come across the older ones.
  const bool isPersistent = EqualIgnoringCase(bundle.type, AssetManifestBundle::kPersistent);
  const std::string path = isPersistent ? bundle.file : fmt::format("{}/{}.zip", localizedBundleId, bundle.hash);
  // These names come from outside.
  const bool isSafe =
      IsPlainPath(path) && path.find_first_of("*?[") == path.npos && (isPersistent || IsPlainFileName(bundle.hash));
  return isSafe ? folder_ / path : std::filesystem::path();
}

std::optional<std::filesystem::path> AssetBundleCache::FindFile(std::string_view localizedBundleId,
                                                                const AssetManifestBundle& bundle) const {
  std::filesystem::path file = FileOf(localizedBundleId, bundle);
  std::error_code error;
  // An empty path is no regular file, and an error counts as not found.
  return std::filesystem::is_regular_file(file, error) ? std::optional(std::move(file)) : std::nullopt;
}

void AssetBundleCache::Clear() const {
  std::error_code ignored;  // what can't be deleted is still a valid copy
  std::filesystem::remove_all(folder_, ignored);
}

void AssetBundleCache::Check(std::string_view content, const AssetManifestBundle& bundle) {
  // A manifest that doesn't know the checksum says 0.
  if (bundle.crc.value_or(0) != 0 && Crc32(content) != *bundle.crc) {
    throw std::runtime_error("the download is damaged: its checksum isn't that of the manifest");
  }
}

void AssetBundleCache::Store(const std::filesystem::path& file, std::string_view content) {
  // Writing comes first, so that older files are still there when it fails.
  WriteFile(file, content);
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(file.parent_path(), error)) {
    // Subfolders stay, since they may belong to other bundles: "a/b" lies inside the folder of
    // "a".
    if (entry.is_regular_file(error) && entry.path() != file) std::filesystem::remove(entry.path(), error);
  }
}

}  // namespace velkor::config
