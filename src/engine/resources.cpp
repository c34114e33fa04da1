/*
 * Loads resources by type and path and caches them. The program's object holds loaders and
 * folders; a bundle's object borrows those loaders but has its own reader and cache. Load tries
 * LoadOwn first, whose loader reads through Read and may load more from the same object, and only
 * then looks elsewhere.
 */
#include "engine/resources.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/log/log.h"

#include <algorithm>
#include <set>

namespace velkor {
Resources::Resources() {
  AddType<TextAsset>([](Resources& from, std::string_view path) {
    std::optional<std::string> text = from.Read(path, {".txt", ".json", ".lua"});
    return text ? Shared(new TextAsset(std::move(*text))) : Shared<TextAsset>();
  });
}

Resources::Resources(Resources& program, ReadBundleFile read, LookElsewhere elsewhere)
    : program_(&program), readBundleFile_(std::move(read)), lookElsewhere_(std::move(elsewhere)) {}

Shared<RefCounted> Resources::Load(TypeKey type, std::string_view path) {
  Shared<RefCounted> own = LoadOwn(type, path);
  return own || !lookElsewhere_ ? own : lookElsewhere_(type, path);
}

Shared<RefCounted> Resources::LoadOwn(TypeKey type, std::string_view path) {
  const auto& loaders = program_ ? program_->loaders_ : loaders_;
  const auto load = loaders.find(type);
  // Thrown outside the try below, so a type without a loader reaches the caller, unless an outer
  // loader asked for it and LoadOwn catches it there.
  if (load == loaders.end()) throw std::logic_error("nobody can load " + std::string(type->name));
  Cache& cache = caches_[type];
  if (const auto loaded = cache.loaded.find(path); loaded != cache.loaded.end()) return loaded->second;

  Logger& log = Logger::Get("ENGINE");
  // If A loads B and B loads A of the same type, the inner request for A finds it here and gets
  // null instead of recursing forever.
  if (Contains(cache.loading, path)) {
    log.Error("{} \"{}\" needs itself", type->name, path);
    return {};
  }
  cache.loading.emplace_back(path);
  Shared<RefCounted> resource;
  try {
    resource = load->second(*this, path);
  } catch (const std::exception& error) {
    log.Error(error, "{} \"{}\" can't be loaded:", type->name, path);
  }
  // Also reached after a caught exception; otherwise the next attempt would be taken for a cycle.
  cache.loading.pop_back();
  // A failure isn't cached, so the next request tries again.
  if (resource) cache.loaded.emplace(path, resource);
  return resource;
}

std::optional<std::filesystem::path> Resources::FindFile(std::string_view path,
                                                         std::initializer_list<std::string_view> extensions) const {
  if (program_) return program_->FindFile(path, extensions);
  if (!IsPlainPath(path)) return std::nullopt;  // configuration names resources, too
  // Folders count before extensions: a.json in the last folder beats a.txt in an earlier one, even
  // if .txt is asked for first.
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
  if (readBundleFile_) {
    for (std::string_view extension : extensions) {
      if (auto content = readBundleFile_(std::string(path) += extension)) return content;
    }
    return std::nullopt;
  }
  const auto file = FindFile(path, extensions);
  return file ? ReadFile(*file) : std::nullopt;
}

std::vector<std::string> Resources::List(std::string_view extension) const {
  std::set<std::string> paths;
  for (const auto& folder : folders_) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      if (entry.path().extension() != extension || !entry.is_regular_file()) continue;
      // In the folder data, data/ui/menu.json becomes ui/menu; the set merges the same path from
      // several folders.
      paths.insert(entry.path().lexically_relative(folder).replace_extension().generic_string());
    }
  }
  return {paths.begin(), paths.end()};
}

void Resources::FreeUnused() {
  // Starts at 1 only to enter the loop; the last pass frees nothing.
  size_t freed = 1;
  while (freed) {  // what was only used by something freed goes next
    freed = 0;
    for (auto& [type, cache] : caches_) {
      freed += std::erase_if(cache.loaded, [](const auto& entry) { return entry.second.IsOnlyOne(); });
    }
  }
}

}  // namespace velkor
