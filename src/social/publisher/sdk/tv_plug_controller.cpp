/*
 * Turns the game's requests into plug-in calls, each a method name with a JSON array of arguments,
 * and routes the plug-in's text messages back. A handler is stored under a random key that travels
 * with the call; the answer starts with that key, which takes the handler out again and runs one
 * of its listeners. Long messages come in parts that are joined first and then follow the same
 * path. A message under the key "main" matches no stored handler and goes by its method name to
 * the latest login or logout handler, or to a signal.
 */
#include "social/publisher/sdk/tv_plug_controller.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "network/transport/random_id.h"
#include "network/transport/secret_mask.h"
#include "social/publisher/sdk/tevash_plugin.h"

namespace velkor::social {
namespace {

constexpr std::string_view kPermissionPrefix = "android.permission.";

/// Known, but the game makes no call that they answer.
constexpr std::string_view kEventsWithoutEffect[] = {
    "onRestoreCompletedPurchases", "onRequest",         "onExportContacts",    "onSendInvitation",
    "onCheckPublisherPolicy",      "onShareInvitation", "onCheckUseServerSMS", "onUnregisterAnonymousUser"};

/// The last field takes the rest. Empty when there are too few.
std::vector<std::string_view> SplitMessage(std::string_view message, size_t count) {
  // The text is split at every bar, then the last wanted field is stretched to the end of the
  // message, so bars inside a result survive. With a count of 3, "k|onLogin|a|b" gives "k",
  // "onLogin" and "a|b". The fields are views into the message and last no longer than it does.
  std::vector<std::string_view> fields = Split(message, '|');
  if (fields.size() < count) return {};
  fields.resize(count);
  fields.back() = message.substr(fields.back().data() - message.data());
  return fields;
}

// A method name with "Fail" anywhere in it picks the fail listener, any other name the success
// listener. A listener that was left empty is skipped.
void Answer(const TVEventHandler& handler, std::string_view method, const std::string& result) {
  const TVEventHandler::OnListener listener = method.find("Fail") == method.npos ? handler.success : handler.fail;
  if (listener) listener(result);
}

// Works on a parsed copy, so only the log text loses the two entries; the plug-in still gets the
// full properties.
std::string WithoutCredentials(const std::string& properties) {
  Json json = Json::Parse(properties);
  json.Remove("app_key");
  json.Remove("app_secret");
  return network::MaskSecrets(json.ToText(3));
}

}  // namespace

TVPlugController::TVPlugController(ITevashPlugin& plugin, Named<Logger, "SOCIAL"> log) : plugin_(plugin), log_(log) {
  plugin_.Initialize(*this);
}

// The entry stays until a message with its key arrives, and that message removes it.
std::string TVPlugController::Register(TVEventHandler callback) {
  std::string key = network::MakeRandomId();
  callbacks_[key] = std::move(callback);
  return key;
}

void TVPlugController::Initialize(const std::string& properties) {
  log_.Info("TV::Initialize - jsonString:\n{}", WithoutCredentials(properties));
  plugin_.Call("setProperties", Json::Array({properties}));
}

void TVPlugController::Login(TVEventHandler callback) {
  log_.Info("TV:Login");
  // The assignment keeps the handler in onLogin_ and a copy goes into the map. The plug-in can
  // therefore answer under the callback key or under "main", and the standing copy remains after
  // the first answer.
  plugin_.Call("login", Json::Array({Register(onLogin_ = std::move(callback))}));
}

void TVPlugController::Logout(TVEventHandler callback) {
  log_.Info("TV::Logout");
  plugin_.Call("logout", Json::Array({Register(onLogout_ = std::move(callback))}));
}

void TVPlugController::OpenCustomerCenter(const std::string& category, TVEventHandler callback) {
  log_.Info("TV::OpenCustomerCenter");
  plugin_.Call("openCustomerCenter", Json::Array({category, Register(std::move(callback))}));
}

void TVPlugController::Request(const std::string& path, const std::string& jsonParam, std::string_view method,
                               bool requireAccessToken, TVEventHandler callback) {
  log_.Info("TV::Request - path:{}, jsonParam: {} characters, method:{}, requireAccessToken:{}", path, jsonParam.size(),
            method, requireAccessToken ? "True" : "False");
  // The arguments go by position: the null fills the fifth place, so that the callback key comes
  // sixth.
  plugin_.Call("request",
               Json::Array({path, jsonParam, method, requireAccessToken, nullptr, Register(std::move(callback))}));
}

void TVPlugController::SetPushAllow(bool allow) {
  log_.Info("TV::SetPushAllow - allow:{}", allow ? "True" : "False");
  plugin_.Call("setPushAllow", Json::Array({allow}));
}

void TVPlugController::SetLocalPushAllow(bool allow) {
  log_.Info("TV::SetLocalPushAllow - allow:{}", allow ? "True" : "False");
  plugin_.Call("setLocalPushAllow", Json::Array({allow}));
}

std::vector<std::string> TVPlugController::HasPermissions(const std::vector<std::string>& permissions) {
  std::vector<std::string> missing = permissions;
  // Drops the permissions that are held, so what remains is missing. An answer that can't be read
  // as a boolean counts as not held.
  std::erase_if(missing, [this](const std::string& permission) {
    return plugin_.Call("hasPermission", Json::Array({fmt::format("{}{}", kPermissionPrefix, permission)}))
        .AsBool(false);
  });
  return missing;
}

void TVPlugController::GrantPermissions(const std::vector<std::string>& permissions, TVEventHandler callback) {
  std::string names;
  for (const std::string& permission : permissions)
    names.append(names.empty() ? "" : ":").append(kPermissionPrefix).append(permission);
  // Here the callback key comes first, and the names follow as one string joined by colons, such
  // as "android.permission.GET_ACCOUNTS:android.permission.READ_PHONE_STATE".
  plugin_.Call("grantPermissions", Json::Array({Register(std::move(callback)), names}));
}

void TVPlugController::OnEvent(std::string_view message) {
  const std::vector<std::string_view> fields = SplitMessage(message, 3);
  if (fields.empty())
    return log_.Error("TVListener parse error. source:{} characters,e:too few fields", message.size());
  const std::string_view key = fields[0], method = fields[1];
  const std::string result(fields[2]);
  if (const auto found = callbacks_.find(key); found != callbacks_.end()) {
    // The entry leaves the map before its listener runs, so the listener may start new calls that
    // register handlers, and a second message with the same key finds nothing.
    return Answer(callbacks_.extract(found).mapped(), method, result);
  }
  log_.Warn("Unregistered callback handler: {}", method);
  if (key == "main") RouteMainEvent(method, result);
}

void TVPlugController::RouteMainEvent(std::string_view method, const std::string& result) {
  // "onLoginFail" becomes "onLogin" for the comparisons below, while `method` keeps its ending so
  // that Answer can choose the listener.
  const std::string_view event = method.ends_with("Fail") ? method.substr(0, method.size() - 4) : method;
  if (event == "onLogin") return Answer(onLogin_, method, result);
  if (event == "onLogout") {
    // The signal stands in for a logout that no listener waits for. Since onLogout_ isn't emptied
    // after an answer, a handler given once also gets later "main" logouts.
    return onLogout_.success || onLogout_.fail ? Answer(onLogout_, method, result)
                                               : onLogoutFromDashboard.Dispatch(result);
  }
  // Success and failure both end here, because `event` has lost its ending. The table below
  // compares the full `method`, so a "Fail" variant of those names is only logged.
  if (event == "onPurchase") return onRetryPurchase.Dispatch(result);
  if (method == "onProfile" || std::ranges::count(kEventsWithoutEffect, event) > 0) return;

  const std::pair<std::string_view, Signal<std::string>*> signals[] = {
      {"onPushReceived", &onPushReceived},
      {"onPushClicked", &onPushClicked},
      {"onNewbie", &onNewbie},
      {"onProfileChange", &onProfileChange},
      {"onViewClose", &onViewClose},
      {"onRetryPurchase", &onRetryPurchase},
      {"onRetryUnfinishedPurchaseStart", &onRetryUnfinishedPurchaseStart},
      {"onRetryUnfinishedPurchaseEnd", &onRetryUnfinishedPurchaseEnd}};
  for (const auto& [name, signal] : signals) {
    if (name == method) return signal->Dispatch(result);
  }
  log_.Info("Callback handler method : {}", method);
}

void TVPlugController::OnEvent2(std::string_view message) {
  const std::vector<std::string_view> fields = SplitMessage(message, 5);
  if (fields.empty())
    return log_.Error("TVListener parse error. source:{} characters,e:too few fields", message.size());
  const std::string head = fmt::format("{}|{}|", fields[0], fields[1]);
  // A number that doesn't parse becomes 0, which the range check below then rejects.
  const int number = ParseInteger<int>(fields[2]).value_or(0), count = ParseInteger<int>(fields[3]).value_or(0);
  log_.Info("OnEvent2 Msg : {}{}|{}", head, number, count);
  // The range is checked before the map is touched, so a bad number creates no entry. A repeated
  // number fails in emplace and leaves the first chunk in place.
  if (number < 1 || number > count || !parts_[head].emplace(number, fields[4]).second) {
    return log_.Error("TVListener parse error. source:{},e:part {} of {} is invalid or repeated", head, number, count);
  }
  const std::map<int, std::string>& parts = parts_[head];
  // Numbers are distinct and at least 1, so when there are `count` of them and the highest is
  // `count`, none is absent. For a count of 3, parts 1 and 3 still wait; part 2 completes them, in
  // whatever order they came.
  if (std::ssize(parts) != count || parts.rbegin()->first != count) return;
  std::string whole = head;
  for (const auto& [place, chunk] : parts) whole += chunk;
  // Erased before the message is handled, so the next long message with the same key and method
  // starts from nothing. `parts` is invalid from here on; `whole` holds its own copy.
  parts_.erase(head);
  OnEvent(whole);
}

}  // namespace velkor::social
