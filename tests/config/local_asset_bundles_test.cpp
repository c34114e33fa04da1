/*
 * Asks a bundle loader that is backed by plain resources for text assets, one at a time and
 * several at once. The two coroutines turn each answer into a string, with "none" for an asset
 * that is missing. The test reads that string right after Start and runs no frames, so the loader
 * has to answer without waiting.
 */
#include "base/files.h"
#include "base/log/log_capture.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "engine/resources.h"
#include "engine/scene/frame_loop.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor::config {

Task<> CoAsk(IAssetBundleLoader& bundles, std::string path, std::string& text) {
  const Shared<TextAsset> found = co_await bundles.GetAssetFromBundle<TextAsset>({"dunmarrow/fox", std::move(path)});
  text = found ? found->text : "none";
}

Task<> CoAskForAll(IAssetBundleLoader& bundles, std::vector<std::string> paths, std::string& text) {
  text.clear();
  for (const auto& found : co_await bundles.CoGetAssetsFromBundle<TextAsset>("dunmarrow/fox", std::move(paths))) {
    text += (found ? found->text : "none") + ";";
  }
}

TEST(LocalAssetBundleLoaderTest, FindsAssetsAmongTheResources) {
  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner(frames.Tasks(), [](auto&) { FAIL(); });
  const TemporaryFolder folder;
  WriteFile(folder / "Rules/Fox.txt", "Foxes first");
  Resources resources;
  resources.AddFolder(folder.Path());
  LocalAssetBundleLoader bundles(resources, Logger::Get("ASSETBUNDLES"));
  std::string text;
  runner.Start(CoAsk(bundles, "Rules/Fox", text));
  EXPECT_EQ(text, "Foxes first");
  // Take also empties the log, so the one line counted below belongs to the missing owl.
  EXPECT_TRUE(log.Take().empty());
  runner.Start(CoAsk(bundles, "Rules/Owl", text));
  EXPECT_EQ(text, "none");
  EXPECT_EQ(log.Take().size(), 1);
  // Answers keep the order of the paths, and a missing asset keeps its place as null instead of
  // being left out.
  runner.Start(CoAskForAll(bundles, {"Rules/Owl", "Rules/Fox"}, text));
  EXPECT_EQ(text, "none;Foxes first;");
}

}  // namespace velkor::config
