#pragma once

namespace velkor::platform {

/// Links that open the game at a certain screen.
// STUB: deep links are missing; the default bodies know of none.
class IDeeplinkManager {
 public:
  virtual ~IDeeplinkManager() = default;
  /// A link has been accepted and waits to be routed.
  virtual bool IsDeeplinkProcessing() const { return false; }
  /// A link has been routed since the program started.
  virtual bool EverProcessedDeeplink() const { return false; }
};

}  // namespace velkor::platform
