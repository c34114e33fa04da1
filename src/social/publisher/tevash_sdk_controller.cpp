/*
 * Runs the sign-in with the publisher as coroutines over a bridge that answers through callbacks.
 * CoAsk joins the two: it starts a bridge call and waits until a listener has run or the time is
 * up. Login first asks for missing permissions, then signs in and reads the member and token from
 * the answer. Those two fields are the whole signed-in state, and they are cleared together.
 */
#include "social/publisher/tevash_sdk_controller.h"

#include "base/json/json.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "player/balances_api_controller.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "social/publisher/sdk/tv_plug_controller.h"
#include "social/time_limit.h"

namespace velkor::social {

// The listener captures `services` by value and not the controller, and fetches the balances anew
// at each close of a web view.
TEvashSdkController::TEvashSdkController(TVPlugController& bridge, Dependencies services, CoroutineRunner& runner,
                                         Named<Logger, "SOCIAL"> log)
    : bridge_(bridge),
      services_(services),
      runner_(runner),
      log_(log),
      webViewClose_(services.Get<EventManager>().webViewCloseSignal.AddListener(
          [services] { services.Get<player::BalancesApiController>().GetBalances(); })),
      tasks_(runner) {}

Task<> TEvashSdkController::CoInit() {
  // The flag is set before any work, so a second call returns at once, even while the first still
  // waits for its frame.
  if (std::exchange(isInitialized_, true)) co_return;
  const auto& settings = services_.Get<TevashPlusSettings>();
  settings.IsValid();  // for its log line; the plug-in decides what it can do without
  bridge_.Initialize(settings.BuildProperties());
  co_await NextFrame();
}

Task<std::optional<std::string>> TEvashSdkController::CoAsk(std::function<void(TVEventHandler)> call, double seconds) {
  struct Outcome {
    bool isAnswered = false;
    std::optional<std::string> result;
  };
  // Shared with both listeners, because an answer may come after the time limit, when this
  // coroutine has ended. It then writes to an object that still exists.
  const auto outcome = std::make_shared<Outcome>();
  call({[outcome](const std::string& result) { *outcome = {true, result}; },
        [outcome](const std::string&) { *outcome = {true, {}}; }});
  const TimeLimit limit(runner_, seconds);
  co_await Until([&] { return outcome->isAnswered || limit.HasPassed(); });
  if (!outcome->isAnswered) log_.Error("The publisher's plug-in didn't answer in time.");
  co_return outcome->result;
}

Task<> TEvashSdkController::CoLogin() {
  // HasPermissions returns only what is missing, so the permission dialog is skipped when that
  // list is empty. A refusal or a timeout ends the login with the old session cleared.
  if (const auto missing = bridge_.HasPermissions({"READ_PHONE_STATE", "GET_ACCOUNTS"}); !missing.empty()) {
    if (!co_await CoAsk([&](TVEventHandler handler) { bridge_.GrantPermissions(missing, std::move(handler)); },
                        kSdkDialogSeconds)) {
      log_.Error("grant permission fail");
      co_return Clear();
    }
    log_.Info("grant permission success");
  }
  const auto result =
      co_await CoAsk([this](TVEventHandler handler) { bridge_.Login(std::move(handler)); }, kSdkDialogSeconds);
  // The former member and token stay in use until the plug-in has answered or the time is up. They
  // go whatever the outcome, so a failed login leaves the player signed out.
  Clear();
  if (result) ReadLogin(*result);
}

// The member is built in a local and the fields are set last, so an exception while reading it
// leaves the cleared state from CoLogin.
void TEvashSdkController::ReadLogin(const std::string& result) try {
  log_.Info("tevash sdk login success");
  const Json value = Json::Parse(result)["value"];
  SocialUser member;
  member.FromTEvashDictionary(value["member"]);
  member.avatarUrl = value["member"]["profile_img_url"].AsText("");
  member_ = std::move(member);
  accessToken_ = value["access_token"].AsText("");
} catch (const std::exception&) {
  log_.Error("Failed to parse login response.");
}

Task<> TEvashSdkController::CoLogout() {
  // Cleared before the plug-in is asked, so the player counts as signed out even if the plug-in
  // fails or doesn't answer.
  Clear();
  co_await CoAsk([this](TVEventHandler handler) { bridge_.Logout(std::move(handler)); }, kSdkCallSeconds);
}

void TEvashSdkController::Clear() {
  member_.reset();
  accessToken_.clear();
}

ISocialSdkController::Users TEvashSdkController::NoUsers() {
  if (!std::exchange(hasExplainedNoUsers_, true)) log_.Info("The regional publisher offers no friends or other users.");
  return std::vector<SocialUser>();
}

}  // namespace velkor::social
