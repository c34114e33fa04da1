#pragma once

#include "base/async/task.h"
#include "base/decimal.h"
#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

#include <vector>

namespace velkor::slots {

struct InitialBetSettingConfig {
  Decimal balanceGreaterThan, betAsRatioOfBalance;
};
void Describe(Fields& f, InitialBetSettingConfig& c);

/// The document "InitialBet".
struct DefaultBetConfig {
  std::vector<InitialBetSettingConfig> initialBetSettings;
};
void Describe(Fields& f, DefaultBetConfig& c);

/// Chooses the bet that a slot opens with: that of the last slot played, or else one that suits the balance.
class InitialBetCalculator {
 public:
  INJECT(InitialBetCalculator(config::ConfigsMap& configs, const player::PlayerProgressManager& player,
                              const games::BasicSlotsBetTierState& tierState, const games::IBetModel& bets,
                              Named<Logger, "OMBRANT"> log))
      : configs_(configs), player_(player), tierState_(tierState), bets_(bets), log_(log) {}

  /// For `IBetModel::SetBetlineIndex`. Without the document, the lowest available tier.
  Task<int> CoGetInitialBetIndex();

 private:
  config::ConfigsMap& configs_;
  const player::PlayerProgressManager& player_;
  const games::BasicSlotsBetTierState& tierState_;
  const games::IBetModel& bets_;
  Logger& log_;
};

}  // namespace velkor::slots
