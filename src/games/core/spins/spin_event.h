#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "games/core/spins/symbol_coordinate.h"
#include "games/forward.h"

#include <optional>
#include <string>
#include <vector>

/// What the features that the server triggered on a spin have in common. `spin_event_data.h` has a record for each
/// kind.
namespace velkor::games {

enum class SpinEventType {
  Unknown,
  Accumulator,
  BonusGame,
  InstantBonusFreeSpin,
  RandomSymbol,
  WinLineMultiplier,
  ScatterTriggeredAllWinLinesMultiplier,
  ProgressiveWin,
  Quest,
  StickySymbol,
  StickySymbolUpdate,
  TransformSymbol,
  ExpandingSymbol,
  ConnectSymbol,
  NudgingReel,
  OverlayingReel,
  TumblingReel,
  VelkorCounter,
  ReelStripSwapper,
};
ENUM_NAMES(SpinEventType, Unknown, Accumulator, BonusGame, InstantBonusFreeSpin, RandomSymbol, WinLineMultiplier,
           ScatterTriggeredAllWinLinesMultiplier, ProgressiveWin, Quest, StickySymbol, StickySymbolUpdate,
           TransformSymbol, ExpandingSymbol, ConnectSymbol, NudgingReel, OverlayingReel, TumblingReel, VelkorCounter,
           ReelStripSwapper)

struct SpinEventData {
  SpinEventType eventType = SpinEventType::Unknown;
  std::string eventId;  // feature definitions select events by it; only payloads that are objects have one
  std::string trigger;  // the server's type name; several names share one event type
  std::string bonusId;
};

/// A cell whose symbol a feature put there.
struct SymbolOverlay {
  SymbolCoordinate pos;
  std::optional<int> orig;  // the symbol that the reel landed on, as an index into the reply's symbol mapping
};
void Describe(Fields& f, SymbolOverlay& o);
using StickySymbolUpdateEvent = SymbolOverlay;

/// One symbol becomes another on the reel strips. Both are indices into the reply's symbol mapping.
struct TransformSymbolSubstitution {
  int from = 0, to = 0;
};

struct SymbolEvent : SymbolOverlay {
  std::string key;
  int value = 0;
  int id = 0;
  std::string action;
  std::vector<TransformSymbolSubstitution> transformSymbolSubstitutions;
};
using SymbolEventGroups = std::vector<std::vector<SymbolEvent>>;

/// Base of the events that change symbols after the reels have landed.
struct SymbolOverlaySpinEventData : SpinEventData {
  std::vector<SymbolOverlay> symbolOverlays;  // in payload order

  bool ContainsOrig() const { return OrigEventsCount() > 0; }
  int OrigEventsCount() const;
};

struct TumbleSummaryInfo {
  Decimal amountWonInTumbles;
  int totalTumbles = 0;
};

}  // namespace velkor::games
