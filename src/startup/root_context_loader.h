#pragma once

#include "base/inject.h"
#include "base/task_loop.h"

#include <exception>
#include <string>
#include <vector>

namespace velkor {
class ILoadable;
}

namespace velkor::startup {

/// Loads the services that the whole program shares, all at the same time.
class RootContextLoader {
 public:
  INJECT(RootContextLoader(Services& services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  /// Throws when one of them fails.
  Task<> CoLoad();

 private:
  std::vector<ILoadable*> FindServices() const;
  Task<> CoLoadOne(ILoadable& service, std::exception_ptr& error) const;

  Services& services_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
