#pragma once

#include "framework/context.h"

namespace velkor {

/// For a context that has nothing to do between binding and initialisation.
struct NoPostBinder final : IContextPostBinder {
  void PostBindings() override {}
};

}  // namespace velkor
