/*
 * Holds the id of the strip that each reel currently shows and decides when to change it. The
 * model checks an id against the config before storing it and looks the strip up again on each
 * request. The swapper chooses the ids, from the default strips or from those for free spins, and
 * stores them through the model. `InitReelStrips` fills only the gaps, while `UpdateReelStrips`
 * chooses anew for each reel.
 */
#include "games/slots/reels/strips/reel_strips_model.h"

#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "base/random.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

/// By round. Strips by mode, where a reel has any, replace its plain free-spin strips entirely.
std::span<const std::string> FreeSpinStrips(const ReelConfig& reel, std::string_view mode) {
  if (reel.freeSpinModeReelStrips.empty()) return reel.freeSpinReelStrips;
  const auto entry = std::ranges::find(reel.freeSpinModeReelStrips, mode, &FreeSpinReelStripConfig::id);
  // An unknown mode gives no strips rather than the plain ones, and the caller then leaves the
  // reel as it is.
  if (entry == reel.freeSpinModeReelStrips.end()) return {};
  return entry->strips;
}

}  // namespace

const ReelConfig& ReelStripsModel::GetReel(int reelIndex) const { return config_.Get().reels.at(reelIndex); }

std::optional<std::string> ReelStripsModel::GetCurrentReelStripId(int reelIndex) const {
  if (!HasReelStrip(reelIndex)) return std::nullopt;
  return currentReelStrips_.at(reelIndex);
}

const ReelStrip& ReelStripsModel::GetReelStrip(int reelIndex) const {
  if (!HasReelStrip(reelIndex)) throw ConfigException(fmt::format("Reel {} has no reel strip.", reelIndex));
  return config_.Get().reelStrips.At(currentReelStrips_.at(reelIndex));
}

void ReelStripsModel::SetCurrentReelStrip(int reelIndex, const std::string& reelStripId) {
  const BasicSlotsConfig& config = config_.Get();
  if (reelIndex < 0 || reelIndex >= std::ssize(config.reels)) {
    return QvLog::LogError("Cannot set reel strip '{}': there is no reel {}.", reelStripId, reelIndex);
  }
  const ReelStrip* strip = config.reelStrips.Find(reelStripId);
  // Refusing empty strips here is what lets users of a stored strip rely on finding symbols in it.
  if (!strip || strip->symbols.empty()) {
    return QvLog::LogError("Reel {} keeps its strip: '{}' is not in ReelStrips or is empty.", reelIndex, reelStripId);
  }
  currentReelStrips_[reelIndex] = reelStripId;
}

// A reel with random strips draws again on each call, so its strip can change with each update
// outside free spins.
const std::string& ReelStripSwapper::PickDefaultStrip(const ReelConfig& reel) const {
  return reel.defaultRandomReelStrips.empty() ? reel.defaultReelStrip : random_.Pick(reel.defaultRandomReelStrips);
}

void ReelStripSwapper::InitReelStrips() {
  for (int i = 0; i < std::ssize(config_.Get().reels); ++i) {
    if (strips_.HasReelStrip(i)) continue;
    const std::string& id = PickDefaultStrip(strips_.GetReel(i));
    // Checked here because the setter would only log the empty id and leave the reel without a
    // strip.
    if (id.empty()) throw ConfigException("DefaultReelStrip Config is null");
    strips_.SetCurrentReelStrip(i, id);
  }
}

void ReelStripSwapper::UpdateReelStrips() {
  for (int i = 0; i < std::ssize(config_.Get().reels); ++i) {
    if (freeSpins_.CurrentState().isFreeSpinMode) {
      SetFreeSpinStrip(i, freeSpins_.GetSpinModeId());
    } else {
      strips_.SetCurrentReelStrip(i, PickDefaultStrip(strips_.GetReel(i)));
    }
  }
}

void ReelStripSwapper::SetFreeSpinStrip(int reelIndex, std::string_view mode) {
  const std::span<const std::string> ids = FreeSpinStrips(strips_.GetReel(reelIndex), mode);
  // Must be checked before the clamp, whose upper bound would be -1 for an empty list.
  if (!ids.empty()) {
    // Rounds past the end stay on the last strip: with 3 strips, round 5 uses index 2.
    const int round = std::clamp(freeSpins_.CurrentState().freeSpinRound, 0, static_cast<int>(ids.size()) - 1);
    // An empty id for the round also ends in the warning below, and the reel keeps its current
    // strip.
    if (!ids[round].empty()) return strips_.SetCurrentReelStrip(reelIndex, ids[round]);
  }
  QvLog::LogWarning("FreeSpinModeReelStrips & FreeSpinReelStrips not found! Reel: {}, Mode: {}", reelIndex, mode);
}

}  // namespace velkor::slots
