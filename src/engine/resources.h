#pragma once

#include "base/ref_counted.h"
#include "base/type_key.h"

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

/// The program's built-in files: textures, templates, sounds and so on, by type and by path without extension.
/// They stay loaded until `FreeUnused`.
class Resources {
 public:
  Resources();

  /// Files of folders added later replace those of the same name in earlier ones.
  void AddFolder(std::filesystem::path folder) { folders_.push_back(std::move(folder)); }
  /// How one type is loaded: usually from what `Read` returns. Null means that there is none.
  template <class T>
  void AddType(std::function<Shared<T>(std::string_view path)> load) {
    types_[KeyOf<T>()].load = std::move(load);
  }

  /// Null when there is none; also when it is broken, which is logged.
  template <class T>
  Shared<T> Load(std::string_view path) {
    return Shared<T>(static_cast<T*>(Load(KeyOf<T>(), path).Get()));
  }
  Shared<RefCounted> Load(TypeKey type, std::string_view path);

  /// The file with one of these extensions, the first that there is.
  std::optional<std::filesystem::path> FindFile(std::string_view path,
                                                std::initializer_list<std::string_view> extensions) const;
  /// Its content.
  std::optional<std::string> Read(std::string_view path, std::initializer_list<std::string_view> extensions) const;

  /// The paths of all files with that extension, sorted.
  std::vector<std::string> List(std::string_view extension) const;

  /// Frees what nobody but this cache holds any more.
  void FreeUnused();

 private:
  struct Type {
    std::function<Shared<RefCounted>(std::string_view path)> load;
    std::map<std::string, Shared<RefCounted>, std::less<>> loaded;
    std::vector<std::string> loading;
  };
  std::vector<std::filesystem::path> folders_;
  std::map<TypeKey, Type> types_;
};

}  // namespace velkor
