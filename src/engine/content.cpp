#include "engine/content.h"

#include "engine/device/device_info.h"
#include "engine/draw/resources.h"

namespace velkor {
namespace {

/// The program is in its folder bin/.
std::filesystem::path BuildFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}

}  // namespace

std::filesystem::path ContentFolder() { return BuildFolder() / "../../content"; }

bool HasMemoryForLargeArt(const DeviceInfo& device) {
  constexpr int kMinMegabytes = 1024;
  return device.memoryMegabytes <= 0 || device.memoryMegabytes >= kMinMegabytes;
}

void AddContent(Resources& resources, const Screen& screen) {
  const bool isSmall = !HasMemoryForLargeArt(DeviceInfo::Read());
  resources.AddFolder(ContentFolder() / "resources");
  resources.AddFolder(BuildFolder() / "art" / (isSmall ? "small" : ArtFolderFor(screen)));
  resources.AddFolder(BuildFolder() / "sound");
}

}  // namespace velkor
