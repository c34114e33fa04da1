#include "base/log_capture.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "engine/frame_loop.h"
#include "engine/resources.h"

#include <gtest/gtest.h>

namespace velkor::config {

struct Rules final : RefCounted {};

TEST(LocalAssetBundleLoaderTest, FindsAssetsAmongTheResources) {
  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner(frames.Tasks(), [](auto&) { FAIL(); });
  Resources resources;
  resources.AddType<Rules>(
      [](Resources&, std::string_view path) { return path == "Rules/Fox" ? Shared(new Rules) : Shared<Rules>(); });
  LocalAssetBundleLoader bundles(resources, Logger::Get("ASSETBUNDLES"));
  static auto load = [](IAssetBundleLoader& bundles, std::string path, bool& isThere) -> Task<> {
    isThere = bool(co_await bundles.GetAssetFromBundle<Rules>({"dunmarrow/fox", std::move(path)}));
  };
  bool isThere = false;
  runner.Start(load(bundles, "Rules/Fox", isThere));
  EXPECT_TRUE(isThere);
  EXPECT_TRUE(log.Take().empty());
  runner.Start(load(bundles, "Rules/Owl", isThere));
  EXPECT_FALSE(isThere);
  EXPECT_EQ(log.Take().size(), 1);
}

}  // namespace velkor::config
