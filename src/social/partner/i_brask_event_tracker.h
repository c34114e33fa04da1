#pragma once

#include <string_view>

namespace velkor::social {

/// Milestones of play that the publishing partner records.
// STUB: the default bodies stand in for the partner integration.
class IBraskEventTracker {
 public:
  virtual ~IBraskEventTracker() = default;

  /// Called after every boot; counts once per installation.
  virtual void LogNewInstall() {}
  virtual void LogSlotsGameStarted(std::string_view /*gameId*/) {}
  virtual void LogSpin() {}
};

}  // namespace velkor::social
