#pragma once

#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <memory>

namespace velkor::slots {

using ReelViewFactory = Factory<ReelView(std::unique_ptr<SlotSymbolViews>)>;
using SlotSymbolViewsFactory = Factory<SlotSymbolViews(int, Ref<GameObject>)>;

/// Builds one reel: its object, its column, and a view of the kind that the slot binds.
class SlotsReelFactory {
 public:
  INJECT(SlotsReelFactory(const SlotsSymbolFactory& symbolFactory, SlotSymbolViewsFactory& makeColumn,
                          ReelViewFactory& makeReel, const ReelStripsModel& strips, ReelStripSwapper& swapper))
      : symbolFactory_(symbolFactory),
        makeColumn_(makeColumn),
        makeReel_(makeReel),
        strips_(strips),
        swapper_(swapper) {}

  /// Throws while the symbols aren't loaded, and for a reel without a strip.
  std::unique_ptr<ReelView> BuildReel(GameObject& rootObject, int reelIndex) const;

 private:
  const SlotsSymbolFactory& symbolFactory_;
  SlotSymbolViewsFactory& makeColumn_;
  ReelViewFactory& makeReel_;
  const ReelStripsModel& strips_;
  ReelStripSwapper& swapper_;
};

}  // namespace velkor::slots
