/*
 * Keeps one account in the player prefs: an id with either a device password or an access token.
 * Storing one kind deletes the secret of the other, and the Has methods tell the kind by which
 * secret isn't empty. The getters throw rather than return an empty string, so callers ask first.
 */
#include "network/account/stored_credentials.h"

#include "framework/prefs/player_prefs.h"

#include <stdexcept>

namespace velkor::network {

using enum PlayerPrefsKey;

namespace {

std::string Require(const PlayerPrefs& prefs, PlayerPrefsKey key, const char* message) {
  std::string value = prefs.GetString(key);
  if (value.empty()) throw std::logic_error(message);
  return value;
}

}  // namespace

StoredCredentials::StoredCredentials(PlayerPrefs& prefs) : prefs_(prefs) {}

bool StoredCredentials::Has(PlayerPrefsKey secret) const {
  // A secret without an id is no account, so both must be there.
  return !prefs_.GetString(user_qvaid).empty() && !prefs_.GetString(secret).empty();
}

bool StoredCredentials::HasSocialAuthCredentials() const { return Has(fb_access_token); }
bool StoredCredentials::HasAnonymousCredentials() const { return Has(user_password); }

std::string StoredCredentials::GetQvaId() const {
  return Require(prefs_, user_qvaid, "Cannot get QVA ID because no credentials have been stored.");
}

std::string StoredCredentials::GetDevicePassword() const {
  return Require(prefs_, user_password,
                 "Cannot get Anonymous Credentials because Device Password has not been stored.");
}

std::string StoredCredentials::GetSocialAccessToken() const {
  return Require(prefs_, fb_access_token,
                 "Cannot get Facebook Credentials because Facebook Access Token has not been stored.");
}

void StoredCredentials::StoreAnonymousCredentials(std::string_view qvaId, std::string_view devicePassword) {
  Store(qvaId, user_password, devicePassword);
}

void StoredCredentials::StoreSocialAuthCredentials(std::string_view qvaId, std::string_view accessToken) {
  Store(qvaId, fb_access_token, accessToken);
}

void StoredCredentials::Store(std::string_view qvaId, PlayerPrefsKey key, std::string_view secret) {
  // Both checks come before the first write, so a refused call leaves the earlier account as it
  // was.
  if (qvaId.empty()) throw std::invalid_argument("Cannot save a null or empty QVA id.");
  if (secret.empty()) throw std::invalid_argument("Cannot save an account without its password or token.");
  prefs_.SetString(user_qvaid, qvaId);
  prefs_.SetString(key, secret);
  // Storing a token deletes the password and the other way round. Otherwise both Has methods would
  // answer true after a change of kind.
  prefs_.DeleteKey(key == user_password ? fb_access_token : user_password);
  prefs_.Save();
  // The server hasn't refused this pair yet, so an earlier rejection no longer counts.
  areRejected_ = false;
}

void StoredCredentials::Clear() {
  // Deletes both secrets, so it needn't know which kind is stored.
  for (PlayerPrefsKey key : {user_qvaid, fb_access_token, user_password}) prefs_.DeleteKey(key);
  prefs_.Save();
}

}  // namespace velkor::network
