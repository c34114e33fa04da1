/*
 * Turns the free-spin sets of a reply into states and moves them through three lists: staged,
 * current and previous. Staging leaves the current sets alone, so a running spin still sees its
 * own. `UpdateState` then makes the staged sets current and the current ones previous. The mode id
 * and the frozen reels are read from the first current set.
 */
#include "games/slots/model/free_spins_model.h"

#include "base/containers/collections.h"
#include "games/slots/model/latest_slots_spin.h"

#include <algorithm>

namespace velkor::slots {

FreeSpinState& FreeSpinsModel::EditCurrentState() { return current_.empty() ? discarded_ = {} : current_.front(); }

void FreeSpinsModel::SetNewFreeSpinStates(const LatestSlotsSpin& latestSpin) {
  States states;
  for (const FreeSpinStateInfo& info : latestSpin.freeSpinStates) {
    FreeSpinState& state = states.emplace_back();
    state.isFreeSpinMode = true;
    state.freeSpinId = info.freeSpinId;
    state.originalFreeSpins = info.originalTotalFreeSpins;
    state.freeSpinsRemaining = info.numRemainingFreeSpins;
    // The server counts a spin as played only when its cascade has ended.
    state.freeSpinsRemainingView = info.numRemainingFreeSpins - (latestSpin.tumbleState.isTumbling ? 1 : 0);
    // With 10 original and 7 remaining spins this is round 3; a finished set keeps 0.
    if (!state.IsFinished()) state.freeSpinRound = info.originalTotalFreeSpins - info.numRemainingFreeSpins;
    state.freeSpinsTotalWin = info.amountWonInBatchSoFar;
    state.freeSpinsTotalWinWithSubGames = info.amountWonInBatchSoFarWithSubGames;
    state.requiredWagers = info.requiredWagers;
    state.frozenReels = info.frozenReels;
    if (!info.initialReels.empty()) {
      state.initialReels =
          playfields_.GetPlayfield(info.initialReels, latestSpin.symbolMapping, latestSpin.paddingLengths);
    }
    // Needs `current_` as it was before `UpdateState`: a running set of 10 that comes back with 15
    // has 5 retriggered.
    const auto running = std::ranges::find(current_, state.freeSpinId, &FreeSpinState::freeSpinId);
    if (running != current_.end() && running->originalFreeSpins != 0) {
      state.retriggeredFreeSpins = state.originalFreeSpins - running->originalFreeSpins;
    }
  }
  new_ = std::move(states);
}

void FreeSpinsModel::UpdateState() {
  if (!new_) return;
  previous_ = std::exchange(current_, *std::move(new_));
  // Moving out of an optional leaves it engaged, so without the reset the next call would install
  // moved-from sets.
  new_.reset();
}

// The caller decides when the first set is done. An entry with the same id is overwritten rather
// than duplicated.
void FreeSpinsModel::MoveFinishedStateToPrevious() {
  if (current_.empty()) return;
  const auto same = std::ranges::find(previous_, current_.front().freeSpinId, &FreeSpinState::freeSpinId);
  (same == previous_.end() ? previous_.emplace_back() : *same) = std::move(current_.front());
  current_.erase(current_.begin());
}

void FreeSpinsModel::StopFreeSpinMode() {
  for (FreeSpinState& state : current_) state.isFreeSpinMode = false;
}

std::string FreeSpinsModel::GetSpinModeId() const {
  const FreeSpinState& state = CurrentState();
  if (!state.NextSpinIsFree()) return std::string(GetDefaultSpinMode());
  return state.freeSpinId.empty() ? "FreeSpin" : state.freeSpinId;
}

bool FreeSpinsModel::IsReelFrozen(int reelIndex) const { return Contains(CurrentState().frozenReels, reelIndex); }

}  // namespace velkor::slots
