#pragma once

#include "base/async/started_task.h"
#include "games/forward.h"

namespace velkor::bonus {

struct BonusGameChoice;

/// The progressive jackpots in a bonus game's context. The default bodies are a game without any.
class IBonusGameJackpots {
 public:
  virtual ~IBonusGameJackpots() = default;

  /// Builds the counters.
  virtual TaskHandle Init() { return {}; }
  /// Whether this number of the global table of betting tiers qualifies for a pool.
  virtual bool IsProgressiveOn(int /*bettingTier*/) const { return false; }
  /// The "ProgressivePools" of an advance's reply; may be missing.
  virtual void UpdateProgressiveState(const Json& /*pools*/) {}

  /// After a choice was shown: celebrates and claims its award if that is a jackpot.
  virtual TaskHandle Celebrate(const BonusGameChoice&) { return {}; }
  virtual void OnPostWinCelebration(const BonusGameChoice&) {}
  /// After the closing advance: the wins among the context's `ISource<games::ReelSpinEvents>`.
  virtual TaskHandle Celebrate() { return {}; }
  virtual void OnPostWinCelebration() {}

  virtual TaskHandle Outro() { return {}; }
  /// Stops listening for other players' wins.
  virtual void CleanUpListener() {}
  virtual void CleanUp() {}
};

}  // namespace velkor::bonus
