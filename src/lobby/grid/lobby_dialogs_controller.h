#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::meta {
class CollectionDataModel;
}
namespace velkor::sequencer {
class ActionStartedSignal;
class EventAction;
}  // namespace velkor::sequencer

namespace velkor::lobby {

class GridListViewController;
class MomentumSnappingScroller;

/// Scrolls the list to a collection's card when that collection's book opens.
class LobbyDialogsController {
 public:
  INJECT(LobbyDialogsController(sequencer::ActionStartedSignal& started, const GridListViewController& list,
                                MomentumSnappingScroller& scroller, meta::CollectionDataModel& collections));

 private:
  void CheckForCollectionBookDialog(const sequencer::EventAction& action);

  const GridListViewController& list_;
  MomentumSnappingScroller& scroller_;
  meta::CollectionDataModel& collections_;
  Subscription started_;
};

}  // namespace velkor::lobby
