#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

#include <string>

namespace velkor::social {

/// Remembers for each account whether the player was asked to share friends. A reset of the player forgets it.
class SocialPermissionManager {
 public:
  INJECT(SocialPermissionManager(PlayerPrefs& prefs, EventManager& events));

  bool IsFriendsPermissionRequestedFlagSet() const;
  void SetFriendsPermissionRequestedFlag();
  void ResetFriendsPermissionRequestedFlag();

 private:
  std::string Key() const;

  PlayerPrefs& prefs_;
  Subscription reset_;
};

}  // namespace velkor::social
