#pragma once

#include "base/json/json.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/slots/model/reply_records.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// What the replies to a spin, a tumble and a state request have in common.
struct BasicSlotsResponse {
  static constexpr int kSuccess = 1;

  std::optional<network::CommonResponseBlock> common;
  int resultCode = 0;

  std::vector<std::vector<int>> reelsBySymbolIndex;  // each reel from the top of its padding
  std::vector<std::string> symbolsMapping;
  std::vector<int> paddingLengths;

  int freeSpinAccumulatorSymbols = 0;
  std::optional<FreeSpinStateInfo> freeSpinState;  // counts only without the list
  std::optional<std::vector<FreeSpinStateInfo>> freeSpinStates;
  std::optional<TumbleStateInfo> tumblingReelState;
  StickySymbolStateInfo stickySymbolState;
  std::optional<VelkorCounterStates> velkorCounterStates;
  VelkorCounterStatesByBet velkorCounterStatesByBet;
  std::string bonusGame, bonusId;   // the trigger and the id of a bonus game that is to be played
  Json progressivePools, questsV2;  // read by their features

  /// Throws unless the server reports success.
  void CheckResultCode() const;
};

struct BasicSlotsSpin : BasicSlotsResponse {
  // Parallel lists, one entry for each winning line. Bit r of a mask says that reel r takes part.
  std::vector<int> paylines, paylineMasks, paylineMultipliers;
  std::vector<Decimal> paylineWins;

  std::vector<WaysWin> waysWins, adjacentWins, tumbleWins;
  std::vector<ScatterPayInfo> scatterPayWins;
  games::ReelSpinEvents reelSpinEvents;
};
void Describe(Fields& f, BasicSlotsSpin& r);

/// One step of a cascade: a spin whose events come under "ReelTumbleEvents".
struct BasicSlotsTumble : BasicSlotsSpin {};
void Describe(Fields& f, BasicSlotsTumble& r);

/// Where the player left the slot. Its reels are those of the last spin; a slot that was never played has none.
struct BasicSlotsState : BasicSlotsResponse {
  std::optional<int> costToPlay;  // absent: the number of paylines
  std::optional<std::vector<Decimal>> validBetMultipliers;
  std::vector<Decimal> validPaylineWagers;  // count only without `validBetMultipliers`
};
void Describe(Fields& f, BasicSlotsState& r);

}  // namespace velkor::slots
