#include "base/files.h"
#include "server/world.h"

namespace velkor::server {

/// The asset bundles that the build has packed, and their manifest. That one's address names its content, and so do
/// those of the bundles.
void AddAssets(Routes& routes, World& world) {
  routes.OnOpen("GET assets/*/AssetManifest.json", [&world](Call&) { return world.ReadAssetManifest(); });

  routes.OnOpen("GET assets/**", [&world](Call& call) {
    const std::string& path = call.arguments[0];
    if (!IsPlainPath(path) || !is_regular_file(world.bundles / path))
      throw Refusal(404, fmt::format("There is no asset {}.", path));
    call.reply.headers.Set("Content-Type", "application/octet-stream");
    call.reply.body = ReadFile(world.bundles / path).value_or("");
    return Json();
  });
}

}  // namespace velkor::server
