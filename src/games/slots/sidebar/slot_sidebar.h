#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"

namespace velkor {
class FeatureRegistry;
}

namespace velkor::slots {

class GameSidebarController;
class TextIconAccumulator;

/// Puts a slot's accumulators on its side bar, and keeps them up to date with the server's replies.
class SlotSidebar {
 public:
  INJECT(SlotSidebar(Services& services, GameSidebarController& items)) : services_(services), items_(items) {}

  Task<> CoBuild();
  /// Null in a slot without one.
  TextIconAccumulator* FreeSpinAccumulator() const;

 private:
  void SetUpLoyalty();
  void UpdateAccumulatedFreeSpin() const;

  Services& services_;
  GameSidebarController& items_;
  Subscriptions subscriptions_;
};

void AddSidebarComponents(FeatureRegistry& features);

}  // namespace velkor::slots
