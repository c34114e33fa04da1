#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/i_bet_model.h"
#include "games/forward.h"
#include "games/slots/model/win_rule.h"

#include <vector>

namespace velkor::slots {

/// Reads what a spin may cost from a slot's state. Throws when the state allows no sensible bet.
class ValidBettingTiersFactory {
 public:
  INJECT(ValidBettingTiersFactory(const Source<BasicSlotsConfig>& config, const WinRule& rule,
                                  const player::UnlockablesManager& unlockables))
      : config_(config), rule_(rule), unlockables_(unlockables) {}

  /// The tiers of the global table whose multiplier the state accepts, by tier number; never empty. When the table has
  /// none of them, as in an offline slot without documents, the state's multipliers are numbered from 0.
  std::vector<games::ValidBettingTier> GetValidBettingTiers(const BasicSlotsState& state) const;
  /// The state's, or else the number of paylines.
  int GetCostToPlay(const BasicSlotsState& state) const;

 private:
  const Source<BasicSlotsConfig>& config_;
  const WinRule& rule_;
  const player::UnlockablesManager& unlockables_;
};

}  // namespace velkor::slots
