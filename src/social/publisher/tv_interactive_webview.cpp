/*
 * Links the publisher's web pages with its server API. A page sends an address as a message; its
 * last part names the action, and for a request its query becomes a call through the bridge. The
 * answer returns to the page as a script call that carries the page's own callback key. The host
 * of the current page is checked when a message arrives and again before an answer is handed over.
 */
#include "social/publisher/tv_interactive_webview.h"

#include "base/json/json.h"
#include "base/log/log.h"
#include "base/text/text.h"
#include "network/transport/request.h"
#include "social/provider_json.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "social/publisher/sdk/web_view.h"

namespace velkor::social {

namespace {

/// A query may hold tokens.
std::string_view WithoutQuery(std::string_view url) { return url.substr(0, url.find_first_of("?#")); }

/// Older script engines end a literal at U+2028 and U+2029 too, so all of it is ASCII.
std::string ScriptLiteral(const std::string& text) { return ToAsciiText(Json(text)); }

}  // namespace

TVInteractiveWebview::TVInteractiveWebview(IWebView& view, TVPlugController& bridge, const TevashPlusSettings& settings,
                                           analytics::IEventTracker& tracker, Named<Logger, "SOCIAL"> log)
    : view_(view), bridge_(bridge), settings_(settings), exchanges_(tracker), log_(log) {
  subscriptions_ +=
      view.receivedMessage.AddListener([this](const std::string& message) { OnReceivedMessage(message); });
  subscriptions_ += view.shouldClose.AddListener([this] { Close(); });
  subscriptions_ += view.loadComplete.AddListener([this](bool success, const std::string& error) {
    if (!success) log_.Error("tvplus[TVInteractiveWebview] Something wrong in web view loading: {}", error);
  });
}

void TVInteractiveWebview::LoadWebview(const std::string& url, bool showSpinner, TVEventHandler callback) {
  // One callback is held at a time, so a new load replaces that of a page still open, which then
  // never runs.
  callback_ = std::move(callback);
  log_.Info("tvplus[TVInteractiveWebview] loadUrl : {}", WithoutQuery(url));
  view_.Load(url, showSpinner);
  view_.Show();
}

void TVInteractiveWebview::OnReceivedMessage(const std::string& message) {
  const std::string_view head = WithoutQuery(message);
  // The message doesn't say which page sent it, so the view's current address is checked, before
  // anything in the message is acted on.
  if (!settings_.IsPublisherPage(view_.CurrentUrl())) {
    return log_.Error("tvplus[TVInteractiveWebview] {} isn't a publisher's page; its message is ignored.",
                      WithoutQuery(view_.CurrentUrl()));
  }
  log_.Info("tvplus[TVInteractiveWebview] OnReceivedMessage : {}", head);
  if (head.ends_with("://close")) return Close();
  if (head.ends_with("://Request")) return Request(message);
  log_.Info("tvplus[TVInteractiveWebview] OnReceivedMessage Unkown Message:{}", head);
}

void TVInteractiveWebview::Request(const std::string& message) {
  std::string path, callbackKey;
  Json fields;
  for (const auto& [name, escaped] : ParseQueryString(message)) {
    const std::string value = network::UnescapeUri(escaped);
    if (name == "path") {
      path = value;
    } else if (name == "callback") {
      callbackKey = value;
    } else {
      fields.Set(network::UnescapeUri(name), value);
    }
  }
  if (path.empty()) return log_.Error("tvplus[TVInteractiveWebview] no path parameter!");
  const std::string body = fields ? fields.ToText() : "";
  exchanges_.LogExchangeRequest(path, body);
  // Builds the listener for either outcome. The inner lambda copies the path and key, because
  // these locals are gone when the answer comes.
  const auto answer = [this, &path, &callbackKey](auto report) {
    return [this, path, callbackKey, report](const std::string& result) {
      ResponseCallback(result, callbackKey);
      (exchanges_.*report)(path, result);
    };
  };
  bridge_.Request(path, body, fields ? "POST" : "GET", true,
                  {answer(&ExchangeBILogger::LogExchangeSuccess), answer(&ExchangeBILogger::LogExchangeFailure)});
}

void TVInteractiveWebview::ResponseCallback(const std::string& result, const std::string& callbackKey) {
  log_.Info("tvplus[TVInteractiveWebview] responseCallback result:{} characters, callbackKey:{}", result.size(),
            callbackKey);
  if (callbackKey.empty()) return log_.Error("tvplus[TVInteractiveWebview] no callbackKey!");
  if (!settings_.IsPublisherPage(view_.CurrentUrl())) return;  // the view has moved on since the request
  const Json reply = ParseOrMissing(result);
  // Anything but a code of 0 is an error, and so is a result that doesn't parse or has no code.
  const bool isSuccess = reply["response_code"] == Json(0);
  if (!isSuccess)
    log_.Info("tvplus[TVInteractiveWebview] tevashplus api error! response:{}", reply["response_code"].AsText("none"));
  // On an error the page gets the whole result, so it can read the code; on a success it gets only
  // the value, or the text "null" when there is none.
  const std::string text = !isSuccess ? result : reply["value"] ? reply["value"].ToText() : "null";
  // Both arguments are quoted string literals, so text in the answer can't end the call early or
  // run as script. The page receives JSON as text and has to parse it.
  view_.EvaluateJavaScript(fmt::format("popAndRunCallback({}, {})", ScriptLiteral(callbackKey), ScriptLiteral(text)));
}

void TVInteractiveWebview::Close() {
  log_.Info("tvplus[TVInteractiveWebview] close webView url: {}", WithoutQuery(view_.CurrentUrl()));
  view_.Hide();
  // The callback is taken out before it runs, so a second close doesn't run it again, and it may
  // itself load another page with a new callback.
  if (const auto closed = std::exchange(callback_, {}).success) closed(R"({"response_code":0, "value":"close"})");
}

}  // namespace velkor::social
