#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// While it exists, collects the keys that records read on this thread don't list, at any depth. For checkers: the
/// program itself ignores such keys.
///
///   UnknownKeys unknown;
///   Read<TransformParams>(json);
///   for (const UnknownKeys::Key& key : unknown.keys) …  // at "PositionProperty.TargetValu"
struct UnknownKeys {
  struct Key {
    std::string path;
    std::string message;  // names a similar key, if there is one
  };

  UnknownKeys();
  ~UnknownKeys();
  UnknownKeys(const UnknownKeys&) = delete;
  UnknownKeys& operator=(const UnknownKeys&) = delete;

  /// The innermost one on this thread; null when nobody collects.
  static UnknownKeys* Current();

  /// `known` are the keys that the record lists.
  void Add(std::string_view key, const std::vector<std::string_view>& known);

  std::vector<Key> keys;

 private:
  UnknownKeys* outer_;
};

}  // namespace velkor
