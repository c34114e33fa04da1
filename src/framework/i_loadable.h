#pragma once

#include "base/async/task.h"

namespace velkor {

/// A service that has data to load at the start, and again at each restart.
class ILoadable {
 public:
  virtual ~ILoadable() = default;
  virtual Task<> CoLoad() = 0;
  /// When all of them have loaded.
  virtual void PostLoad() {}
};

}  // namespace velkor
