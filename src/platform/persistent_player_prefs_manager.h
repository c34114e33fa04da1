#pragma once

#include "base/reflect/inject.h"

namespace velkor {
class PlayerPrefs;
}

namespace velkor::platform {

/// Forgets the player, but not how this device is set.
class PersistentPlayerPrefsManager {
 public:
  INJECT(PersistentPlayerPrefsManager(PlayerPrefs& prefs)) : prefs_(prefs) {}
  /// On the disk too when it returns.
  void ClearNonPersistentPrefs();

 private:
  PlayerPrefs& prefs_;
};

}  // namespace velkor::platform
