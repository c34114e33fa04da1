#pragma once

#include "ui/dialogs/dialog.h"

namespace velkor::social {

/// Asks the player to sign in; a `FacebookLoginButton` in its template does it. Cancelling shows the benefits.
class FacebookLoginDialog final : public ui::Dialog {
 public:
  void OnCreated() override;
};

class FacebookBenefitsDialog final : public ui::Dialog {
 public:
  void ShowCharacter(bool isShown);
};

/// Welcomes a player who goes on with another account than this device's, whose level isn't known yet.
class FacebookDeviceSyncedDialog final : public ui::Dialog {
 public:
  void OnCreated() override;
};

/// Its buttons send the messages "ContinueProgress" and "ManageSavedData".
class FacebookNewDeviceDialog final : public ui::Dialog {
 private:
  friend void Describe(Fields& f, FacebookNewDeviceDialog& dialog);
  void ContinueProgress();
  void ManageSavedData();
  Task<> CoReconnect();
  void SetAllButtonsEnabled(bool isEnabled);
};

}  // namespace velkor::social
