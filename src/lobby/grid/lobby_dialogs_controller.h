#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::sequencer {
class ActionStartedSignal;
class EventAction;
}  // namespace velkor::sequencer

namespace velkor::lobby {

class GridListViewController;
class ILobbyCollections;
class MomentumSnappingScroller;

/// Scrolls the list to a collection's card when that collection's book opens.
class LobbyDialogsController {
 public:
  INJECT(LobbyDialogsController(sequencer::ActionStartedSignal& started, const GridListViewController& list,
                                MomentumSnappingScroller& scroller, ILobbyCollections& collections));

 private:
  void CheckForCollectionBookDialog(const sequencer::EventAction& action);

  const GridListViewController& list_;
  MomentumSnappingScroller& scroller_;
  ILobbyCollections& collections_;
  Subscription started_;
};

}  // namespace velkor::lobby
