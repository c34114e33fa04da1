#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::slots {

struct ReelConfig;
struct ReelStrip;

/// The strip that each reel loops through. Strips only decide what passes by; the server decides what lands.
class ReelStripsModel {
 public:
  INJECT(ReelStripsModel(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  /// Throws `std::out_of_range` for an unknown reel.
  const ReelConfig& GetReel(int reelIndex) const;
  bool HasReelStrip(int reelIndex) const { return currentReelStrips_.contains(reelIndex); }
  std::optional<std::string> GetCurrentReelStripId(int reelIndex) const;
  /// Never empty. Throws a `ConfigException` for a reel that has no strip.
  const ReelStrip& GetReelStrip(int reelIndex) const;
  /// An unknown reel and an unknown or empty strip are logged, and the reel keeps its strip.
  void SetCurrentReelStrip(int reelIndex, const std::string& reelStripId);

 private:
  const Source<BasicSlotsConfig>& config_;
  std::map<int, std::string> currentReelStrips_;
};

/// Chooses the strips: default ones, or in free spins those of the mode and round.
class ReelStripSwapper {
 public:
  INJECT(ReelStripSwapper(ReelStripsModel& strips, const FreeSpinsModel& freeSpins,
                          const Source<BasicSlotsConfig>& config, Random& random))
      : strips_(strips), freeSpins_(freeSpins), config_(config), random_(random) {}

  /// Gives each reel without a strip its default. Throws a `ConfigException` when a reel names none.
  void InitReelStrips();
  void UpdateReelStrips();
  void SetReelStrip(int reelIndex, const std::string& reelStripId) {
    strips_.SetCurrentReelStrip(reelIndex, reelStripId);
  }

 private:
  const std::string& PickDefaultStrip(const ReelConfig& reel) const;
  void SetFreeSpinStrip(int reelIndex, std::string_view mode);

  ReelStripsModel& strips_;
  const FreeSpinsModel& freeSpins_;
  const Source<BasicSlotsConfig>& config_;
  Random& random_;
};

}  // namespace velkor::slots
