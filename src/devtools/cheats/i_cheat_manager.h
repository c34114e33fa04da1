#pragma once

namespace velkor::devtools {

/// Shows developers the panel of their shortcuts.
class ICheatManager {
 public:
  virtual ~ICheatManager() = default;
  /// One panel, however often it is asked for.
  virtual void ShowCheatPanel() = 0;
  virtual void ClearCheatPanel() = 0;
};

}  // namespace velkor::devtools
