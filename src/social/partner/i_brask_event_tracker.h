#pragma once

#include <cstdint>
#include <string_view>

namespace velkor::social {

/// Milestones of play that the publishing partner records. The default bodies serve the other editions.
class IBraskEventTracker {
 public:
  virtual ~IBraskEventTracker() = default;

  virtual void LogSessionEnded() {}
  /// Called after every boot; counts once per installation.
  virtual void LogNewInstall() {}
  virtual void LogChallengeParticipate() {}
  virtual void LogGachaDraw() {}
  virtual void LogSpin() {}
  /// With the player's total.
  virtual void LogXp(int64_t /*xp*/) {}
  virtual void LogSlotsGameStarted(std::string_view /*gameId*/) {}
};

}  // namespace velkor::social
