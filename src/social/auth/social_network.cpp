/*
 * Speaks to the social network over HTTP and keeps the player's token in memory and in a file.
 * Every request goes through CoSend, which adds the token; Ask wraps it for calls that need just a
 * reply, while login and app requests are coroutines with questions to the player in between. Keep
 * is the one place that changes the token after Initialize has read it, so memory and file are
 * updated together. Results reach callers through callbacks.
 */
#include "social/auth/social_network.h"

#include "base/files.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "engine/device/device.h"
#include "engine/resources.h"
#include "network/transport/network_manager.h"
#include "network/transport/random_id.h"
#include "social/local_service.h"
#include "social/provider_json.h"

namespace velkor::social {
namespace {

constexpr std::string_view kNoAnswer = "The social network doesn't answer.";

}  // namespace

static void Describe(Fields& f, SocialNetworkSettings& s) { f("Url", s.url); }

// These names are the keys both in the login answer and in the stored file, so renaming one would
// also lose logins kept by earlier runs.
static void Describe(Fields& f, ISocialNetwork::AccessToken& t) { f("AccessToken", t.text)("UserId", t.userId); }

SocialNetworkSettings::SocialNetworkSettings(Resources& resources) {
  // Without the asset the url stays empty, and a request's path stands alone, as in "/login".
  if (const auto text = resources.Load<TextAsset>("SocialNetworkSettings")) ReadInto(Json::Parse(text->text), *this);
}

WebSocialNetwork::WebSocialNetwork(const SocialNetworkSettings& settings, Device& device, Dependencies services,
                                   CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : settings_(settings),
      services_(services),
      log_(log),
      file_(device.Folder() / "social-network.json"),
      tasks_(runner) {}

void WebSocialNetwork::Initialize(std::function<void()> done) {
  try {
    const auto text = ReadFile(file_);
    AccessToken token = text ? Read<AccessToken>(Json::Parse(*text)) : AccessToken();
    // A missing file and the "{}" left by a logout both end here with an empty text, which counts
    // as no token.
    if (!token.text.empty()) token_ = std::move(token);
  } catch (const std::exception& error) {
    log_.Warn(error, "The last login can't be read; the player has to log in again:");
  }
  // Set even when reading failed, and before the callback, which runs before Initialize returns
  // and may already ask for the state.
  isInitialized_ = true;
  done();
}

Task<> WebSocialNetwork::CoSend(network::Request request, std::function<void(const network::HttpReply&)> done) {
  if (token_) request.headers.Set("Authorization", "Bearer " + token_->text);
  // After a change of network it is sent again, and the first one may have arrived.
  if (request.method != network::HttpMethod::Get)
    request.headers.Set(network::kRequestIdHeader, network::MakeRandomId());
  done(co_await services_.Get<network::NetworkManager>().CoSendElsewhere(std::move(request)));
}

void WebSocialNetwork::LogIn(std::vector<std::string> permissions, std::function<void(LoginResult)> done) {
  tasks_.Start(CoLogIn(std::move(permissions), std::move(done)));
}

Task<> WebSocialNetwork::CoLogIn(std::vector<std::string> permissions, std::function<void(LoginResult)> done) {
  const Json body = Json::Object({{"Permissions", Write(permissions)}});
  std::string reply;
  co_await CoSend(network::Request::Post(settings_.url + "/login", body), [&reply](const auto& r) { reply = r.body; });
  // Assumes failure first: an empty or unreadable body throws in Parse below and leaves this error
  // for the caller.
  LoginResult result{.error = std::string(kNoAnswer)};
  try {
    const Json answer = Json::Parse(reply);
    const bool isConfirmed = co_await CoConfirmSignIn(services_, answer);
    // If the player declines, an answer with a valid token still yields isCancelled, and the token
    // isn't kept.
    result = {.isCancelled = !isConfirmed || answer["IsCancelled"].AsBool(false),
              .error = std::string(answer["Error"].AsText(""))};
    auto token = Read<AccessToken>(answer);
    // Kept before the callback below, so the caller already finds the new token in
    // CurrentAccessToken.
    if (isConfirmed && !token.text.empty()) Keep(std::move(token));
  } catch (const JsonError& error) {
    log_.Error(error, "The social network's answer can't be read:");
  }
  done(std::move(result));
}

void WebSocialNetwork::Get(std::string path, std::function<void(GraphReply)> done) {
  Ask(network::Request::Get(settings_.url + path), std::move(done));
}

void WebSocialNetwork::Delete(std::string path, std::function<void(GraphReply)> done) {
  Ask(network::Request::Delete(settings_.url + path), std::move(done));
}

void WebSocialNetwork::AppRequest(AppRequestDialog request, std::function<void(GraphReply)> done) {
  tasks_.Start(CoAppRequest(std::move(request), std::move(done)));
}

Task<> WebSocialNetwork::CoAppRequest(AppRequestDialog request, std::function<void(GraphReply)> done) {
  auto& dialogs = services_.Get<ui::ILegacyDialogFactory>();
  const bool isInvitation = request.to.empty();
  if (isInvitation) {
    Json invitable;
    co_await CoSend(network::Request::Get(settings_.url + "/me/invitable"),
                    [&invitable](const auto& reply) { invitable = ParseOrMissing(reply.body); });
    // Declining ends the request here: the caller gets a "cancelled" reply and nothing is posted.
    if (!co_await CoConfirmInvitation(dialogs, invitable)) co_return done({.text = R"({"cancelled": true})"});
  }
  const Json body = Json::Object({{"message", request.message}, {"data", request.data}, {"to", Write(request.to)}});
  Ask(network::Request::Post(settings_.url + "/me/apprequests", body),
      [&dialogs, isInvitation, done](GraphReply reply) {
        // The reply is read before it is moved into the callback. Only invitations show an
        // outcome; with given recipients the caller alone learns it.
        if (isInvitation) ShowInvitationOutcome(dialogs, bool(ParseOrMissing(reply.text)["request"]));
        done(std::move(reply));
      });
}

void WebSocialNetwork::LogAppEvent(std::string_view eventName, const Json& parameters) {
  const Json event = Json::Object({{"Name", eventName}}).Set("Parameters", parameters);
  // The reply is ignored, so an event that doesn't arrive is lost without notice.
  Ask(network::Request::Post(settings_.url + "/events", event), [](const GraphReply&) {});
}

void WebSocialNetwork::LogPurchase(float amount, std::string_view currency, const Json& parameters) {
  // Works on a copy, since the caller's parameters are const. A purchase of 4.5 in "EUR" becomes
  // an event named "Purchase" with Amount 4.5 and Currency "EUR" beside the given parameters.
  LogAppEvent("Purchase", Json(parameters).Set("Amount", amount).Set("Currency", currency));
}

void WebSocialNetwork::Ask(network::Request request, std::function<void(GraphReply)> done) {
  tasks_.Start(CoSend(std::move(request), [done](const auto& reply) {
    // Any positive status counts as an answer: a 500 gives an empty error with the body as text,
    // and only 0 or less gives kNoAnswer. Callers must look into the text for refusals.
    const bool isAnswered = reply.status > 0;
    done({.error = isAnswered ? "" : std::string(kNoAnswer), .text = reply.body});
  }));
}

void WebSocialNetwork::Keep(std::optional<AccessToken> token) {
  // Memory changes first, so a failed write costs only the next run: the login or logout still
  // holds for this one.
  token_ = std::move(token);
  try {
    WriteFile(file_, token_ ? Write(*token_).ToText() : "{}");
  } catch (const std::exception& error) {
    log_.Warn(error, "The login can't be kept; the player has to log in again next time:");
  }
}

}  // namespace velkor::social
