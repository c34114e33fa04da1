#pragma once

#include "games/core/spins/spin_event.h"
#include "games/slots/model/playfield/slots_playfield.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// One symbol's move.
struct SymbolTumbleUpdate {
  SymbolCoordinate from, to;
  std::optional<std::string> symbolId;  // of a new symbol; absent for one that falls and stays what it is
  bool operator==(const SymbolTumbleUpdate&) const = default;
};

struct TumbleUpdate {
  std::vector<SymbolCoordinate> symbolRemovals;
  std::vector<SymbolTumbleUpdate> symbolTumbleUpdates;  // falls, then refills
  std::vector<SymbolCoordinate> symbolTumbleRefills;    // where the refills start
};

/// One step of a cascade, as the reels present it.
struct Tumble {
  TumbleUpdate tumbleUpdate;
  std::vector<SymbolTumbleUpdate> paddingUpdates;  // the symbols next to the window follow by one row
  SlotsPlayfield preTumbleReels;
  std::optional<games::TumbleSummaryInfo> tumbleSummary;
};

}  // namespace velkor::slots
