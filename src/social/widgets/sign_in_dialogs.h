#pragma once

#include "social/forward.h"
#include "ui/dialogs/dialog.h"

namespace velkor::social {

/// Asks the player to sign in; a `FacebookLoginButton` in its template does it. Cancelling shows the benefits.
class FacebookLoginDialog final : public With<ui::Dialog, ui::ILegacyDialogFactory> {
 public:
  void OnCreated() override;
};

class FacebookBenefitsDialog final : public ui::Dialog {
 public:
  void ShowCharacter(bool isShown);
};

/// Tells a player who goes on with another account than this device's what becomes of both games.
class FacebookDeviceSyncedDialog final : public With<ui::Dialog, ISocialAuthFlowController,
                                                     player::PlayerProgressManager, commerce::PurchaseFlowController> {
 public:
  void OnCreated() override;

 private:
  void ShowGame(GameObject* row, int level, const Decimal& chips) const;
};

/// Its buttons send the messages "ContinueProgress" and "ManageSavedData".
class FacebookNewDeviceDialog final : public With<ui::Dialog, ui::ILegacyDialogFactory, network::ISignInFlow> {
 private:
  friend void Describe(Fields& f, FacebookNewDeviceDialog& dialog);
  void ContinueProgress();
  void ManageSavedData();
  Task<> CoReconnect();
  void SetAllButtonsEnabled(bool isEnabled);
};

}  // namespace velkor::social
