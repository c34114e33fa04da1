/*
 * Defines one plain record for each kind of spin event and the variant that can hold any one of
 * them. The JSON readers fill the records; lookups later find them through `kType` and cast to the
 * matching record. That cast is only right while each `kType` belongs to a single record, so a new
 * record needs its own value, `SpinEventData` as a base and a place in the variant. Records based
 * on `SymbolOverlaySpinEventData` hold their cells twice: in full in their own member, and
 * flattened in `symbolOverlays`.
 */
#pragma once

#include "base/decimal.h"
#include "games/core/award.h"
#include "games/core/spins/spin_event.h"
#include "meta/quests/quest_spin_event.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

/// The features that the server triggered on a spin, one record for each kind. `ReelSpinEvents` holds and finds them;
/// only who reads a record needs this header.
namespace velkor::games {

/// `trigger` and `bonusId` name the bonus game.
struct BonusGameSpinEventData : SpinEventData {
  // Stays the same for all server names that lead here, such as "Game" and "RacingBonus".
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
  // Keeps the server's grouping, which the flattened overlays no longer show.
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
  // Differs from the record's name: look these events up as `OverlayingReel`.
  static constexpr SpinEventType kType = SpinEventType::OverlayingReel;
  std::vector<SymbolEvent> symbolEvents;  // of all groups
};

struct StickySymbolSpinEventData : SymbolOverlaySpinEventData {
  static constexpr SpinEventType kType = SpinEventType::StickySymbol;
  // Grouped, whereas the update event below has a flat list of the same cells. Code that handles
  // both can use `symbolOverlays`, which is flat in either case.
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
  // Indexes the mapping, so it can't be compared with a symbol from another reply without
  // resolving it first.
  int target = 0;  // the new symbol, as an index into the reply's symbol mapping
};

/// One step of a cascade.
struct TumbleEvent {
  std::vector<std::vector<int>> reels;  // before the step
  std::vector<SymbolCoordinate> symbolRemovals;
  std::vector<SymbolTumble> symbolTumbles;
  std::vector<SymbolRefill> symbolRefills;
  // Empty when the payload has none, which is different from a summary whose amount is zero.
  std::optional<TumbleSummaryInfo> tumbleSummary;
};

struct TumblingReelSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::TumblingReel;
  TumbleEvent tumbleEvent;

  /// Carries only the summary of the whole cascade.
  bool IsSummary() const { return eventId == "TumbleSummary"; }
};

struct WinLineMultiplier {
  // Already resolved from the payload's indices, so the choices that weren't selected are not
  // available here.
  std::vector<Choice> selectedChoices;
  SymbolCoordinate location;
};

struct WinLineMultiplierSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::WinLineMultiplier;
  std::vector<WinLineMultiplier> values;
};

struct ScatterWinMultiplierSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ScatterTriggeredAllWinLinesMultiplier;
  std::vector<Choice> selectedChoices;
  // Each cell is built from the first and last number of its entry, as for the win line
  // multipliers.
  std::vector<SymbolCoordinate> triggerLocations;
};

struct ProgressiveWinSpinEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::ProgressiveWin;
  struct SingleValue {
    bool jackpotWon = false;
    // Empty means that no amount was given; it must be checked before use, even when `jackpotWon`
    // is true.
    std::optional<Decimal> amountWon;
    std::string poolId;
    bool isSubSymbol = false;
    std::vector<SymbolEvent> symbolPositions;  // sorted by cell
  };
  // Has one entry for the legacy form and may have several for the newer one. It is empty when the
  // payload was missing.
  std::vector<SingleValue> progressiveWins;
  // Tells which form the event came in, so that a win sent in both can be reduced to one.
  bool isLegacyEvent = false;
};

// Combines two bases: the first has what lookups need, the second the quest's own data. One reply
// can hold several of these, so use `GetAll` to see every quest.
struct QuestSpinEventData : SpinEventData, meta::QuestSpinEvent {
  static constexpr SpinEventType kType = SpinEventType::Quest;
  // Runs parallel to `deltas` of the quest base: entry 1 is the cell of delta 1, or empty if that
  // delta has none. Whoever adds or removes a delta has to do the same here.
  std::vector<std::optional<SymbolCoordinate>> deltaPositions;  // one for each delta
};

struct VelkorCounterEventData : SpinEventData {
  static constexpr SpinEventType kType = SpinEventType::VelkorCounter;
  struct TriggerValue {
    std::optional<std::vector<std::vector<int>>> positions;  // [reel, row]; a shorter entry names no cell
    // With positions [[0, 1], [2, 2]] and a single id, the id belongs to reel 0, row 1, and the
    // second position has none, so check the size before indexing.
    std::vector<std::string> velkorCounterIds;               // by position; may be shorter
  };
  struct SingleValue {
    // This `eventId` belongs to the single value. `Find` compares the inherited one of the whole
    // event, so selecting a value takes a loop over `velkorCounterValues`.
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
    // Belongs to this value alone, as with the counters, and isn't what `Find` compares.
    std::string eventId;
    std::vector<StripValue> strips;
  };
  std::vector<SingleValue> reelStripSwapperValues;
};

/// An event of any kind.
struct SpinEvent
    : std::variant<BonusGameSpinEventData, AccumulatorSpinEventData, FreeSpinSpinEventData,
                   RandomSymbolSubstitutionSpinEventData, TransfromSymbolEventData, ConnectSymbolsEventData,
                   ExpandingSymbolsEventData, SymbolInteractionSpinEventData, StickySymbolSpinEventData,
                   StickySymbolUpdateSpinEventData, NudgingReelsSpinEventData, TumblingReelSpinEventData,
                   WinLineMultiplierSpinEventData, ScatterWinMultiplierSpinEventData, ProgressiveWinSpinEventData,
                   QuestSpinEventData, VelkorCounterEventData, ReelStripSwapperEventData> {
  using variant::variant;
};
/// What every event has.
const SpinEventData& GetData(const SpinEvent& event);

}  // namespace velkor::games
