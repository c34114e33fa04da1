#pragma once

#include "base/async/task.h"
#include "base/json/json.h"
#include "base/reflect/uses.h"
#include "network/transport/request.h"
#include "social/forward.h"
#include "ui/dialogs/alerts/alert.h"

namespace velkor::social {

// For the desktop implementations of the providers' libraries, whose services the local game server plays.

/// The reply's JSON; missing when the call fails. After a lost reply, anything but a GET is sent once more. Both have
/// the same request id, so that it is done once; an order that the player may give again brings its own.
Task<Json> CoCallService(network::NetworkManager& network, network::Request request);

/// Stands in for a provider's sign-in page, in place of the waiting alert.
class MockSignInAlert final : public ui::Alert {
 public:
  void OnOk() override { CloseWith(OkCallback()); }
  bool OnAndroidBackButtonPressed() override {
    OnCancel();
    return true;
  }
};

/// Whether the player wants to be who the service's reply names in "AsksToBe". True without a question.
Task<bool> CoConfirmSignIn(Uses<ui::IAlertManager, Resources> services, const Json& reply);

/// A provider's request dialog, which shows whom the player would invite: `invitable` is the service's reply. False
/// when the player cancels, and when there is nobody.
Task<bool> CoConfirmInvitation(ui::ILegacyDialogFactory& dialogs, Json invitable);
void ShowInvitationOutcome(ui::ILegacyDialogFactory& dialogs, bool isSent);

}  // namespace velkor::social
