#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

#include <string_view>

/// What single events of the latest spin mean for a cell or a reel.
namespace velkor::slots {

/// Multipliers that lie on cells and apply to the lines through them.
class WinLineMultiplierModel {
 public:
  INJECT(WinLineMultiplierModel(const LatestSpinSource& latestSpin)) : latestSpin_(latestSpin) {}

  /// Null when the latest spin has none.
  const games::WinLineMultiplierSpinEventData* GetSpinEvent() const;
  static Decimal GetMultiplier(const games::WinLineMultiplier& value);
  /// 1 for a cell without a multiplier.
  Decimal GetSymbolMultiplier(SymbolCoordinate cell) const;

 private:
  const LatestSpinSource& latestSpin_;
};

/// A multiplier on all lines that scatter symbols triggered.
class ScatterWinMultiplierModel {
 public:
  INJECT(ScatterWinMultiplierModel(const LatestSpinSource& latestSpin)) : latestSpin_(latestSpin) {}

  /// Null when the latest spin has none.
  const games::ScatterWinMultiplierSpinEventData* GetSpinEvent() const;
  static Decimal GetMultiplier(const games::ScatterWinMultiplierSpinEventData& event);
  /// 1 for a cell that didn't trigger it.
  Decimal GetSymbolMultiplier(SymbolCoordinate cell) const;

 private:
  const LatestSpinSource& latestSpin_;
};

/// By how many symbols reels move after they have stopped.
class NudgingReelsModel {
 public:
  INJECT(NudgingReelsModel(const LatestSpinSource& latestSpin)) : latestSpin_(latestSpin) {}

  /// In the first nudge event with that id; an empty id matches any.
  int GetNudgeStepsOnReel(int reelIndex, std::string_view eventId) const;
  /// In all nudge events together.
  int GetAllNudgeStepsOnReel(int reelIndex) const;

 private:
  const LatestSpinSource& latestSpin_;
};

}  // namespace velkor::slots
