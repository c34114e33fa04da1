/*
 * Checks when a downloaded asset manifest is kept on the device and when a later session may use
 * it instead of downloading. Download sets the server's reply and fetches it through the
 * controller, which then tells by the URL whether the kept manifest is the same. A manifest can be
 * good enough to return and still not count as kept.
 */
#include "config/assets/asset_manifest_api_controller.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

struct AssetManifestTest : network::NetworkTest {
  AssetManifestTest() { StartContext(); }
  ~AssetManifestTest() override { Quit(); }
  void AddModules(Context& root) override { program.AddTo(root); }

  std::optional<AssetManifest> Download(std::string_view reply) {
    // The answer refers to the caller's reply, so it is good until Download returns.
    server.answers["client/ab12/AssetManifest.json"] = [&](auto&) { return network::JsonReply(std::string(reply)); };
    std::optional<AssetManifest> manifest;
    Run(CoDownload(manifest));
    return manifest;
  }
  Task<> CoDownload(std::optional<AssetManifest>& manifest) {
    manifest = co_await api().CoGetManifest(std::string(kUrl));
  }
  AssetManifestApiController& api() { return Get<AssetManifestApiController>(); }

  // The slashes in the query are there on purpose: the folder "ab12" has to be found in the path
  // before the question mark.
  static constexpr std::string_view kUrl = "https://assets.example/client/ab12/AssetManifest.json?x=/y/z";
  ConfigProgram program;
};

TEST_F(AssetManifestTest, IsKeptOnceItCanBeRead) {
  EXPECT_FALSE(api().IsTheSameAsPreviousSession(kUrl));
  for (std::string_view broken : {"", "<html>", "{}", R"({"bundles": [1]})"}) {
    EXPECT_FALSE(Download(broken)) << broken;
    EXPECT_FALSE(api().IsTheSameAsPreviousSession(kUrl)) << broken;
  }
  // The manifest is returned, yet with an exported bundle that lacks its file it must not stand in
  // for a download next time.
  EXPECT_TRUE(Download(R"({"bundles": {"Lobby": {"type": "exported", "hash": "1", "crc": 0}}})"));
  EXPECT_FALSE(api().IsTheSameAsPreviousSession(kUrl)) << "a bundle has no file";
  const auto manifest = Download(
      R"({"bundles": {"Lobby": {"type": "exported", "file": "1.zip", "hash": "1", "crc": 0}}, "meta": {"_hash": "ab12"}})");
  ASSERT_TRUE(manifest);
  EXPECT_EQ(manifest->bundles.At("Lobby").crc, 0);
  EXPECT_TRUE(api().IsTheSameAsPreviousSession(kUrl));
  // "ab12" counts as the folder that holds the manifest, not as a host name or a bare word.
  for (std::string_view other : {"https://assets.example/client/ab13/AssetManifest.json", "https://ab12/a", "ab12", ""})
    EXPECT_FALSE(api().IsTheSameAsPreviousSession(other)) << other;
  EXPECT_EQ(api().GetCachedManifest()->meta.hash, "ab12");

  // Overwrites the kept file with one that breaks off. The controller must look at the device
  // again rather than trust what it read before.
  WriteFile(folder / "AssetManifest", R"({"bundles": {"Lob)");
  EXPECT_FALSE(api().GetCachedManifest());
  EXPECT_FALSE(api().IsTheSameAsPreviousSession(kUrl)) << "so that it is downloaded again";
}

}  // namespace velkor::config
