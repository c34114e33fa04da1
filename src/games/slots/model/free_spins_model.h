#pragma once

#include "base/decimal.h"
#include "games/forward.h"
#include "games/slots/model/playfield/slots_playfield_factory.h"

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// One set of free spins.
struct FreeSpinState {
  std::string freeSpinId;  // also its mode; empty for plain free spins
  int originalFreeSpins = 0;
  int retriggeredFreeSpins = 0;    // added by the reply that made this state
  int freeSpinsRemaining = 0;      // as the server counts
  int freeSpinsRemainingView = 0;  // as the screen shows: one less as soon as a spin starts
  int freeSpinRound = 0;
  Decimal freeSpinsTotalWin, freeSpinsTotalWinWithSubGames;
  Decimal requiredWagers;  // the bet multiplier that the set is played at
  bool isFreeSpinMode = false;
  bool hasViewStarted = false;
  std::vector<int> frozenReels;
  SlotsPlayfield initialReels;

  bool IsFinished() const { return freeSpinsRemaining < 1; }
  bool NextSpinIsFree() const { return isFreeSpinMode && !IsFinished(); }
};

/// The sets of free spins as a stack whose first entry is the active one. A reply's sets are staged when it arrives and
/// become current when its spin ends, so during a spin `CurrentState` is the set that it is played in.
///
/// Where there is no such set, the accessors give an empty state, which is not in free-spin mode.
class FreeSpinsModel {
 public:
  using States = std::vector<FreeSpinState>;

  INJECT(FreeSpinsModel(const Source<BasicSlotsConfig>& config)) : playfields_(config) {}

  const States& PreviousStates() const { return previous_; }
  const States& CurrentStates() const { return current_; }
  const std::optional<States>& NewStates() const { return new_; }
  const FreeSpinState& PreviousState() const { return At(previous_, 0); }
  const FreeSpinState& CurrentState() const { return At(current_, 0); }
  /// Changes to the empty state are dropped.
  FreeSpinState& EditCurrentState();
  const FreeSpinState& NewState() const { return new_ ? At(*new_, 0) : empty_; }
  /// The set that continues when the current one is finished.
  const FreeSpinState& NextState() const { return At(current_, 1); }

  /// Stages the sets of a reply.
  void SetNewFreeSpinStates(const LatestSlotsSpin& latestSpin);
  /// Makes the staged sets current, if there are any.
  void UpdateState();
  void MoveFinishedStateToPrevious();
  void StopFreeSpinMode();

  static std::string_view GetDefaultSpinMode() { return "Normal"; }
  static std::string_view GetInitSpinMode() { return "Init"; }
  /// Selects reel strips and symbol maps: "Normal", or for a free spin its set's id or "FreeSpin".
  std::string GetSpinModeId() const;
  bool IsReelFrozen(int reelIndex) const;

  // Kept by the free-spins controller.
  int totalFreeSpinsCount = 0;
  bool isFreeSpinRecovery = false;  // the slot was entered in the middle of free spins

 private:
  const FreeSpinState& At(const States& states, size_t index) const {
    return index < states.size() ? states[index] : empty_;
  }

  SlotsPlayfieldFactory playfields_;
  States previous_, current_;
  std::optional<States> new_;
  const FreeSpinState empty_{};
  FreeSpinState discarded_;
};

}  // namespace velkor::slots
