#pragma once

#include "base/inject.h"
#include "base/task_loop.h"

#include <vector>

namespace velkor {
class ILoadable;
}

namespace velkor::startup {

/// Loads the services that the whole program shares, all at the same time.
class RootContextLoader {
 public:
  INJECT(RootContextLoader(Services& services, CoroutineRunner& runner)) : services_(services), runner_(runner) {}

  /// Throws when one of them fails.
  Task<> CoLoad();

 private:
  std::vector<ILoadable*> FindServices() const;

  Services& services_;
  CoroutineRunner& runner_;
};

}  // namespace velkor::startup
