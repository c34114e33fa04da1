#include "framework/editions.h"

#include "base/files.h"
#include "base/reflect/fields.h"
#include "framework/app_config.h"

#include <fmt/ranges.h>

namespace velkor {

std::vector<std::string> ListEditions(const std::filesystem::path& content) {
  std::vector<std::string> names;
  std::error_code noFolder;
  for (const auto& file : std::filesystem::directory_iterator(content / "editions", noFolder)) {
    if (file.path().extension() == ".json") names.push_back(file.path().stem().string());
  }
  std::ranges::sort(names);
  return names;
}

std::function<void(AppConfig&)> LoadEdition(const std::filesystem::path& content, std::string_view name) {
  const auto text =
      IsPlainFileName(name) ? ReadFile(content / "editions" / fmt::format("{}.json", name)) : std::nullopt;
  if (!text) {
    throw std::invalid_argument(
        fmt::format("There is no edition \"{}\". Choose from: {}.", name, fmt::join(ListEditions(content), ", ")));
  }
  return [changes = Json::Parse(*text)](AppConfig& config) { ReadInto(changes, config); };
}

}  // namespace velkor
