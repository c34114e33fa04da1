#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"

#include <string>
#include <string_view>

namespace velkor::network {

/// The account that this installation plays with: either the device's own, with a password that the server made, or one
/// behind a social sign-in, with its access token. Both stay between runs.
class StoredCredentials {
 public:
  INJECT(StoredCredentials(PlayerPrefs& prefs));

  bool HasSocialAuthCredentials() const;
  bool HasAnonymousCredentials() const;
  bool HasAny() const { return HasSocialAuthCredentials() || HasAnonymousCredentials(); }

  // These throw `std::logic_error` when there is none.
  std::string GetQvaId() const;
  std::string GetDevicePassword() const;
  std::string GetSocialAccessToken() const;

  // Each replaces what was there. Empty values are refused with `std::invalid_argument`: they would lose an account.
  void StoreAnonymousCredentials(std::string_view qvaId, std::string_view devicePassword);
  void StoreSocialAuthCredentials(std::string_view qvaId, std::string_view accessToken);
  /// Forgets the account, whichever it is.
  void Clear();

  /// Whether the server said last that it doesn't know this account. Only signing in can lead to another then.
  bool AreRejected() const { return areRejected_; }
  void SetRejected(bool areRejected) { areRejected_ = areRejected; }

 private:
  bool Has(PlayerPrefsKey secret) const;
  void Store(std::string_view qvaId, PlayerPrefsKey key, std::string_view secret);

  PlayerPrefs& prefs_;
  bool areRejected_ = false;
};

}  // namespace velkor::network
