/*
 * Builds the client's real services for a test and replaces what lies at their edges: the HTTP
 * transport and the player's dialogs. What the services send reaches ScriptedServer, which records
 * it and answers by path in the network step of a frame. ClientTest notes dialogs and signals and
 * chooses for the player, while NetworkTest adds answers for accounts, sessions and heartbeats.
 * Time moves when a test runs frames, and the context has to end before the transport that it
 * uses.
 */
#pragma once

#include "base/files.h"
#include "base/json/json.h"
#include "base/log/log_capture.h"
#include "engine/device/device.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/framework_bindings.h"
#include "framework/prefs/player_prefs.h"
#include "network/i_network_error_handler.h"
#include "network/network_bindings.h"
#include "network/transport/http_transport.h"
#include "network/transport/request.h"
#include "player/player_feature.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::network {

inline HttpReply JsonReply(std::string body, int status = 200) {
  return {status, {{"content-type", "application/json; charset=utf-8"}}, std::move(body)};
}

/// A game server without a network. It answers in the frame after a request, or never.
class ScriptedServer final : public HttpTransport {
 public:
  using Answer = std::function<std::optional<HttpReply>(const Request&)>;

  explicit ScriptedServer(FrameLoop& frames)
      : frames_(frames.At(FrameStep::Network).AddListener([this] { Reply(); })) {}

  Subscription Send(const Request& request, std::function<void(HttpReply)> done) override {
    requests.push_back(request);
    // Requests are known by number, as positions shift when others leave the list. Ending a
    // subscription after its reply finds no such number and changes nothing. The record in
    // requests also keeps those that were withdrawn.
    const int number = ++lastNumber_;
    waiting_.push_back({number, request, std::move(done)});
    return Subscription([this, number] { std::erase_if(waiting_, [&](auto& one) { return one.number == number; }); });
  }

  /// How many requests went to that path, without its query.
  size_t Count(std::string_view path) const { return Find(path).size(); }
  std::vector<Request> Find(std::string_view path) const {
    std::vector<Request> found;
    std::ranges::copy_if(requests, std::back_inserter(found), [&](auto& one) { return PathOf(one) == path; });
    return found;
  }
  size_t InFlight() const { return waiting_.size(); }

  /// By path below the root. Paths without an answer get status 404.
  std::map<std::string, Answer, std::less<>> answers;
  std::vector<Request> requests;

 private:
  struct Waiting {
    int number;
    Request request;
    std::function<void(HttpReply)> done;
    // Set once the request has been put to its answer. One that got no reply stays in flight with
    // it and isn't asked again.
    bool isUnanswered = false;
  };

  static std::string PathOf(const Request& request) {
    const std::string path = request.uri.substr(request.uri.find('/', request.uri.find("//") + 2) + 1);
    return path.substr(0, path.find('?'));
  }

  void Reply() {
    // The number of turns is fixed at the start, so callbacks that send again can't keep the frame
    // from ending.
    for (size_t left = waiting_.size(); left > 0; --left) {
      // Searched anew each turn, since a callback may add or remove requests and make iterators
      // invalid.
      const auto next = std::ranges::find(waiting_, false, &Waiting::isUnanswered);
      if (next == waiting_.end()) return;
      next->isUnanswered = true;
      const auto answer = answers.find(PathOf(next->request));
      std::optional<HttpReply> reply = answer == answers.end() ? HttpReply{404} : answer->second(next->request);
      if (!reply) continue;
      // The callback is taken out and its entry erased before the call, because it may send or end
      // requests and so change the list under it.
      const auto done = std::move(next->done);
      waiting_.erase(next);
      done(*std::move(reply));
    }
  }

  std::vector<Waiting> waiting_;
  int lastNumber_ = 0;
  // Declared last, so it ends first and no frame can reach a list that is already gone.
  Subscription frames_;
};

/// The real services, from the controllers down to the transport, in time that only the test moves.
struct ClientTest : testing::Test, INetworkErrorHandler {
  void StartContext(HttpTransport& transport, std::string_view endpoint) {
    // The settings and the online state are in place before the services are made, so that these
    // find them when they start.
    WriteFile(folder / "AppConfig.json",
              Json::Object({{"NETWORK_ENDPOINT", endpoint}, {"SOCIAL_AUTH_PROVIDER", "Facebook"}}).ToText());
    device.SetOnline(true);
    context = Context::Create(frames.Tasks());
    context->AddValueBinding(frames);
    context->AddValueBinding(device);
    context->AddValueBinding(prefs);
    context->AddValueBinding(config);
    context->AddModule<FrameworkBindings>();
    context->AddModule<NetworkBindings>();
    FeatureRegistry features;
    player::AddPlayer(features);
    for (const auto makeModule : features.RootModules()) context->AddModule(makeModule());
    AddModules(*context);
    // Puts the test's transport and this struct, as the error handler, in place of what the
    // modules bound.
    Start(*context, [&](TestModule& module) {
      module.Rebind<HttpTransport>().To(transport).CrossContext();
      module.Rebind<INetworkErrorHandler>().To(static_cast<INetworkErrorHandler&>(*this)).CrossContext();
    });
    Listen();
  }

  /// Ends the program: its last files are written then, and its services end, while what they use is there.
  void Quit() {
    context.reset();
    frames.Run(0);
  }

  /// For tests of modules that build on this one; they start the context once more.
  virtual void AddModules(Context&) {}

  template <class T>
  T& Get() {
    return context->Get<T>();
  }

  LogCapture log;
  FrameLoop frames;
  PlayerPrefs prefs{frames.Tasks()};
  TemporaryFolder folder;
  ConfigManager config{folder.Path(), prefs};
  Device device{frames, folder.Path()};
  // Read when a dialog is shown, so a test can change it between two dialogs.
  bool playerRetries = true;
  // What the player has seen.
  std::vector<std::string> dialogs, signals;
  // Starts less completions, so 0 means that each shown request was also hidden again.
  int requestsShown = 0;
  bool isAlertShown = false;
  // Declared after the objects bound to it, so that it is destroyed before them.
  Context::Pointer context;
  Subscriptions listening;

 private:
  void Listen() {
    EventManager& events = Get<EventManager>();
    // The listener keeps its own copy of the name, since the argument is gone by the time a signal
    // comes.
    const auto note = [this](std::string name) { return [this, name] { signals.push_back(name); }; };
    listening += events.fatalFailureSignal.AddListener(note("fatal failure"));
    listening += events.accountResetSignal.AddListener(note("account reset"));
    listening += events.upgradeRequiredSignal.AddListener(note("upgrade"));
    listening += events.serverMaintenanceSignal.AddListener(note("maintenance"));
    listening += events.multipleDeviceActivitySignal.AddListener([this] {
      signals.push_back("other device");
      return TaskHandle();
    });
    listening += events.networkRequestStartSignal.AddListener([this] { ++requestsShown; });
    listening += events.networkRequestCompleteSignal.AddListener([this] { --requestsShown; });
    listening += events.showWaitingAlertSignal.AddListener([this](auto&...) { isAlertShown = true; });
    listening += events.hideWaitingAlertSignal.AddListener([this](auto&) { isAlertShown = false; });
  }

  // Notes the dialog and runs the choice at once, inside the call that shows it. Dialogs with one
  // way out pass the same action twice.
  void Choose(std::string dialog, const Action& retry, const Action& cancel) {
    dialogs.push_back(std::move(dialog));
    (playerRetries ? retry : cancel)();
  }
  void ShowNetworkTimeoutDialog(Action retry, Action cancel) override { Choose("timeout", retry, cancel); }
  void ShowNetworkErrorDialog(Action dismissed) override { Choose("error", dismissed, dismissed); }
  void ShowNetworkUnreachableDialog(Action retry, Action cancel) override { Choose("unreachable", retry, cancel); }
  void ShowCoreUserForgottenDialog(Action dismissed) override { Choose("forgotten", dismissed, dismissed); }
  void ShowSignInNeededDialog(Action retry) override { Choose("sign in", retry, retry); }
  void ShowRequestFailedNotice(bool) override { dialogs.emplace_back("notice"); }
};

/// With a server whose every answer the test writes.
struct NetworkTest : ClientTest {
  NetworkTest() {
    server.answers["users/device"] = [](auto&) {
      return JsonReply(R"({"Id":"7","Password":"s3cret-password","QvaId":"1001"})");
    };
    server.answers["session"] = [this](auto&) {
      // Doubled braces are literal ones for the formatter. The counter is raised first, so the
      // first session has the token ending in 1.
      return JsonReply(fmt::format(R"({{"AccountId":"1001","AccessToken":"s3cret-token-{}","SessionId":"abc",)"
                                   R"("HeartbeatIntervalSeconds":300,"ServerTime":"2024-03-05T12:00:00Z"}})",
                                   ++sessions));
    };
    server.answers["heartbeat"] = [](auto&) { return JsonReply(R"({"ServerTime":"2024-03-05T13:00:00Z"})"); };
    // Comes after the answers, so that a request sent during the start doesn't get 404. A derived
    // fixture's AddModules isn't in effect during this constructor.
    StartContext();
  }
  // The server is a member here and dies before the base's context, whose services still refer to
  // it, so the context is ended first.
  ~NetworkTest() override { Quit(); }

  void StartContext() { ClientTest::StartContext(server, "https://game.example/"); }

  /// Runs a task to its end, or for ten minutes.
  TaskOutcome Run(Task<> task) {
    const TaskHandle started = context->Runner().Start(std::move(task));
    // 6000 frames of 0.1 seconds make the ten minutes, which pass in frame time and not in real
    // time.
    for (int frame = 0; frame < 6000 && started.IsRunning(); ++frame) frames.Run(0.1);
    return started.Outcome();
  }

  ScriptedServer server{frames};
  int sessions = 0;
};

}  // namespace velkor::network
