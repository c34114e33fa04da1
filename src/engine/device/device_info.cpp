/*
 * Collects facts about the device from SDL and from text files of a Linux system. Each source can
 * fail by itself: a file that isn't there leaves its text empty, and the other fields are still
 * filled. `DeviceInfo::Read` gathers everything anew at each call, so callers that ask often
 * should keep the result.
 */
#include "engine/device/device_info.h"

#include "base/files.h"
#include "base/text/text.h"

#include <SDL.h>
#include <unistd.h>

namespace velkor {
namespace {

/// What follows `key` and a separator in a file of the system, without quotes.
std::string ReadEntry(const char* file, std::string_view key, char separator) {
  const std::string content = ReadFile(file).value_or("");
  for (std::string_view line : Split(content, '\n')) {
    const size_t end = line.find(separator);
    // The key has to match in full after trimming, and the first match wins: of many processors in
    // /proc/cpuinfo, the first one's name is taken.
    if (end == line.npos || Trim(line.substr(0, end)) != key) continue;
    line = Trim(line.substr(end + 1));
    // A lone quotation mark is both front and back; without the size test, its length minus 2
    // would wrap around.
    if (line.size() > 1 && line.front() == '"' && line.back() == '"') line = line.substr(1, line.size() - 2);
    return std::string(line);
  }
  return {};
}

Platform ReadPlatform() {
  constexpr std::pair<std::string_view, Platform> kNames[] = {
      {"Linux", Platform::Linux},     {"Windows", Platform::Windows}, {"Mac OS X", Platform::MacOs},
      {"Android", Platform::Android}, {"iOS", Platform::Ios},         {"Emscripten", Platform::Web}};
  const auto found =
      std::ranges::find(kNames, std::string_view(SDL_GetPlatform()), [](auto& row) { return row.first; });
  return found == std::end(kNames) ? Platform::Other : found->second;
}

}  // namespace

DeviceInfo DeviceInfo::Read() {
  DeviceInfo info;
  info.platform = ReadPlatform();
  char name[256] = {};
  // One byte less than the buffer is offered, so a name that is cut off still ends in a zero.
  if (gethostname(name, sizeof name - 1) == 0) info.name = name;
  info.model = Trim(ReadFile("/sys/devices/virtual/dmi/id/product_name").value_or(""));
  info.operatingSystem = ReadEntry("/etc/os-release", "PRETTY_NAME", '=');
  info.processor = ReadEntry("/proc/cpuinfo", "model name", ':');
  info.processorCount = SDL_GetCPUCount();
  info.memoryMegabytes = SDL_GetSystemRAM();
  return info;
}

DeviceLanguage DeviceLanguage::Read() {
  // The list is a single allocation with the most preferred language first; its country may be
  // null.
  const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> preferred(SDL_GetPreferredLocales(), &SDL_free);
  const auto text = [](const char* code) { return std::string(code ? code : ""); };
  return preferred ? DeviceLanguage{text(preferred->language), text(preferred->country)} : DeviceLanguage();
}

}  // namespace velkor
