#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/playfield/slots_playfield.h"

#include <string>
#include <utility>

namespace velkor::slots {

/// Tells which symbol a cell has: from the latest spin, unless another playfield has been switched in. Names are empty
/// while the slot has never been played.
class PlayfieldModel {
 public:
  INJECT(PlayfieldModel(const LatestSpinSource& latestSpin)) : latestSpin_(latestSpin) {}

  /// False for a hidden row of the reels that the latest spin doesn't have. Asking for its name would throw.
  bool HasSymbol(SymbolCoordinate cell) const;
  /// After all features.
  const SlotsPlayfield& GetFinalPlayfield() const;
  std::string GetFinalVisibleSymbolName(SymbolCoordinate cell) const;
  /// As the reels landed.
  std::string GetLandingVisibleSymbolName(SymbolCoordinate cell) const;

  void SetPlayfield(SlotsPlayfield playfield) { current_ = std::move(playfield); }
  void SetPlayfieldToDefault() { current_ = {}; }

 private:
  const SlotsPlayfield& GetLandingPlayfield() const;

  const LatestSpinSource& latestSpin_;
  SlotsPlayfield current_;
};

/// Puts another playfield on the model and on the reels, if the reply has one.
class PlayfieldSwitcher {
 public:
  INJECT(PlayfieldSwitcher(const LatestSpinSource& latestSpin, PlayfieldModel& playfields,
                           const FreeSpinsModel& freeSpins, Lazy<ISlotSymbolLookup> reels))
      : latestSpin_(latestSpin), playfields_(playfields), freeSpins_(freeSpins), reels_(reels) {}

  void SwitchToTumbleRecovery();
  void SwitchToFreeSpinInitial();
  /// Leaves the reels as they are.
  void SwitchToDefault() { playfields_.SetPlayfieldToDefault(); }

 private:
  void SwitchTo(const SlotsPlayfield& playfield);

  const LatestSpinSource& latestSpin_;
  PlayfieldModel& playfields_;
  const FreeSpinsModel& freeSpins_;
  Lazy<ISlotSymbolLookup> reels_;
};

}  // namespace velkor::slots
