/*
 * Carries out the plug-in's methods by name, mostly by starting a coroutine that asks the game
 * server and then reports to the bridge as "key|event|result". Initialize has to supply the bridge
 * before the first answer. Login stores the access token that later requests send. Orders, meaning
 * posted requests, also share a map of request ids, a count of those in flight and a flag for the
 * open page, so that a repeated order can be recognized.
 */
#include "social/publisher/sdk/local_tevash_plugin.h"

#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/transport/random_id.h"
#include "player/balances_api_controller.h"
#include "social/local_service.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "social/publisher/sdk/tv_plug_controller.h"

namespace velkor::social {

using network::Request;

LocalTevashPlugin::LocalTevashPlugin(const TevashPlusSettings& settings, network::NetworkManager& network,
                                     ConfigManager& config, const config::Localizer& texts, Device& device,
                                     EventManager& events, Lazy<player::BalancesApiController> balances,
                                     CoroutineRunner& runner)
    : settings_(settings),
      network_(network),
      config_(config),
      texts_(texts),
      device_(device),
      balances_(balances),
      pageClose_(events.webViewCloseSignal.AddListener([this] {
        isPageOpen_ = false;
        // With the page gone, nobody can repeat its orders. While one is in flight the map stays,
        // and CoOrder removes that order's entry itself if the page is still closed when it ends.
        if (ordersInFlight_ == 0) unanswered_.clear();
      })),
      tasks_(runner) {}

Json LocalTevashPlugin::Call(std::string_view method, const Json& arguments) {
  // An argument that is missing or isn't text reads as empty.
  const auto text = [&arguments](int index) { return std::string(arguments[index].AsText("")); };
  if (method == "hasPermission") return true;
  if (method == "login") {
    tasks_.Start(CoLogin(text(0)));
  } else if (method == "logout") {
    accessToken_.clear();
    tasks_.Start(CoSucceed(text(0), "onLogout"));
  } else if (method == "grantPermissions") {
    tasks_.Start(CoSucceed(text(0), "onGrantPermissions"));
  } else if (method == "openCustomerCenter") {
    device_.OpenAddress(network::ResolveUri(config_.Config().networkEndpoint,
                                            "pages/support?language=" + texts_.CurrentLanguageCode()));
    tasks_.Start(CoSucceed(text(1), "onViewClose"));
  } else if (method == "request") {
    // The path stays one segment, so that no page can leave the API with it.
    const std::string url = fmt::format("{}/api/{}", settings_.GetBaseUrl(), network::EscapeUri(text(0)));
    // The arguments of "request" are the path, the body, the HTTP method, whether to send the
    // token, one that isn't read here, and the callback key.
    Request request = text(2) == "POST" ? Request::Post(url, Json::Parse(text(1))) : Request::Get(url);
    if (arguments[3].AsBool(false)) request.headers.Set("Authorization", "Bearer " + accessToken_);
    // What a page posts may pay, such as an exchange of gems.
    tasks_.Start(text(2) == "POST" ? CoOrder(text(5), std::move(request)) : CoRequest(text(5), std::move(request)));
  }
  return {};
}

Task<> LocalTevashPlugin::CoLogin(std::string key) {
  const Json reply = co_await CoCallService(network_, Request::Post(settings_.GetBaseUrl() + "/login"));
  // A failed login leaves the token empty, and Answer reports the missing reply as a failure.
  accessToken_ = reply["value"]["access_token"].AsText("");
  Answer(key, "onLogin", reply);
}

Task<> LocalTevashPlugin::CoRequest(std::string key, Request request) {
  Answer(key, "onRequest", co_await CoCallService(network_, std::move(request)));
}

Task<> LocalTevashPlugin::CoOrder(std::string key, Request request) {
  // Identifies an order by member, address and body. It is built before the request is moved away
  // below.
  const std::string what = fmt::format("{}\n{}\n{}", accessToken_, request.uri, request.postData.value_or(""));
  // try_emplace keeps an id that is already there. If an order goes out with id A and its reply is
  // lost, the same order again sends A; once a reply has come, the entry is erased and the next
  // one gets a new id.
  request.headers.Set(network::kRequestIdHeader, unanswered_.try_emplace(what, network::MakeRandomId()).first->second);
  isPageOpen_ = true;
  ++ordersInFlight_;
  const Json reply = co_await CoCallService(network_, std::move(request));
  --ordersInFlight_;
  // The page may have closed during the wait, so the flag is read again here.
  if (reply || !isPageOpen_) unanswered_.erase(what);
  Answer(key, "onRequest", reply);
  if (!isPageOpen_) balances_->GetBalances();
}

Task<> LocalTevashPlugin::CoSucceed(std::string key, std::string event) {
  // Waits a frame so that the answer comes after Call has returned, as it would from a real
  // request.
  co_await NextFrame();
  Answer(key, event, Json::Object({{"response_code", 0}}));
}

void LocalTevashPlugin::Answer(const std::string& key, const std::string& event, Json result) {
  // A missing reply becomes an error result. The event's name then gets "Fail", as for any
  // response_code but 0: key "7" and "onLogin" give "7|onLoginFail|" and the result.
  if (!result) result = Json::Object({{"response_code", 200}, {"result_msg", "HTTP_STATUS_FAIL"}});
  bridge_->OnEvent(
      fmt::format("{}|{}{}|{}", key, event, result["response_code"] == Json(0) ? "" : "Fail", result.ToText()));
}

}  // namespace velkor::social
