/*
 * Finds the program's data folders from the path of its own executable and hands them to
 * `Resources`, where an override replaces the content folder but not those of art and sound.
 */
#include "engine/content.h"

#include "engine/device/device_info.h"
#include "engine/draw/resources.h"

namespace velkor {
namespace {

/// The program is in its folder bin/, in the build as well as where the game is installed.
std::filesystem::path ProgramFolder() {
  // /opt/game/bin/game gives /opt/game. Throws where the link can't be read.
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}

std::filesystem::path& OtherFolder() {
  static std::filesystem::path folder;
  return folder;
}

}  // namespace

void SetContentFolder(std::filesystem::path folder) { OtherFolder() = std::move(folder); }

std::filesystem::path ContentFolder() {
  if (!OtherFolder().empty()) return OtherFolder();
  const std::filesystem::path installed = ProgramFolder() / "content";
  // From /src/build/debug/bin/game, the second choice comes out as /src/content.
  return std::filesystem::exists(installed / "AppConfig.json") ? installed : ProgramFolder() / "../../content";
}

bool HasMemoryForLargeArt(const DeviceInfo& device) {
  constexpr int kMinMegabytes = 1024;
  // 1023 MB is too little, 1024 is enough, and 0 counts as unknown.
  return device.memoryMegabytes <= 0 || device.memoryMegabytes >= kMinMegabytes;
}

void AddContent(Resources& resources, const Screen& screen) {
  const bool isSmall = !HasMemoryForLargeArt(DeviceInfo::Read());
  resources.AddFolder(ContentFolder() / "resources");
  resources.AddFolder(ProgramFolder() / "art" / (isSmall ? "small" : ArtFolderFor(screen)));
  resources.AddFolder(ProgramFolder() / "sound");
}

}  // namespace velkor
