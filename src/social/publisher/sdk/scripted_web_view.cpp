/*
 * Plays the part of a web view with a dialog whose title, text and buttons come from JSON that the
 * game server sends. Load fetches the page and Show opens the dialog, in either order, as ShowPage
 * fills it in once it exists. A pressed button dispatches its message, and the reply returns as a
 * script, from which EvaluateJavaScript picks a text to add or another message. One flag tracks
 * whether the view is shown, another whether a reply is due.
 */
#include "social/publisher/sdk/scripted_web_view.h"

#include "config/localizer.h"
#include "engine/animation/tween.h"
#include "framework/config_manager.h"
#include "network/account/i_sdk_login.h"
#include "social/local_service.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {
namespace {

Json PageWithText(std::string_view key) { return Json::Object({{"Title", "DIALOG/PUBLISHER_TITLE"}, {"Text", key}}); }

}  // namespace

void ScriptedWebView::Load(const std::string& url, bool showsSpinner) {
  url_ = url;
  page_ = PageWithText(showsSpinner ? "ALERT/NETWORK_WAITING" : "");
  isWaiting_ = false;
  // Ends an earlier load, whose page could otherwise arrive late and replace this one.
  tasks_.StopAll();
  tasks_.Start(CoLoad());
}

Task<> ScriptedWebView::CoLoad() {
  const std::string address =
      fmt::format("{}/pages/{}", services_.Get<TevashPlusSettings>().GetBaseUrl(), network::EscapeUri(url_));
  network::Request request = network::Request::Get(address);
  request.headers.Set("Authorization", "Bearer " + services_.Get<network::ISdkLogin>().GetSDKAccessToken());
  const Json page = co_await CoCallService(services_.Get<network::NetworkManager>(), std::move(request));
  // The failure page describes no buttons, so ShowPage hides them all.
  page_ = page ? page : PageWithText("DIALOG/PUBLISHER_PAGE_FAILED");
  ShowPage();
  loadComplete.Dispatch(bool(page), page ? "" : "no page");
}

void ScriptedWebView::Show() {
  if (isShown_) return ShowPage();
  isShown_ = true;
  // Ends when the dialog has gone, or the queue has dropped it.
  const auto shown = std::make_shared<Subscription>([this, alive = std::weak_ptr(alive_)] {
    if (!alive.expired() && std::exchange(isShown_, false)) shouldClose.Dispatch();
  });
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::WARNING, services_.Get<ConfigManager>().Config().edition.publisherBundle, "PublisherPage",
      [this, shown](ui::Dialog& dialog) {
        dialog_ = dialog;
        dialog.SetCancelCallback([shown](ui::Dialog&) { shown->End(); });
        ShowPage();
      });
}

void ScriptedWebView::Hide() {
  // The flag is cleared before the dialog closes, so that the subscription from Show finds it
  // false and doesn't dispatch shouldClose for a close that the caller asked for.
  if (std::exchange(isShown_, false) && dialog_) dialog_->OnOk();
}

void ScriptedWebView::ShowPage() {
  if (!dialog_) return;
  dialog_->SetTitle(true, std::string(page_["Title"].AsText("")));
  dialog_->SetMessage(true, std::string(page_["Text"].AsText("")), Amounts());
  // Drops the previous page's listeners; otherwise a press would send its old message as well.
  buttons_.Clear();
  const GameObject* row = dialog_->Object().FindDeep("Buttons");
  for (size_t i = 0; row && i < row->Children().size(); ++i) {
    // Buttons are matched by position: with three in the dialog and two in the page, the third has
    // no description and is hidden.
    const Json& described = page_["Buttons"][i];
    row->Children()[i]->SetActive(bool(described));
    if (!described) continue;
    auto& button = row->Children()[i]->Require<ui::BaseButton>();
    button.SetButtonTextKey(described["Label"].AsText(""));
    buttons_ += button.ButtonPressedEvent().AddListener([this, message = std::string(described["Message"].AsText(""))] {
      if (!isShown_) return;  // while it closes, after the balances have been fetched
      // A message with a callback expects a reply, so further ones are ignored until
      // EvaluateJavaScript or Load resets the flag. Others, such as a close, still get through.
      if (message.find("callback=") != message.npos && std::exchange(isWaiting_, true)) return;
      receivedMessage.Dispatch(message);
    });
  }
}

std::vector<FormatArgument> ScriptedWebView::Amounts() const {
  std::vector<FormatArgument> amounts;
  for (const Json& amount : page_["Amounts"].Items()) amounts.emplace_back(amount.AsDecimal());
  return amounts;
}

void ScriptedWebView::EvaluateJavaScript(const std::string& script) {
  isWaiting_ = false;
  std::string key = "DIALOG/PUBLISHER_PAGE_FAILED";
  try {
    const size_t open = script.find('(') + 1;
    // Takes what stands between the first "(" and the last ")" as a JSON array. The second
    // argument is itself JSON in a text, so it is parsed again: with a "result_msg" of "OK", the
    // entry "OK" of "Results" is looked up.
    const Json arguments = Json::Parse("[" + script.substr(open, script.rfind(')') - open) + "]");
    const Json text = page_["Results"][Json::Parse(arguments[1].AsText())["result_msg"].AsText("")];
    // Without an entry for this result, the failure text stays.
    if (text.IsText()) key = text.AsText();
  } catch (const JsonError&) {  // shown as a failure
  }
  // An entry with "://" is the page's next message and goes out as if a button had sent it.
  if (key.find("://") != key.npos) return receivedMessage.Dispatch(key);
  if (!dialog_) return;
  // The page's own text stays: it says what its buttons do.
  const auto& texts = services_.Get<config::Localizer>();
  // Passes false because the text is already translated, whereas ShowPage passes true with a key.
  dialog_->SetMessage(false, fmt::format("{}\n{}", texts.GetTranslation(key),
                                         texts.GetTranslation(page_["Text"].AsText(""), Amounts())));
  if (GameObject* text = dialog_->Object().FindDeep("NP-messageText")) {  // also when it says the same again
    text->SetLocalScale({0.8f, 0.8f, 1});
    Tween(*text, 0.3f, Ease::BackOut).ScaleTo(1).Unscaled().Start();
  }
}

}  // namespace velkor::social
