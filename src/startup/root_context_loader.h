#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "startup/forward.h"

namespace velkor::startup {

/// Loads the services that the whole program shares, all at the same time.
class RootContextLoader {
 public:
  using Dependencies = Uses<FeatureRegistry>;

  INJECT(RootContextLoader(Dependencies services, CoroutineRunner& runner)) : services_(services), runner_(runner) {}

  /// Throws when one of them fails.
  Task<> CoLoad();

 private:
  Dependencies services_;
  CoroutineRunner& runner_;
};

}  // namespace velkor::startup
