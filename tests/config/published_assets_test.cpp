/*
 * Packs small asset bundles with the real packing tool, lets the game server publish them, and
 * checks what a running client reads and how many requests that costs. The constructor lays out a
 * content folder with two bundle rules and restarts the client. Each test then repeats a round:
 * pack, refresh the manifest, read assets, count requests. CountServed empties the captured log,
 * so every count covers just the steps since the last count or restart.
 */
#include "config/assets/asset_manifest_loader.h"
#include "config/i_asset_bundle_loader.h"
#include "tests/config/published_edition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

namespace velkor::config {

struct PublishedAssetsTest : PublishedEditionTest {
  PublishedAssetsTest() {
    std::filesystem::create_directories(content / "documents");
    std::filesystem::copy_file("content/documents/AssetManifests.json", content / "documents/AssetManifests.json");
    std::filesystem::create_directories(content / "tables");
    WriteFile(content / "tables/fair.json", R"({"fair/common": {"Files": ["Signs/*"]},
        "fair/fox": {"Files": ["Fox*", "*/Big.txt"], "Dependencies": ["fair/common"]}})");
    WriteFile(content / "resources/Signs/Open.txt", "Open");
    WriteFile(content / "resources/Big.txt", "not this one");
    WriteFile(content / "resources/Parts/Big.txt", std::string(100'000, 'x'));
    WriteFile(folder / "AppConfig.json",
              Json::Object({{"ASSETBUNDLES_ENABLED", true}, {"NETWORK_ENDPOINT", gameServer.Url()}}).ToText());
    // The base constructor started a client before AppConfig.json was written, so another start
    // has to follow.
    config.Clear();
    config.Config();
    StartAgain();
  }
  /// As the build does.
  void Pack(const std::string& rules) {
    // Only Fox.txt differs between two packings, so the contents of fair/common stay the same.
    WriteFile(content / "resources/Fox.txt", rules);
    const std::string command =
        fmt::format("tools/pack-bundles {0}/tables {1} {0}/resources", content.string(), (folder / "bundles").string());
    ASSERT_EQ(std::system(command.c_str()), 0);
  }
  std::string TextOf(std::string bundle, std::string path) {
    std::string text;
    Run(CoAsk({std::move(bundle), std::move(path)}, text));
    return text;
  }
  Task<> CoAsk(AssetData asset, std::string& text) {
    // The order matters: the manifests come first, then the download, and only then is the asset
    // looked up in its bundle.
    co_await Get<AssetManifestLoader>().CoLoad();
    co_await Get<IAssetBundleLoader>().CoDownloadBundles({asset.bundle}, {});  // as screens do
    const auto found = co_await Get<IAssetBundleLoader>().GetAssetFromBundle<TextAsset>(std::move(asset));
    text = found ? found->text : "none";
  }
};

TEST_F(PublishedAssetsTest, ReachARunningClientWhenTheirFilesChange) {
  Pack("Foxes first");
  Refresh();
  EXPECT_EQ(TextOf("fair/fox", "Fox"), "Foxes first");
  EXPECT_EQ(TextOf("fair/fox", "Parts/Big").size(), 100'000);
  EXPECT_EQ(TextOf("fair/common", "Signs/Open"), "Open");
  EXPECT_EQ(CountServed("assets/"), 3) << "with the manifest";

  StartAgain();
  Refresh();
  EXPECT_EQ(TextOf("fair/fox", "Fox"), "Foxes first");
  // What was downloaded outlives a restart: not even the manifest is fetched again.
  EXPECT_EQ(CountServed("assets/"), 0);

  Pack("Owls first");
  Refresh();
  EXPECT_EQ(TextOf("fair/fox", "Fox"), "Owls first");
  // The two are the new manifest and fair/fox.
  EXPECT_EQ(CountServed("assets/"), 2) << "the other bundle is as it was";
}

}  // namespace velkor::config
