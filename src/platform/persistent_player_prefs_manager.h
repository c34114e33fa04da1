#pragma once

#include "base/reflect/inject.h"
#include "platform/forward.h"

namespace velkor::platform {

/// When another player signs in.
void DeletePrefsExceptUndelivered(PlayerPrefs& prefs);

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
