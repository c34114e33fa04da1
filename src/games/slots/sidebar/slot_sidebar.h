#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

namespace velkor::slots {

class TextIconAccumulator;

/// Puts a slot's accumulators on its side bar, and keeps them up to date with the server's replies.
class SlotSidebar {
 public:
  using Dependencies =
      Uses<BasicSlotsModel, config::ConfigsMap, EventManager, config::IAssetBundleLoader, LatestSpinSource,
           player::PlayerProgressManager, SlotHooks, SlotOptions, Source<BasicSlotsConfig>>;

  INJECT(SlotSidebar(Dependencies services, GameSidebarController& items)) : services_(services), items_(items) {}

  Task<> CoBuild();
  /// Null in a slot without one.
  TextIconAccumulator* FreeSpinAccumulator() const;

 private:
  void SetUpLoyalty();
  void UpdateAccumulatedFreeSpin() const;

  Dependencies services_;
  GameSidebarController& items_;
  Subscriptions subscriptions_;
};

void AddSidebarComponents(FeatureRegistry& features);

}  // namespace velkor::slots
