#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "games/core/award.h"
#include "games/core/spins/symbol_coordinate.h"
#include "meta/quests/quest_spin_event.h"

#include <optional>
#include <string>
#include <vector>

/// The features that the server triggered on a spin, one record for each kind. `ReelSpinEvents` holds and finds them.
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

/// `trigger` and `bonusId` name the bonus game.
struct BonusGameSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::BonusGame;
};

struct AccumulatorSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::Accumulator;
  int amount = 0;
};

struct FreeSpinSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::InstantBonusFreeSpin;
};

struct RandomSymbolSubstitutionSpinEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::RandomSymbol;
  SymbolEventGroups randomSymbolEvents;
};

struct TransfromSymbolEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::TransformSymbol;
  std::vector<SymbolEvent> transformSymbolEvents;  // only those with `orig` are overlays
};

struct ConnectSymbolsEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ConnectSymbol;
  SymbolEventGroups connectSymbolSubstitutions;
};

struct ExpandingSymbolsEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ExpandingSymbol;
  SymbolEventGroups expandingSymbolSubstitutions;
};

struct SymbolInteractionSpinEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::OverlayingReel;
  std::vector<SymbolEvent> symbolEvents;  // of all groups
};

struct StickySymbolSpinEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::StickySymbol;
  std::vector<std::vector<StickySymbolUpdateEvent>> stickySymbolEvents;
};

struct StickySymbolUpdateSpinEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::StickySymbolUpdate;
  std::vector<StickySymbolUpdateEvent> stickySymbolEvents;
};

struct NudgingReel {
  int reel = 0;
  int steps = 0;
};

struct NudgingReelsSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::NudgingReel;
  std::vector<NudgingReel> nudgingReels;
};

struct SymbolTumble {
  SymbolCoordinate from, to;
};

struct SymbolRefill {
  SymbolCoordinate pos;
  int target = 0;  // the new symbol, as an index into the reply's symbol mapping
};

struct TumbleSummaryInfo {
  Decimal amountWonInTumbles;
  int totalTumbles = 0;
};

/// One step of a cascade.
struct TumbleEvent {
  std::vector<std::vector<int>> reels;  // before the step
  std::vector<SymbolCoordinate> symbolRemovals;
  std::vector<SymbolTumble> symbolTumbles;
  std::vector<SymbolRefill> symbolRefills;
  std::optional<TumbleSummaryInfo> tumbleSummary;
};

struct TumblingReelSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::TumblingReel;
  TumbleEvent tumbleEvent;

  /// Carries only the summary of the whole cascade.
  bool IsSummary() const { return eventId == "TumbleSummary"; }
};

struct WinLineMultiplierSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::WinLineMultiplier;
  struct SingleValue {
    std::vector<Choice> selectedChoices;
    SymbolCoordinate location;
  };
  std::vector<SingleValue> values;
};

struct ScatterWinMultiplierSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ScatterTriggeredAllWinLinesMultiplier;
  std::vector<Choice> selectedChoices;
  std::vector<SymbolCoordinate> triggerLocations;
};

struct ProgressiveWinSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ProgressiveWin;
  struct SingleValue {
    bool jackpotWon = false;
    std::optional<Decimal> amountWon;
    std::string poolId;
    bool isSubSymbol = false;
    std::vector<SymbolEvent> symbolPositions;  // sorted by cell
  };
  std::vector<SingleValue> progressiveWins;
  bool isLegacyEvent = false;
};

struct QuestSpinEventData : SpinEventData, meta::QuestSpinEvent {
  static constexpr SpinEventType kType = SpinEventType::Quest;
  std::vector<std::optional<SymbolCoordinate>> deltaPositions;  // one for each delta
};

struct VelkorCounterEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::VelkorCounter;
  struct TriggerValue {
    std::optional<std::vector<std::vector<int>>> positions;  // [reel, row]; a shorter entry names no cell
    std::vector<std::string> velkorCounterIds;               // by position; may be shorter
  };
  struct SingleValue {
    std::string eventId, id;
    Decimal counterDeltaValue;
    std::optional<TriggerValue> trigger;
  };
  std::vector<SingleValue> velkorCounterValues;
};

struct ReelStripSwapperEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ReelStripSwapper;
  struct StripValue {
    int reelId = 0;
    std::string stripId;
  };
  struct SingleValue {
    std::string eventId;
    std::vector<StripValue> strips;
  };
  std::vector<SingleValue> reelStripSwapperValues;
};

}  // namespace velkor::games
