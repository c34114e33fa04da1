#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

struct ActiveGlobalBoost;

/// The boosts that run for all players. Each one with an end date has a timer with the boost's tags.
class QuessaGlobalBoostsModel {
 public:
  INJECT(QuessaGlobalBoostsModel(ActiveTimersModel& timers, const QuessaTagger& tagger))
      : timers_(timers), tagger_(tagger) {}

  void UpdateActiveGlobalBoosts(const std::vector<ActiveGlobalBoost>& boosts);
  /// Empty unless that boost is active.
  std::optional<std::string> TryGetGlobalBoostIdFromTimerId(std::string_view timerId) const;

 private:
  ActiveTimersModel& timers_;
  const QuessaTagger& tagger_;
  std::vector<std::string> activeIds_;
};

}  // namespace velkor::meta
