#pragma once

#include "base/async/subscription.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "lobby/forward.h"

#include <cstdint>

namespace velkor::lobby {

/// `NewIndex` is raised on each card, the others on the lobby.
enum class LobbyEvents : uint8_t {
  ScrollStarted,
  SnapStarted,
  DampStarted,
  ScrollFinished,
  DampFinished,
  SnapFinished,
  NewIndex,
  SelectedCardChanged
};
ENUM_NAMES(LobbyEvents, ScrollStarted, SnapStarted, DampStarted, ScrollFinished, DampFinished, SnapFinished, NewIndex,
           SelectedCardChanged)

/// Turns the phases of scrolling and changes of the index into events for the documents' sequences.
class LobbyEventsController {
 public:
  /// The selected card is this many columns in from the leftmost visible one.
  static constexpr int kSelectedColumn = 2;

  INJECT(LobbyEventsController(sequencer::IEventExecutor& events, sequencer::ICommonEventParamsFactory& params,
                               GridListViewController& list, LobbyIndexModel& index,
                               const meta::CollectionDataModel& collections,
                               const meta::QuessaConsumablesModel& consumables));

  void Raise(LobbyEvents event);
  // `ratio` is the snap's distance in columns; very short snaps raise nothing.
  void SnapStarted(float ratio);
  /// Also plays the intro of the cards that have come into view.
  void SnapFinished(float ratio);

 private:
  void OnLobbyIndexChanged(int index);

  sequencer::IEventExecutor& events_;
  sequencer::ICommonEventParamsFactory& params_;
  GridListViewController& list_;
  const meta::CollectionDataModel& collections_;
  const meta::QuessaConsumablesModel& consumables_;
  Subscription indexChanged_;
};

}  // namespace velkor::lobby
