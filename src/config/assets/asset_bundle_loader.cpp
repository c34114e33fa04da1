/*
 * Takes bundles from request to opened archive. AskFor notes a missing bundle in downloads_ and
 * queues it; CoServeQueue hands it to CoDownload, which fetches it, and CoKeep has it checked and
 * stored on a worker thread. Open then puts it into loaded_, where CoGetAsset looks for assets. An
 * entry in downloads_ means that the bundle is still on its way: waiting callers look each frame
 * whether it is gone, and then whether the bundle is ready. A loaded bundle with an older hash can
 * go on serving until Open replaces it.
 */
#include "config/assets/asset_bundle_loader.h"

#include "base/async/workers.h"
#include "base/log/log.h"
#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "config/assets/asset_bundle_cache.h"
#include "config/assets/zip_archive.h"
#include "network/transport/downloader.h"

namespace velkor::config {

namespace {

bool IsOfType(const AssetManifestBundle* bundle, std::string_view type) {
  return bundle && EqualIgnoringCase(bundle->type, type);
}

std::string UrlOf(const AssetManifestBundle& bundle) {
  // An exported bundle's address is joined without separators, so rootUrl and route have to bring
  // their own slashes; for other types, file is the whole address.
  const bool isExported = bundle.type == AssetManifestBundle::kExported;
  return InLowerCase(isExported ? bundle.rootUrl + bundle.route + bundle.file : bundle.file);
}

}  // namespace

// tasks_ is the last member of the class, so it is destroyed first, while the maps that its
// coroutines use still exist.
AssetBundleLoader::AssetBundleLoader(CoroutineRunner& runner, Workers& workers, Resources& program,
                                     AssetManifestModel& manifest, AssetBundleCache& cache,
                                     network::Downloader& downloader, Named<Logger, "ASSETBUNDLES"> log)
    : workers_(workers),
      program_(program),
      manifest_(manifest),
      cache_(cache),
      downloader_(downloader),
      log_(log),
      tasks_(runner) {}

bool AssetBundleLoader::IsBundleValid(const std::string& bundleId) {
  return manifest_.GetBundleFromManifest(manifest_.GetBundleNameInfo(bundleId).localizedBundleId) != nullptr;
}

bool AssetBundleLoader::IsBundleCached(const std::string& bundleId) {
  return IsCached(manifest_.GetBundleNameInfo(bundleId));
}

bool AssetBundleLoader::IsCurrent(const std::string& localizedBundleId) const {
  const auto loaded = loaded_.find(localizedBundleId);
  const AssetManifestBundle* bundle = manifest_.GetBundleFromManifest(localizedBundleId);
  return loaded != loaded_.end() && bundle && loaded->second.hash == bundle->hash;
}

bool AssetBundleLoader::IsLoaded(const Name& name) const {
  // Bundles among the program's resources need no download, so they count as loaded even before
  // Open.
  return IsCurrent(name.localizedBundleId) ||
         IsOfType(manifest_.GetBundleFromManifest(name.localizedBundleId), AssetManifestBundle::kResource);
}

/// Loaded, in whichever version, together with all its dependencies.
bool AssetBundleLoader::IsUsable(const std::string& localizedBundleId) const {
  // The dependencies are those noted when the bundle was opened, not those of the present
  // manifest.
  const auto loaded = loaded_.find(localizedBundleId);
  return loaded != loaded_.end() && std::ranges::all_of(loaded->second.dependencies, [this](const Name& name) {
           return loaded_.contains(name.localizedBundleId);
         });
}

bool AssetBundleLoader::IsCached(const Name& name) const {
  if (IsLoaded(name)) return true;
  const AssetManifestBundle* bundle = manifest_.GetBundleFromManifest(name.localizedBundleId);
  // While a download lasts, a worker may be writing this very file, so it doesn't count yet.
  return bundle && !IsDownloading(name) && cache_.FindFile(name.localizedBundleId, *bundle);
}

bool AssetBundleLoader::AreBundlesDownloading(const std::vector<std::string>& bundleIds) {
  return std::ranges::any_of(bundleIds, [this](auto& id) { return IsDownloading(manifest_.GetBundleNameInfo(id)); });
}

bool AssetBundleLoader::AreBundlesLoaded(const std::vector<std::string>& bundleIds) {
  return std::ranges::all_of(bundleIds, [this](auto& id) { return IsLoaded(manifest_.GetBundleNameInfo(id)); });
}

Task<bool> AssetBundleLoader::CoDownloadBundles(std::vector<std::string> bundleIds, BundleOptions options) {
  DownloadBundlesIfRequired(bundleIds, options);
  // Dependencies are awaited too. Bundles that are there already, or couldn't be asked for, drop
  // out here and are judged by the last line.
  std::vector<Name> awaited = manifest_.GetWithDependencies(bundleIds);
  std::erase_if(awaited, [this](const Name& name) { return !IsDownloading(name); });
  const auto isDownloading = [this](const Name& name) { return IsDownloading(name); };
  const auto isReady = [&](const Name& name) {
    // A change of screen may have unloaded it while another one was on its way.
    return options.loadAfterDownload ? Open(name, options.persistent) != nullptr : IsCached(name);
  };
  const auto hasFailed = [&](const Name& name) { return !IsDownloading(name) && !isReady(name); };
  for (int reported = -1; std::ranges::any_of(awaited, isDownloading);) {
    // Without a network, waiting for the others would add a timeout for each.
    if (std::ranges::any_of(awaited, hasFailed)) co_return false;
    const int percent = GetDownloadProgress(awaited);
    if (options.onProgress && percent > reported) options.onProgress(reported = percent);
    co_await NextFrame();
  }
  if (options.onProgress) options.onProgress(100);
  co_return std::ranges::all_of(manifest_.GetWithDependencies(bundleIds), isReady);
}

int AssetBundleLoader::GetDownloadProgress(const std::vector<Name>& names) const {
  int sum = 0;
  for (const Name& name : names) {
    const auto download = downloads_.find(name.localizedBundleId);
    // A bundle whose entry is gone counts as done: with one gone, one at 50 and one still queued,
    // the result is (100 + 50 + 0) / 3 = 50. The list must not be empty, which CoDownloadBundles
    // ensures by calling this while one of them is downloading.
    sum += download == downloads_.end() ? 100 : download->second.percent;
  }
  return sum / static_cast<int>(names.size());
}

bool AssetBundleLoader::DownloadBundlesIfRequired(const std::vector<std::string>& bundleIds,
                                                  const BundleOptions& options) {
  bool isRequired = false;
  // No short cut after the first true: every bundle has to be asked for.
  for (const Name& name : manifest_.GetWithDependencies(bundleIds)) isRequired |= AskFor(name, options);
  return isRequired;
}

// A second request for a bundle on its way joins the existing entry: the flags add up, and a
// higher priority moves it forward in the queue.
bool AssetBundleLoader::AskFor(const Name& name, const BundleOptions& options) {
  const std::string& id = name.localizedBundleId;
  const AssetManifestBundle* bundle = manifest_.GetBundleFromManifest(id);
  if (!bundle) {
    log_.Error("Invalid bundle {}", id);
    return false;
  }
  const bool isNew = !IsDownloading(name);
  if (isNew) {
    if (options.loadAfterDownload ? Open(name, options.persistent) != nullptr : IsCached(name)) return false;
    if (!CanBeDownloaded(name, *bundle)) return false;
  }
  // A new request takes back an earlier cancellation, so an id in downloads_ is never in
  // cancelled_ as well.
  cancelled_.erase(id);
  Download& download = downloads_[id];
  download.loadAfterDownload |= options.loadAfterDownload;
  download.isPersistent |= options.persistent;
  // A download that has begun is left to finish. A queued one keeps its place unless the new
  // priority is higher or the request bypasses the queue. A new one goes on whatever its priority,
  // as it isn't queued yet.
  if (download.hasBegun || (!isNew && !options.bypassLoadQueue && options.priority <= download.priority)) return true;
  download.priority = options.priority;
  // Taken out first, or a bundle whose priority rises would be in the queue twice.
  queue_.Remove(name);
  if (options.bypassLoadQueue) {
    tasks_.Start(CoDownload(name));
  } else {
    queue_.Enqueue(name, static_cast<int>(options.priority));
    // The serving task ends when the queue runs empty, so a later request starts another; two at
    // once would download side by side.
    if (!serving_.IsRunning()) serving_ = tasks_.Start(CoServeQueue());
  }
  return true;
}

// The route may be empty, and a checksum of 0 passes; one that isn't given at all stops the
// download.
bool AssetBundleLoader::CanBeDownloaded(const Name& name, const AssetManifestBundle& bundle) const {
  const std::string& id = name.localizedBundleId;
  if (!AssetBundleCache::IsDownload(bundle)) {
    log_.Error("The file {} of the {} bundle {} is missing.", bundle.file, bundle.type, id);
  } else if (bundle.rootUrl.empty() || bundle.file.empty() || bundle.hash.empty() || !bundle.crc) {
    log_.Error(
        "Bundle name: [{}] is missing a key. \nBUNDLE_ROOT_URL_KEY: {}\n  BUNDLE_ROUTE_KEY: {}\n  BUNDLE_FILE_KEY: {}\n"
        "  BUNDLE_CRC_KEY: {}",
        id, !bundle.rootUrl.empty(), !bundle.route.empty(), !bundle.file.empty(), bundle.crc.has_value());
  } else if (cache_.FileOf(id, bundle).empty()) {
    log_.Error("The bundle {} can't be kept: its name or its hash \"{}\" makes no file name.", id, bundle.hash);
  } else {
    return true;
  }
  return false;
}

void AssetBundleLoader::CancelBundleDownloads() {
  queue_.Clear();
  const size_t count = std::erase_if(downloads_, [this](const auto& download) {
    // One that has begun runs on, as CoDownload holds a reference to its entry. Callers waiting
    // for an erased one find it neither downloading nor ready, and return false.
    return !download.second.hasBegun && cancelled_.insert(download.first).second;
  });
  if (count > 0) log_.Info("Cancelled {} Bundles in load queue", count);
}

/// One download at a time, so that the most urgent one has the whole network.
Task<> AssetBundleLoader::CoServeQueue() {
  while (const std::optional<Name> next = queue_.Dequeue()) co_await CoDownload(*next);
}

Task<> AssetBundleLoader::CoDownload(Name name) {
  const std::string& id = name.localizedBundleId;
  // Erases the entry when the download ends, whether it worked or not. It has its own copy of the
  // id, because CoKeep takes it over and this coroutine may end first.
  Subscription downloading([this, id] { downloads_.erase(id); });
  // The reference stays good during the wait: a std::map doesn't move its entries, and
  // CancelBundleDownloads spares those that have begun.
  Download& download = downloads_.at(id);
  download.hasBegun = true;
  // Copied, since the manifest may change during the download.
  const AssetManifestBundle bundle = *manifest_.GetBundleFromManifest(id);
  const std::string url = UrlOf(bundle);
  log_.Info("Downloading bundle name[{}] from url[{}]", id, url);
  network::HttpReply reply = co_await downloader_.CoDownload(url, [&](int percent) { download.percent = percent; });
  if (reply.error.empty()) {
    // The next download needn't wait for the disk.
    tasks_.Start(CoKeep(name, bundle, std::move(reply.body), std::move(downloading)));
  } else {
    log_.Error("Error loading bundle name[{}] url[{}]: {}", id, url, reply.error);
  }
}

Task<> AssetBundleLoader::CoKeep(Name name, AssetManifestBundle bundle, std::string content, Subscription downloading) {
  const std::string& id = name.localizedBundleId;
  // The worker's job shares the content instead of taking it, so that it is still here when the
  // device can't store it.
  const auto shared = std::make_shared<std::string>(std::move(content));
  bool isKept = true;
  try {
    co_await workers_.CoRun([shared, bundle, file = cache_.FileOf(id, bundle)] {
      AssetBundleCache::Check(*shared, bundle);
      AssetBundleCache::Store(file, *shared);
    });
  } catch (const std::system_error& error) {
    log_.Warn(error, "The device can't keep the bundle {}, so it stays in memory.", id);
    isKept = false;
  } catch (const std::exception& error) {
    log_.Error(error, "Error loading bundle name[{}] url[{}]:", id, UrlOf(bundle));
    // Leaving erases the entry, which shows waiting callers that the bundle has failed.
    co_return;
  }
  // A copy, because End erases the entry. It is read after the wait, so it has what other callers
  // asked for in the meantime.
  const Download download = downloads_.at(id);
  downloading.End();
  // With no file to open later, the bundle goes into loaded_ at once, even when nobody asked to
  // load it; once unloaded, it has to be downloaded again.
  if (!isKept) Add(name, bundle.hash, download.isPersistent, ReadFrom(id, bundle, std::move(*shared)));
  const bool isLoaded = download.loadAfterDownload && Open(name, download.isPersistent);
  log_.Info("Completed caching {}bundle name[{}] url[{}]", isLoaded ? "and loading " : "", id, UrlOf(bundle));
  // Comes after End, because IsCached passes over a file whose bundle is still in downloads_.
  bundleCachedSignal_.Dispatch(name.bundleId);
}

Task<Shared<RefCounted>> AssetBundleLoader::CoGetAsset(TypeKey type, AssetData asset, AssetOptions options) {
  const Name name = manifest_.GetBundleNameInfo(asset.bundle);
  const std::string& id = name.localizedBundleId;
  // An older version with all its dependencies will do, so that an asset needn't wait for a
  // download.
  if (!IsUsable(id)) {
    log_.Debug("Force loading bundle[{}]", id);
    co_await CoDownloadBundles({asset.bundle},
                               {.persistent = options.persistent, .bypassLoadQueue = options.bypassLoadQueue});
  }
  Loaded* bundle = Open(name, options.persistent);
  const auto old = loaded_.find(id);
  if (!bundle && old != loaded_.end()) bundle = &old->second;  // until a screen downloads the new one
  // Open may just have replaced the bundle with a version that has other dependencies, hence the
  // second test.
  if (!IsUsable(id)) bundle = nullptr;  // its templates would stay cached without what they refer to
  if (!bundle && cancelled_.contains(id)) {
    log_.Info("Load was cancelled for bundle[{}] to get asset at path[{}]", id, asset.asset);
    co_return {};
  }
  if (!bundle) {
    Report(name, asset.asset, fmt::format("Unable to load bundle[{}] to get asset at path[{}]", id, asset.asset));
    co_return {};
  }
  Shared<RefCounted> found = bundle->resources.Load(type, asset.asset);
  if (!found && options.logMissingAssetError) {
    Report(name, asset.asset, fmt::format("Bundle does not contain asset: bundle[{}] path[{}]", id, asset.asset));
  }
  co_return found;
}

void AssetBundleLoader::Report(const Name& name, const std::string& assetPath, std::string error) {
  log_.Error(error);
  assetBundleErrorSignal_.Dispatch(name.localizedBundleId, assetPath, std::move(error), false);
}

AssetBundleLoader::Loaded* AssetBundleLoader::Open(const Name& name, bool isPersistent) {
  const std::string& id = name.localizedBundleId;
  if (const auto loaded = loaded_.find(id); loaded != loaded_.end()) {
    // Once persistent, a bundle stays so, and a newer version inherits it through Add.
    isPersistent = loaded->second.isPersistent |= isPersistent;  // others needn't know that it is
    if (IsCurrent(id)) return &loaded->second;
  }
  // From here on the bundle isn't loaded or is out of date. When the wanted file isn't there, the
  // result is null, but an old version stays in loaded_.
  const AssetManifestBundle* bundle = manifest_.GetBundleFromManifest(id);
  if (IsOfType(bundle, AssetManifestBundle::kResource)) {
    return Add(name, bundle->hash, isPersistent, [this, name](std::string_view file) {
      const auto read = [&](const std::string& id) {
        return program_.Read(fmt::format("Bundles/{}/{}", id, file), {""});
      };
      auto content = read(name.localizedBundleId);
      // One for a language has only what differs from the plain one.
      return content || name.localizedBundleId == name.bundleId ? content : read(name.bundleId);
    });
  }
  const auto file = bundle ? cache_.FindFile(id, *bundle) : std::nullopt;
  return file ? Add(name, bundle->hash, isPersistent, ReadFrom(id, *bundle, *file)) : nullptr;
}

AssetBundleLoader::Loaded* AssetBundleLoader::Add(const Name& name, const std::string& hash, bool isPersistent,
                                                  Resources::ReadBundleFile read) {
  if (!read) return nullptr;
  std::vector<Name> dependencies = manifest_.GetWithDependencies({name.bundleId});
  std::erase(dependencies, name);
  // Dependencies are kept by name and looked up at each call, since they may be unloaded or
  // replaced in the meantime and pointers to them could dangle. The first one that has the asset
  // wins; the program's own resources come last.
  auto lookElsewhere = [this, dependencies](TypeKey type, std::string_view path) {
    for (const Name& dependency : dependencies) {
      const auto loaded = loaded_.find(dependency.localizedBundleId);
      if (loaded == loaded_.end()) continue;
      if (Shared<RefCounted> found = loaded->second.resources.LoadOwn(type, path)) return found;
    }
    return program_.Load(type, path);
  };
  Loaded loaded{Resources(program_, std::move(read), std::move(lookElsewhere)), hash, std::move(dependencies),
                isPersistent};
  return &loaded_.insert_or_assign(name.localizedBundleId, std::move(loaded)).first->second;
}

/// Nothing when the archive is broken. A broken file of the cache goes, so that the bundle is downloaded anew.
template <class Source>
Resources::ReadBundleFile AssetBundleLoader::ReadFrom(const std::string& localizedBundleId,
                                                      const AssetManifestBundle& bundle, Source source) {
  // Takes copies of the id and the manifest entry, because the reader outlives this call and the
  // manifest may change: the file removed is the one that was opened.
  const auto discard = [this, id = localizedBundleId, bundle](const std::exception& error) {
    log_.Error(error, "The bundle {} is damaged:", id);
    std::error_code ignored;
    // Other types can't be fetched again, so their files stay.
    if (AssetBundleCache::IsDownload(bundle)) std::filesystem::remove(cache_.FileOf(id, bundle), ignored);
  };
  try {
    // Copies of the reader share one archive. When opening it throws, the result is a null reader,
    // which Add turns into a null bundle; a broken entry shows only when it is read, and then
    // counts as missing.
    return [archive = std::make_shared<ZipArchive>(std::move(source)), discard](std::string_view name) {
      try {
        return archive->Read(name);
      } catch (const std::exception& error) {
        discard(error);
        return std::optional<std::string>();
      }
    };
  } catch (const std::exception& error) {
    discard(error);
    return nullptr;
  }
}

void AssetBundleLoader::UnloadUnusedBundles(const std::vector<std::string>& bundleIdsInUse,
                                            bool unloadPersistentBundles) {
  std::set<std::string> inUse;
  // Dependencies count as in use, or IsUsable would fail for the bundles that need them.
  for (Name& name : manifest_.GetWithDependencies(bundleIdsInUse)) inUse.insert(std::move(name.localizedBundleId));
  std::erase_if(loaded_, [&](const auto& entry) {
    const auto& [id, bundle] = entry;
    if (inUse.contains(id) || (bundle.isPersistent && !unloadPersistentBundles)) return false;
    log_.Debug("Unloaded AssetBundle: bundle[{}]", id);
    return true;
  });
  for (auto& [id, bundle] : loaded_) bundle.resources.FreeUnused();
}

// Persistent ones go too. Files and running downloads aren't touched, so Open can bring back what
// the device has stored.
void AssetBundleLoader::UnloadAllBundles() { loaded_.clear(); }

}  // namespace velkor::config
