/*
 * Keeps a flag in the player preferences under a key made from the stored `user_qvaid`, and
 * deletes it when the event manager signals a reset of the player state.
 */
#include "social/auth/social_permission_manager.h"

#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::social {

SocialPermissionManager::SocialPermissionManager(PlayerPrefs& prefs, EventManager& events)
    : prefs_(prefs),
      reset_(events.resetPlayerStateSignal.AddListener([this] { ResetFriendsPermissionRequestedFlag(); })) {}

// Built anew on each call, so the flag follows the `user_qvaid` stored at that moment: "42" gives
// "42_friend_permission_requested".
std::string SocialPermissionManager::Key() const {
  return prefs_.GetString(PlayerPrefsKey::user_qvaid) + "_friend_permission_requested";
}

bool SocialPermissionManager::IsFriendsPermissionRequestedFlagSet() const { return prefs_.GetInt(Key()) != 0; }
void SocialPermissionManager::SetFriendsPermissionRequestedFlag() { prefs_.SetInt(Key(), 1); }
void SocialPermissionManager::ResetFriendsPermissionRequestedFlag() { prefs_.DeleteKey(Key()); }

}  // namespace velkor::social
