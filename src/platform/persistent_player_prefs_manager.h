#pragma once

#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <string_view>

namespace velkor::platform {

/// The receipts that the server hasn't answered yet, of all accounts. They are paid for, so they outlive a sign-in.
inline constexpr std::string_view kPendingPurchasesKey = "PendingPurchases";
void DeletePrefsExceptReceipts(PlayerPrefs& prefs);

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
