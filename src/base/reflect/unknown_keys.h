#pragma once

#include <string>
#include <vector>

namespace velkor {

/// While it exists, collects the keys that records read on this thread don't list, at any depth. For checkers: the
/// program itself ignores such keys.
///
///   UnknownKeys unknown;
///   Read<TransformParams>(json);
///   for (const std::string& path : unknown.paths) …  // "PositionProperty.TargetValu"
struct UnknownKeys {
  UnknownKeys();
  ~UnknownKeys();
  UnknownKeys(const UnknownKeys&) = delete;
  UnknownKeys& operator=(const UnknownKeys&) = delete;

  /// The innermost one on this thread; null when nobody collects.
  static UnknownKeys* Current();

  std::vector<std::string> paths;

 private:
  UnknownKeys* outer_;
};

}  // namespace velkor
