#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/config/win_config.h"
#include "games/slots/model/win_rule.h"

#include <string>
#include <vector>

namespace velkor::slots {

struct CachedPayline {
  std::string id;  // its number from 1, as in `WinningCombination::id`
  PaylineConfig lineConfig;
};

class CachedPaylinesModel {
 public:
  INJECT(CachedPaylinesModel(const Source<BasicSlotsConfig>& config, const WinRule& rule))
      : config_(config), rule_(rule) {}

  /// None in ways and adjacent games. Throws a `ConfigException` when a payline game has no lines.
  std::vector<CachedPayline> GetCachedPaylines() const;

 private:
  const Source<BasicSlotsConfig>& config_;
  const WinRule& rule_;
};

}  // namespace velkor::slots
