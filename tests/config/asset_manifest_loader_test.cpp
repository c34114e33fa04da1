/*
 * Checks how the client picks an asset manifest for the program's version, downloads it and falls
 * back when something is missing. PublishHashes sets the configuration that maps versions to
 * hashes, and PublishManifest puts the manifest of a hash on the server. Load runs the loader
 * once, after which Model shows which manifest is in force. The fixture builds on the one for
 * bundles, whose StartAgain keeps the device's files but forgets the requests.
 */
#include "config/assets/asset_manifest_loader.h"

#include "base/exceptions.h"
#include "tests/config/asset_bundles_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

using testing::HasSubstr;

struct AssetManifestLoaderTest : AssetBundlesTest {
  AssetManifestLoaderTest() {
    // The base class has already started a client, so the configuration must be cleared and read
    // again for this file to count.
    WriteFile(folder / "AppConfig.json", R"({"ASSETBUNDLES_ENABLED": true})");
    config.Clear();
    config.Config();
    configs.documents["ConfigsMap"] =
        Json::Parse(R"({"Configs": [{"ConfigId": "AssetManifests", "ConfigKey": "AssetManifests"}]})");
    for (const char* hash : {"h1", "h2"}) PublishManifest(hash, Json::Parse(R"({"main": {"type": "resource"}})"));
  }
  void PublishManifest(std::string hash, Json bundles) {
    const Json manifest = Json::Object({{"bundles", bundles}, {"meta", Json::Object({{"_hash", hash}})}});
    server.answers["assets/" + hash + "/Manifest.json"] = [manifest](auto&) {
      return network::JsonReply(manifest.ToText());
    };
  }
  /// The program's version is 1.0.0.
  void PublishHashes(const char* hashes, const char* whitelist = "[]") {
    // Doubled braces survive this formatting as single ones and are filled in by the client: {0}
    // with the version, {1} with the hash, {2} with the platform. Version 1.0.0 and hash h2 lead
    // to "1.0.0/Android/" and "assets/h2/Manifest.json".
    configs.documents["AssetManifests"] = Json::Parse(fmt::format(
        R"({{"AssetManifests": {{"Android": {}}}, "AssetManifestWhiteList": {{"Android": {}}},
             "AssetRootUrls": {{"Android": "https://cdn.example/{{0}}/{{2}}/"}},
             "AssetManifestUrls": {{"Android": "https://cdn.example/assets/{{1}}/Manifest.json"}}}})",
        hashes, whitelist));
  }
  TaskOutcome Load() { return Run(Get<AssetManifestLoader>().CoLoad()); }
  AssetManifestModel& Model() { return Get<AssetManifestModel>(); }
};

TEST_F(AssetManifestLoaderTest, FetchesTheManifestOfThisVersionOnce) {
  // The last entry has no hash, which must not spoil the choice of the one for 1.0.0.
  PublishHashes(R"([{"Version": "0.9.0", "Hash": "h1"}, {"Version": "1.0.0", "Hash": "h2"}, {"Version": "2.0.0"}])");
  Load();
  EXPECT_EQ(Model().ManifestHash(), "h2");
  EXPECT_EQ(Model().AssetRootUrl(), "https://cdn.example/1.0.0/Android/");
  Load();
  EXPECT_EQ(server.Count("assets/h2/Manifest.json"), 1);
  StartAgain();
  Load();
  EXPECT_EQ(Model().ManifestHash(), "h2") << "from the device";
  EXPECT_EQ(server.Count("assets/h2/Manifest.json"), 0);
}

TEST_F(AssetManifestLoaderTest, TakesTheLatestForAnUnknownVersion) {
  // Empties the log, so that the lines looked at below come from this load.
  log.Take();
  PublishHashes(R"([{"Version": "0.8.0", "Hash": "h1"}, {"Version": "0.9.0", "Hash": "h2"}])");
  Load();
  EXPECT_EQ(Model().ManifestHash(), "h2");
  const auto lines = log.Take();
  EXPECT_TRUE(std::ranges::any_of(lines, [](auto& line) {
    return line.level == LogLevel::Error &&
           line.text.find("Falling back to hash h2 from latest version 0.9.0") != line.text.npos;
  }));
}

TEST_F(AssetManifestLoaderTest, GoesOnWithTheOldOneAndTriesAgain) {
  PublishHashes(R"([{"Version": "1.0.0", "Hash": "h1"}])");
  Load();
  PublishHashes(R"([{"Version": "1.0.0", "Hash": "h2"}])");
  // h1 is on the device by now, while the server refuses h2. The client has to go on with h1 and
  // get h2 at a later load without a restart.
  const auto answer =
      std::exchange(server.answers["assets/h2/Manifest.json"], [](auto&) { return network::HttpReply{403}; });
  StartAgain();
  Load();
  EXPECT_EQ(Model().ManifestHash(), "h1");
  EXPECT_TRUE(signals.empty()) << "play goes on";
  server.answers["assets/h2/Manifest.json"] = answer;
  Load();
  EXPECT_EQ(Model().ManifestHash(), "h2");
}

TEST_F(AssetManifestLoaderTest, GoesOnWithoutAny) {
  PublishHashes("[]");
  EXPECT_EQ(Load(), TaskOutcome::Finished);
  // Null lists count as empty ones and the load still finishes. It fails only once the whole
  // document is gone.
  PublishHashes("null", "null");
  EXPECT_EQ(Load(), TaskOutcome::Finished);
  configs.documents.erase("AssetManifests");
  EXPECT_EQ(Load(), TaskOutcome::Failed);
}

TEST_F(AssetManifestLoaderTest, NeedsNoPlaceToKeepIt) {
  // The link points to itself, so opening it fails for reading and writing alike.
  std::filesystem::create_symlink("AssetManifest", folder / "AssetManifest");  // nobody can follow it
  PublishHashes(R"([{"Version": "1.0.0", "Hash": "h1"}])");
  EXPECT_EQ(Load(), TaskOutcome::Finished);
  EXPECT_EQ(Model().ManifestHash(), "h1");
}

TEST_F(AssetManifestLoaderTest, LeavesTheProgramsOwnBundlesUnlessTheWhitelistNamesThem) {
  program.resources.AddFolder(folder / "resources");
  WriteFile(
      folder / "resources/Bundles/AssetManifest-Android.json",
      R"({"bundles": {"fox": {"type": "included", "file": "fox.zip"}, "owl": {"type": "included", "file": "o"}}})");
  PublishManifest("h2", Json::Parse(R"({"fox": {"type": "exported"}, "owl": {"type": "exported"}, "new": {}})"));
  // The whitelist for this version names "owl" alone. "fox" therefore keeps the entry that came
  // with the program, "owl" takes the server's, and "new" is added because the program doesn't
  // have it.
  PublishHashes(R"([{"Version": "1.0.0", "Hash": "h2"}])", R"([{"Version": "1.0.0", "Bundles": ["owl"]}])");
  StartAgain();
  Load();
  EXPECT_EQ(Model().GetBundleFromManifest("fox")->type, "included");
  EXPECT_EQ(Model().GetBundleFromManifest("owl")->type, "exported");
  EXPECT_TRUE(Model().GetBundleFromManifest("new"));
}

}  // namespace velkor::config
