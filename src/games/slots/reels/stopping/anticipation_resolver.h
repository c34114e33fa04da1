#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

struct AnticipationConfig;

/// What anticipation rules count: the slot's symbols, or a jackpot's.
class ISlotsAnticipationModel {
 public:
  virtual ~ISlotsAnticipationModel() = default;

  /// Empty for an unknown group.
  virtual std::vector<std::string> GetConfigSymbolsForGroup(std::string_view groupId) const = 0;
  /// The visible rows of the latest result.
  virtual std::vector<std::string> GetSpinSymbolsForReel(int reelIndex) const = 0;
};

/// The document's symbol groups on the final playfield.
class SlotsAnticipationModel final : public ISlotsAnticipationModel {
 public:
  INJECT(SlotsAnticipationModel(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin))
      : config_(config), latestSpin_(latestSpin) {}

  std::vector<std::string> GetConfigSymbolsForGroup(std::string_view groupId) const override;
  std::vector<std::string> GetSpinSymbolsForReel(int reelIndex) const override;

 private:
  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
};

/// Whether a rule for this reel finds exactly one of its counts on the reels before it. A rule with rows counts cells,
/// one without counts reels.
bool IsAnticipating(const AnticipationConfig& config, const ISlotsAnticipationModel& model, int reelIndex);

}  // namespace velkor::slots
