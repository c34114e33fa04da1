#pragma once

#include "base/ref_counted.h"
#include "base/reflect/type_key.h"

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// A text that is a resource.
struct TextAsset final : RefCounted {
  explicit TextAsset(std::string text) : text(std::move(text)) {}
  const std::string text;
};

/// Files to use: textures, templates, sounds and so on, by type and by path without extension. They stay loaded until
/// `FreeUnused`. Most are the program's own; each asset bundle has `Resources` of its own.
class Resources {
 public:
  /// Loads one from the files of `from`, where it also finds what that one refers to. Null means that there is none.
  template <class T>
  using Loader = std::function<Shared<T>(Resources& from, std::string_view path)>;
  using ReadBundleFile = std::function<std::optional<std::string>(std::string_view file)>;
  using LookElsewhere = std::function<Shared<RefCounted>(TypeKey type, std::string_view path)>;

  /// The program's.
  Resources();
  /// A bundle's. What it lacks is looked for elsewhere.
  Resources(Resources& program, ReadBundleFile read, LookElsewhere elsewhere);

  /// Files of folders added later replace those of the same name in earlier ones.
  void AddFolder(std::filesystem::path folder) { folders_.push_back(std::move(folder)); }
  /// For the program's and all bundles'.
  template <class T>
  void AddType(Loader<T> load) {
    loaders_[KeyOf<T>()] = std::move(load);
  }

  /// Null when there is none; also when it is broken, which is logged.
  template <class T>
  Shared<T> Load(std::string_view path) {
    return Shared<T>(static_cast<T*>(Load(KeyOf<T>(), path).Get()));
  }
  Shared<RefCounted> Load(TypeKey type, std::string_view path);
  /// Without looking elsewhere.
  Shared<RefCounted> LoadOwn(TypeKey type, std::string_view path);

  /// The file with one of these extensions, the first that there is. Only the program's are files on the disk.
  std::optional<std::filesystem::path> FindFile(std::string_view path,
                                                std::initializer_list<std::string_view> extensions) const;
  /// Its content.
  std::optional<std::string> Read(std::string_view path, std::initializer_list<std::string_view> extensions) const;

  /// The paths of all the program's files with that extension, sorted.
  std::vector<std::string> List(std::string_view extension) const;

  /// Frees what nobody but this cache holds any more.
  void FreeUnused();

 private:
  struct Cache {
    std::map<std::string, Shared<RefCounted>, std::less<>> loaded;
    std::vector<std::string> loading;
  };
  std::map<TypeKey, Loader<RefCounted>> loaders_;
  std::map<TypeKey, Cache> caches_;
  std::vector<std::filesystem::path> folders_;
  // Of a bundle:
  Resources* program_ = nullptr;
  ReadBundleFile readBundleFile_;
  LookElsewhere lookElsewhere_;
};

}  // namespace velkor
