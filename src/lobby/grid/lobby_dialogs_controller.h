/*
 * Listens for started sequence actions and keeps at hand what it takes to find a collection's card
 * and scroll to it. The collaborators are held by reference, so they must outlive the controller.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "lobby/forward.h"

namespace velkor::lobby {

/// Scrolls the list to a collection's card when that collection's book opens.
class LobbyDialogsController {
 public:
  INJECT(LobbyDialogsController(sequencer::ActionStartedSignal& started, const GridListViewController& list,
                                MomentumSnappingScroller& scroller, meta::CollectionDataModel& collections,
                                const Source<NewLobbyConfig>& config));

 private:
  void CheckForCollectionBookDialog(const sequencer::EventAction& action);

  const GridListViewController& list_;
  MomentumSnappingScroller& scroller_;
  meta::CollectionDataModel& collections_;
  const Source<NewLobbyConfig>& config_;
  // Declared last, so it is destroyed first, while the members above still exist.
  Subscription started_;
};

}  // namespace velkor::lobby
