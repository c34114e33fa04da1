#pragma once

#include "ui/navigation/i_view_manager.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// Something that covers the screen while it changes. It must live until it has reported its completion.
class ITransition {
 public:
  using Callbacks = IViewManager::LoaderCallbacks;
  virtual ~ITransition() = default;
  virtual void StartTransition(Callbacks callbacks) = 0;
  virtual void EndTransition() = 0;
  virtual std::vector<std::string> GetActiveBundleDependencies() const { return {}; }
};

}  // namespace velkor::ui
