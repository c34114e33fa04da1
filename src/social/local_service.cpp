/*
 * Calls the services that the local game server plays for the providers, and asks the player to
 * confirm what they propose. `CoCallService` reduces each outcome to a JSON object or a missing
 * value, so callers needn't look at status codes. The two confirmations take such a reply, show an
 * alert or a dialog, and suspend until its answer is settled. Only the OK button gives that answer
 * a value; ending without one counts as a no.
 */
#include "social/local_service.h"

#include "base/async/answer.h"
#include "base/log/static_logger.h"
#include "engine/resources.h"
#include "engine/templates/templates.h"
#include "network/transport/network_manager.h"
#include "network/transport/random_id.h"
#include "social/provider_json.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {
namespace {

constexpr double kLongestRepeat = 10;  // seconds

ui::GenericDialog InvitationDialog(std::string message, std::string ok) {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/INVITE_TITLE";
  dialog.message = std::move(message);
  dialog.ok = std::move(ok);
  return dialog;
}

}  // namespace

Task<Json> CoCallService(network::NetworkManager& network, network::Request request) {
  const bool isRepeated = request.method != network::HttpMethod::Get;
  // The id is set before the first send, so that the repeat carries the same one. An id that the
  // caller has set is kept.
  if (isRepeated && !request.headers.Find(network::kRequestIdHeader))
    request.headers.Set(network::kRequestIdHeader, network::MakeRandomId());
  // The log gets the address without query and fragment: "/invite?to=5" is logged as "/invite". It
  // is taken now because the request may be moved away below.
  const std::string address = request.uri.substr(0, request.uri.find_first_of("?#"));
  network::HttpReply reply = co_await network.CoSendElsewhere(request);
  Json json = ParseOrMissing(reply.body);
  // Status 0 means that no reply came, and a 200 without JSON that it was cut short. An error
  // status such as 500 is an answer, so it isn't sent again.
  if (isRepeated && (reply.status == 0 || (reply.status == 200 && json.IsMissing()))) {  // lost or cut
    // Only the repeat gets this limit; the first attempt keeps the caller's.
    request.longestWait = kLongestRepeat;
    reply = co_await network.CoSendElsewhere(std::move(request));
    json = ParseOrMissing(reply.body);
  }
  // Even with status 200, JSON that isn't an object, such as a bare array, is treated as a
  // failure.
  if (reply.status == 200 && json.IsObject()) co_return json;
  QvLog::LogWarning("{} has no usable answer: status {} {}", address, reply.status, reply.error);
  co_return Json();
}

Task<bool> CoConfirmSignIn(Uses<ui::IAlertManager, Resources> services, const Json& reply) {
  const std::string name(reply["AsksToBe"].AsText(""));
  // Without a name there is nothing to ask, and signing in goes on.
  if (name.empty()) co_return true;
  const auto prefab = services.Get<Resources>().Load<Template>("Prefabs/Alerts/MockSignIn");
  ui::Alert* alert = prefab ? services.Get<ui::IAlertManager>().ShowAlert(*prefab) : nullptr;
  // If the alert can't be shown, the player hasn't agreed, so this is a no.
  if (!alert) co_return false;
  alert->SetTitle(true, "DIALOG/MOCK_SIGN_IN_TITLE");
  alert->SetMessage(true, "DIALOG/MOCK_SIGN_IN_CONTENT", {name});
  alert->SetOkText(true, "META/UI_LOGIN_BUTTON");
  alert->SetCancelText(true, "META/UI_CANCEL_BUTTON");
  Answer<> confirmed;
  alert->SetOkCallback([confirm = confirmed.Giver()](ui::AlertBase&) { confirm(); });
  co_return (co_await confirmed).has_value();
}

Task<bool> CoConfirmInvitation(ui::ILegacyDialogFactory& dialogs, Json invitable) {
  const Json& names = invitable["Names"];
  if (names.Size() == 0) {
    // Both cases have size 0: an empty array means that there is nobody to invite, anything else
    // that the service gave no list.
    const char* message = names.IsArray() ? "DIALOG/INVITE_NOBODY" : "DIALOG/INVITE_FAILED";
    dialogs.ShowDialog(ui::DialogPriority::PURCHASE, InvitationDialog(message, "META/UI_OK_BUTTON"));
    co_return false;
  }
  std::string friends;
  // The names Ana and Ben become "Ana, Ben".
  for (size_t i = 0; i < names.Size(); ++i) friends += (i == 0 ? "" : ", ") + std::string(names[i].AsText(""));
  Answer<> confirmed;
  {
    // The enclosing block destroys this dialog, and with it the local copy of the giver, before
    // the wait below, so the coroutine doesn't hold the giver of the answer it is waiting for.
    ui::GenericDialog dialog = InvitationDialog("DIALOG/INVITE_CONTENT", "META/UI_INVITE_BUTTON");
    dialog.messageParams = {friends};
    dialog.cancel = "META/UI_CANCEL_BUTTON";
    dialog.okPressed = [confirm = confirmed.Giver()](ui::Dialog&) { confirm(); };
    dialogs.ShowDialog(ui::DialogPriority::PURCHASE, dialog);
  }
  co_return (co_await confirmed).has_value();
}

void ShowInvitationOutcome(ui::ILegacyDialogFactory& dialogs, bool isSent) {
  dialogs.ShowDialog(ui::DialogPriority::PURCHASE,
                     InvitationDialog(isSent ? "DIALOG/INVITE_SENT" : "DIALOG/INVITE_FAILED", "META/UI_OK_BUTTON"));
}

}  // namespace velkor::social
