/*
 * Runs the bundle loader against a scripted server, with configurations handed in from memory.
 * Publish puts a zip on the server and describes it in a manifest that the fixture holds; a
 * running client learns of it at StartAgain, or when a test hands the manifest over itself. TextOf
 * and Download drive the loader's coroutines, while Asked and Files show what went over the
 * network and what lies on the device.
 */
#pragma once

#include "config/assets/asset_bundle_loader.h"
#include "config/assets/asset_manifest_model.h"
#include "config/assets/zip_archive.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/given_configs.h"
#include "tests/support/make_zip.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

/// A server with asset bundles, and a client that starts as often as the test likes.
struct AssetBundlesTest : network::NetworkTest {
  AssetBundlesTest() { StartAgain(); }
  // Quit comes first because the context uses configs and program, which are destroyed after this
  // body.
  ~AssetBundlesTest() override {
    Quit();
    if (!HasFailure()) return;
    for (const LogCapture::Line& line : log.Take()) fmt::print("{}: {}\n", line.logger, line.text);
  }

  void AddModules(Context& root) override {
    program.AddTo(root);
    // This module is added after program.AddTo, so that its rebinding replaces what ConfigBindings
    // has bound.
    root.AddModule<TestModule>([this](TestModule& module) {
      module.Rebind<IAssetBundleLoader>().To<AssetBundleLoader>().CrossContext();
      module.Rebind<IYendraConfigLoader>().To(configs).CrossContext();
    });
  }
  // Files on the device and the server's answers survive a restart. The list of requests doesn't,
  // so Asked tells of the time since the last start.
  void StartAgain() {
    Quit();
    server.requests.clear();
    StartContext();
    Get<AssetManifestModel>().UpdateAssetRootUrl("https://cdn.example/");
    Get<AssetManifestModel>().UpdateAssetManifestFromCdn(manifest);
  }

  /// Puts a bundle on the server, and into the manifest of the next start. Returns what the server answers.
  network::ScriptedServer::Answer& Publish(const std::string& id, const std::map<std::string, std::string>& files,
                                           std::vector<std::string> dependencies = {}) {
    // The checksum in eight hex digits names the file, so changed content gets a new address:
    // 0x1a2b becomes "00001a2b.zip".
    const std::string archive = MakeZip(files), hash = fmt::format("{:08x}", Crc32(archive));
    manifest.bundles[id] = {.type = "exported",
                            .route = id + "/",
                            .file = hash + ".zip",
                            .dependencies = std::move(dependencies),
                            .crc = Crc32(archive),
                            .hash = hash};
    return server.answers[id + "/" + hash + ".zip"] = [archive](auto&) { return network::HttpReply{200, {}, archive}; };
  }

  IAssetBundleLoader& Bundles() { return Get<IAssetBundleLoader>(); }
  /// "none" when it can't be loaded.
  std::string TextOf(std::string bundle, std::string path) {
    std::string text;
    // A bundle that can't be loaded shows as a null asset; the task itself must still finish.
    EXPECT_EQ(Run(CoAsk({std::move(bundle), std::move(path)}, text)), TaskOutcome::Finished);
    return text;
  }
  Task<> CoAsk(AssetData asset, std::string& text) {
    const Shared<TextAsset> found = co_await Bundles().GetAssetFromBundle<TextAsset>(std::move(asset));
    text = found ? found->text : "none";
  }
  bool Download(std::vector<std::string> ids, BundleOptions options = {}) {
    bool isThere = false;
    Run(CoDownload(std::move(ids), std::move(options), isThere));
    return isThere;
  }
  Task<> CoDownload(std::vector<std::string> ids, BundleOptions options, bool& isThere) {
    isThere = co_await Bundles().CoDownloadBundles(std::move(ids), std::move(options));
  }

  /// The bundles that the server was asked for.
  std::vector<std::string> Asked() const {
    constexpr std::string_view kRoot = "https://cdn.example/";
    std::vector<std::string> ids;
    for (const network::Request& request : server.requests) {
      // An id may contain slashes, so it ends at the last one: "fair/fox/00001a2b.zip" after the
      // root gives "fair/fox".
      if (request.uri.starts_with(kRoot))
        ids.push_back(request.uri.substr(kRoot.size(), request.uri.rfind('/') - kRoot.size()));
    }
    return ids;
  }
  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    // With an error code, a missing folder yields an empty list instead of an exception.
    std::error_code none;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "Bundles", none))
      if (entry.is_regular_file()) files.push_back(entry.path());
    return files;
  }

  AssetManifest manifest;
  GivenConfigs configs;
  ConfigProgram program;
};

}  // namespace velkor::config
