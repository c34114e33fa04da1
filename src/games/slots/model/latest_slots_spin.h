#pragma once

#include "base/json/json.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/slots/model/playfield/slots_playfield.h"
#include "games/slots/model/playfield/winning_combination.h"
#include "games/slots/model/reply_records.h"
#include "network/models/common_response.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::slots {

/// The state of a cascade after a reply.
struct TumbleState {
  bool isTumbling = false;  // another step follows
  int cumulativeTumble = 0, cumulativeMultiplier = 0;
  Decimal amountWonInTumblesSoFar;
  SlotsPlayfield recoveryPlayfield;
};

/// A successful spin, tumble or state reply as the slot reads it. It has been validated: its cells lie on the
/// playfield, and its symbol indices within `symbolMapping`.
struct LatestSlotsSpin : SlotsWin {
  SlotsPlayfield finalPlayfield;    // after all features
  SlotsPlayfield landingPlayfield;  // what the reels stop on
  std::vector<std::string> symbolMapping;
  std::vector<int> paddingLengths;  // the server's
  std::vector<int> reelLengths;     // visible rows

  std::vector<ScatterPayInfo> scatterPayWins;
  Decimal tumbleWinAmount;  // not part of `totalWinnings`
  games::ReelSpinEvents reelSpinEvents;

  int freeSpinAccumulatorSymbols = 0;
  std::vector<FreeSpinStateInfo> freeSpinStates;
  StickySymbolStateInfo stickySymbolState;
  TumbleState tumbleState;
  std::optional<VelkorCounterStates> velkorCounterStates;
  VelkorCounterStatesByBet velkorCounterStatesByBet;  // empty when all bets share them
  std::string bonusGame;

  std::optional<network::CommonResponseBlock> common;
  Json progressivePools, questData;  // read by their features
};

/// Holds the latest spin of a slot. Before the first reply that is an empty one with invalid playfields.
class LatestSpinSource {
 public:
  /// Valid until the next reply is published; use `Share` across a wait.
  const LatestSlotsSpin& Get() const { return *spin_; }
  LatestSlotsSpin& Edit() { return *spin_; }
  std::shared_ptr<const LatestSlotsSpin> Share() const { return spin_; }
  const games::ReelSpinEvents& Events() const { return spin_->reelSpinEvents; }

  void Set(LatestSlotsSpin spin) { spin_ = std::make_shared<LatestSlotsSpin>(std::move(spin)); }

 private:
  std::shared_ptr<LatestSlotsSpin> spin_ = std::make_shared<LatestSlotsSpin>();
};

}  // namespace velkor::slots
