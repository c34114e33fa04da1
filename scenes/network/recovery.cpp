/*
 * Lets a real client talk to a game server in the same process and shows how it recovers from
 * trouble. Play wires the two together, replaces the transport and the error dialogs with its own,
 * and writes each signal and dialog on the stage. The coroutine then sets one kind of trouble per
 * step, makes a call and checks whether it was answered in the end. The steps build on each other:
 * the account comes first, then the session, then what disturbs it.
 */
#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/time/device_clock.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "framework/framework_bindings.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/stored_credentials.h"
#include "network/controllers/api_controller.h"
#include "network/heartbeat_manager.h"
#include "network/i_network_error_handler.h"
#include "network/network_bindings.h"
#include "network/session_controller.h"
#include "scenes/stage.h"
#include "server/game_server.h"
#include "tests/support/direct_transport.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"

namespace velkor::scenes {
namespace {

using namespace network;
using server::Misbehaviour;
using server::Trouble;

// Makes the one call that the steps send. Its path is the one CoCall sets the trouble for; the two
// must stay the same.
struct Greeter : ApiController {
  explicit Greeter(ApiDependencies& api) : ApiController(api, "heartbeat") {}
  ApiCall<Json> Greet() { return Send<Json>(Essential, MayBeEmpty, Request::Get(GetPath())); }
};

/// A client and its server, and on the stage what the player notices of them.
class Play final : INetworkErrorHandler {
 public:
  explicit Play(Stage& stage) : stage_(stage), text_(stage.AddText("", {0, 0}, 36)) {
    // The server is a member and so exists before this body runs; its address goes into the
    // configuration before the context starts.
    WriteFile(folder_ / "AppConfig.json",
              Json::Object({{"NETWORK_ENDPOINT", server_.Url()}, {"SOCIAL_AUTH_PROVIDER", "Facebook"}}).ToText());
    context_->AddValueBinding(stage.Frames());
    context_->AddValueBinding(device_);
    context_->AddValueBinding(prefs_);
    context_->AddValueBinding(config_);
    context_->AddModule<FrameworkBindings>();
    context_->AddModule<NetworkBindings>();
    // Comes after the modules, because Rebind replaces what they have bound: requests go to the
    // server in this process, and dialogs come to this object.
    Start(*context_, [this](TestModule& module) {
      module.Rebind<HttpTransport>().To(transport_).CrossContext();
      // The base is private, so the conversion is possible only inside this class; the cast makes
      // it here.
      module.Rebind<INetworkErrorHandler>().To(static_cast<INetworkErrorHandler&>(*this)).CrossContext();
    });
    EventManager& events = Get<EventManager>();
    // From here on everything the client announces becomes a line on the stage, in the order in
    // which it happens.
    listening_ += events.showWaitingAlertSignal.AddListener([this](auto&...) { Say("A waiting sign appears."); });
    listening_ += events.hideWaitingAlertSignal.AddListener([this](auto&) { Say("The waiting sign goes."); });
    listening_ += events.fatalFailureSignal.AddListener([this] { Say("DIALOG: connection error, then a restart."); });
    listening_ += events.serverMaintenanceSignal.AddListener([this] { Say("DIALOG: maintenance."); });
    listening_ += events.upgradeRequiredSignal.AddListener([this] { Say("DIALOG: a new version is needed."); });
    listening_ += Get<SessionController>().SessionStartedSignal().AddListener(
        [this](const SessionResponse&) { Say("A session begins."); });
  }

  template <class T>
  T& Get() {
    return context_->Get<T>();
  }

  void Say(const std::string& line) {
    lines_.push_back(line);
    // Keeps the last twelve lines: the thirteenth pushes out the first.
    if (lines_.size() > 12) lines_.erase(lines_.begin());
    text_.SetText(fmt::format("{}", fmt::join(lines_, "\n")));
  }

  /// A call while the server misbehaves in that way; whether it was answered.
  Task<bool> CoCall(Misbehaviour misbehaviour) {
    misbehaviour.path = "heartbeat";
    // Set before the call is sent, so that this call is the one to meet it.
    server_.Misbehave(std::move(misbehaviour));
    Greeter greeter(Get<ApiDependencies>());
    // Waits through all that the client does about the trouble, dialogs and repetitions included;
    // the result is the final one.
    const bool isAnswered = bool(co_await greeter.Greet());
    Say(isAnswered ? "The call is answered." : "The call has failed.");
    co_return isAnswered;
  }

 private:
  // Plays the player: writes down the dialog and makes the choice at once, so no step waits for a
  // tap. For the dialogs with two choices the second is ignored, which means that the player never
  // gives up.
  void Ask(std::string_view dialog, const Action& choice) {
    Say(fmt::format("DIALOG: {}. The player tries again.", dialog));
    choice();
  }
  void ShowNetworkTimeoutDialog(Action retry, Action) override { Ask("the server doesn't answer", retry); }
  void ShowNetworkErrorDialog(Action dismissed) override { Ask("connection error", dismissed); }
  void ShowNetworkUnreachableDialog(Action retry, Action) override { Ask("no connection", retry); }
  void ShowCoreUserForgottenDialog(Action dismissed) override { Ask("account forgotten", dismissed); }
  void ShowSignInNeededDialog(Action retry) override { Ask("sign-in needed", retry); }
  // Offers no choice, so it is only written down.
  void ShowRequestFailedNotice(bool) override { Say("NOTICE: that didn't work."); }

  // The members are built in this order and destroyed in reverse. The log comes first and so
  // outlives all that may write to it. The server needs the clock, the transport the server, and
  // device and configuration the folder.
  LogCapture log_;  // failures are part of the play
  Stage& stage_;
  Text& text_;
  std::vector<std::string> lines_;
  DeviceClock clock_;
  server::GameServer server_{{.seed = 1}, clock_};
  DirectTransport transport_{stage_.Frames(), server_};
  TemporaryFolder folder_;
  Device device_{stage_.Frames(), folder_.Path()};
  PlayerPrefs prefs_{stage_.Frames().Tasks()};
  ConfigManager config_{folder_.Path(), prefs_};
  // After everything that is bound to it by the constructor, so those objects are still there when
  // it is released.
  Context::Pointer context_ = Context::Create(stage_.Frames().Tasks());
  // Last, so that it goes first and no signal reaches Say while the other members are being
  // destroyed.
  Subscriptions listening_;
};

}  // namespace

Task<> CoNetworkRecovery(Stage& stage) {
  Play play(stage);
  co_await stage.Step("The first start makes an account");
  co_await play.Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  play.Say("Account " + play.Get<StoredCredentials>().GetQvaId() + " is stored.");

  co_await stage.Step("The first call opens a session");
  // A delay of 0 seconds is no trouble at all; CoCall needs one to be named.
  EXPECT_TRUE(co_await play.CoCall({.trouble = Trouble::Delay, .seconds = 0}));

  co_await stage.Step("A quiet player's session is kept alive");
  // Added before the heartbeats start, and for one time only, so that later ones don't fill the
  // page.
  Subscription beats =
      play.Get<EventManager>().networkSessionExtendedSignal.AddOnce([&play] { play.Say("Heartbeat."); });
  play.Get<HeartbeatManager>().Start(2);
  // Nothing is expected here: the heartbeat is seen on the stage alone.
  co_await RealSeconds(3);

  co_await stage.Step("The server ends the session");
  // A refusal with 401 must not reach the caller: the client has to get over it and still bring an
  // answer within the same call.
  EXPECT_TRUE(co_await play.CoCall({.trouble = Trouble::Status, .status = 401}));

  co_await stage.Step("The server fails once");
  EXPECT_TRUE(co_await play.CoCall({.trouble = Trouble::Status, .status = 500}));

  co_await stage.Step("The server takes the call and says nothing");
  // No answer is not a failure at once; the handler above takes the retry whenever a dialog offers
  // it.
  EXPECT_TRUE(co_await play.CoCall({.trouble = Trouble::NoAnswer}));

  co_await stage.Step("A hotel's network answers in its place");
  // A web page with no sense for the client has to count as trouble, not as an answer.
  EXPECT_TRUE(co_await play.CoCall({.trouble = Trouble::Html}));

  co_await stage.Step("The server is being repaired");
  // Here the call has to fail: 418 is this server's sign of maintenance, which trying again
  // doesn't cure.
  EXPECT_FALSE(co_await play.CoCall({.trouble = Trouble::Status, .status = 418}));

  co_await stage.Step("The client is too old");
  // The body tells the reason along with the 403; this call, too, must end without an answer.
  EXPECT_FALSE(co_await play.CoCall(
      {.trouble = Trouble::Status, .status = 403, .body = Json::Object({{"UpgradeRequired", true}})}));
}

}  // namespace velkor::scenes
