#include "engine/content.h"

#include "engine/device/device_info.h"
#include "engine/draw/resources.h"

namespace velkor {
namespace {

/// The program stands in its folder bin/.
std::filesystem::path BuildFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}

}  // namespace

std::filesystem::path ContentFolder() { return BuildFolder() / "../../content"; }

void AddContent(Resources& resources, const Screen& screen) {
  constexpr int kMemoryForLargeArt = 1024;  // megabytes
  const int memory = DeviceInfo::Read().memoryMegabytes;
  const bool isSmall = memory > 0 && memory < kMemoryForLargeArt;
  resources.AddFolder(ContentFolder() / "resources");
  resources.AddFolder(BuildFolder() / "art" / (isSmall ? "small" : ArtFolderFor(screen)));
  resources.AddFolder(BuildFolder() / "sound");
}

}  // namespace velkor
