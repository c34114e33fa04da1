#include "engine/resources.h"

#include "base/files.h"
#include "base/log.h"

#include <algorithm>
#include <set>

namespace velkor {
namespace {

/// Configuration names resources, too: a path must stay inside the folders.
bool IsInside(std::string_view path) {
  while (true) {
    const size_t slash = path.find('/');
    if (!IsPlainFileName(path.substr(0, slash))) return false;
    if (slash == path.npos) return true;
    path.remove_prefix(slash + 1);
  }
}

}  // namespace

Resources::Resources() {
  AddType<TextAsset>([this](std::string_view path) {
    std::optional<std::string> text = Read(path, {".txt", ".json", ".lua"});
    return text ? Shared(new TextAsset(std::move(*text))) : Shared<TextAsset>();
  });
}

Shared<RefCounted> Resources::Load(TypeKey key, std::string_view path) {
  const auto found = types_.find(key);
  if (found == types_.end()) throw std::logic_error("nobody can load " + std::string(key->name));
  Type& type = found->second;
  if (const auto loaded = type.loaded.find(path); loaded != type.loaded.end()) return loaded->second;

  Logger& log = Logger::Get("ENGINE");
  if (std::ranges::find(type.loading, path) != type.loading.end()) {
    log.Error("{} \"{}\" needs itself", key->name, path);
    return {};
  }
  type.loading.emplace_back(path);
  Shared<RefCounted> resource;
  try {
    resource = type.load(path);
  } catch (const std::exception& error) {
    log.Error(error, "{} \"{}\" can't be loaded:", key->name, path);
  }
  type.loading.pop_back();
  if (resource) type.loaded.emplace(path, resource);
  return resource;
}

std::optional<std::filesystem::path> Resources::FindFile(std::string_view path,
                                                         std::initializer_list<std::string_view> extensions) const {
  if (!IsInside(path)) return std::nullopt;
  for (auto folder = folders_.rbegin(); folder != folders_.rend(); ++folder) {
    for (std::string_view extension : extensions) {
      std::filesystem::path file = *folder / (std::string(path) += extension);
      if (std::filesystem::is_regular_file(file)) return file;
    }
  }
  return std::nullopt;
}

std::optional<std::string> Resources::Read(std::string_view path,
                                           std::initializer_list<std::string_view> extensions) const {
  const auto file = FindFile(path, extensions);
  return file ? ReadFile(*file) : std::nullopt;
}

std::vector<std::string> Resources::List(std::string_view extension) const {
  std::set<std::string> paths;
  for (const auto& folder : folders_) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      if (entry.path().extension() != extension) continue;
      paths.insert(entry.path().lexically_relative(folder).replace_extension().generic_string());
    }
  }
  return {paths.begin(), paths.end()};
}

void Resources::FreeUnused() {
  size_t freed = 1;
  while (freed) {  // what was only used by something freed goes next
    freed = 0;
    for (auto& [key, type] : types_) {
      freed += std::erase_if(type.loaded, [](const auto& entry) { return entry.second.IsOnlyOne(); });
    }
  }
}

}  // namespace velkor
