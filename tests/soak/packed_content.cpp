/*
 * Packs the bundles of another content folder with this build's art and sound, then makes that
 * folder the current one.
 */
#include "tests/soak/packed_content.h"

#include "engine/content.h"
#include "server/game_server.h"

#include <fmt/format.h>

#include <cstdlib>
#include <stdexcept>

namespace velkor::soak {

PackedContent::PackedContent(const std::filesystem::path& content) {
  const std::filesystem::path build = server::PackedBundles().parent_path();
  const std::string command =
      fmt::format("'{0}/../tools/pack-bundles' '{1}/bundles' '{2}' '{1}/resources' '{3}/art/large' '{3}/sound'",
                  ContentFolder().string(), content.string(), Bundles().string(), build.string());
  if (std::system(command.c_str()) != 0) throw std::runtime_error("The bundles can't be packed.");
  // Web bundles are linked from the build, not packed.
  std::filesystem::create_directory_symlink(server::PackedBundles() / "web", Bundles() / "web");
  // Comes last, because the command finds the packing tool through the old folder.
  SetContentFolder(content);
}

}  // namespace velkor::soak
