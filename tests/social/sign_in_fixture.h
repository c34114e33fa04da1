/*
 * Runs the client's sign-in code against a game server that lives in the same fixture, so a test
 * can play both sides of a login. StartProgram chooses the flow controller under test, builds a
 * fresh context whose modules AddModules supplies, then waits for the flow to initialise and for
 * an anonymous account. Tasks advance in Wait, which moves the manual clock and the frames
 * together; the server is built on that same clock. Dialogs end in ClosedDialogs, and restarts and
 * player resets are counted, so a test can check what a login led to.
 */
#pragma once

#include "analytics/analytics_bindings.h"
#include "base/time/device_clock.h"
#include "framework/event_manager.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/player_resetter.h"
#include "network/account/stored_credentials.h"
#include "server/game_server.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_sdk_controller.h"
#include "social/social_bindings.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/direct_transport.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace velkor::social {

/// Closes each dialog at once, and remembers its title or asset.
struct ClosedDialogs final : ui::ILegacyDialogFactory, ui::IDialogQueueManager {
  void ShowDialog(ui::DialogRank, const ui::GenericDialog& dialog) override { titles.push_back(dialog.title); }
  void ShowCustomGenericDialog(ui::DialogRank, std::string, const ui::GenericDialog&) override {}
  void ShowDialog(ui::DialogRank, const Template&, std::string, std::function<void(ui::Dialog&)>) override {}
  void ShowDialog(ui::DialogRank, const Template&, std::string, const ui::GenericDialog&) override {}
  TaskHandle ShowDialogInAssetBundle(ui::DialogRank, std::string, std::string asset, std::function<void(ui::Dialog&)>,
                                     std::function<void()>) override {
    titles.push_back(asset);
    return {};
  }

  TaskHandle AddDialog(std::unique_ptr<ui::IQueuedDialog>) override { return {}; }
  ui::IActiveDialog* CurrentDialog() const override { return nullptr; }
  bool IsCurrentDialog(const sequencer::EventAction&) const override { return false; }
  bool IsDialogVisible() const override { return false; }
  bool IsDialogDue() const override { return false; }
  TaskHandle CloseCurrentDialog(bool, const sequencer::EventActionCallbackParams*) override { return {}; }
  TaskHandle AdvanceCurrentDialog() override { return {}; }
  void ChangePageCurrentDialog(int) override {}
  void DeactivateActiveDialog() override {}
  bool OnAndroidBackButtonPressed() override { return false; }
  // The queue reports itself empty here and finished in AreDialogsFinished, so code that polls
  // either one goes straight on.
  bool QueueIsEmpty() const override { return true; }
  bool QueueContainsDialog(const sequencer::EventAction&, bool) const override { return false; }
  void RemoveQueuedDialog(const sequencer::EventAction&) override {}
  void RemoveUnasked(const sequencer::EventAction&) override {}
  void CleanQueue() override {}
  void DismissAllDialogs() override {}
  bool AreDialogsFinished() const override { return true; }
  TaskHandle WaitForAllDialogsFinished() override { return {}; }
  std::vector<std::string> GetQueuedBundleDependencies() const override { return {}; }
  Subscription SuppressDialogsUnderPriority(ui::DialogsHeldBackBy) override { return {}; }
  TaskHandle DrainSuppressionQueue() override { return {}; }
  ui::DialogPriority GetAllowedPriority() const override { return {}; }

  // Titles and asset names share one list in the order of the calls; dialogs that come through the
  // other overloads leave no entry.
  std::vector<std::string> titles;
};

/// A client that can sign in, and the real game server, which plays the social network, too.
struct SignInTest : network::ClientTest {
  SignInTest() { configProgram.resources.AddFolder("content/resources"); }
  // Quit runs here because the transport, server and clock below still exist at this point; they
  // are destroyed before the base class's destructor begins.
  ~SignInTest() override { Quit(); }

  /// As at the program's start: the partner first, then an account.
  template <class Controller>
  void StartProgram() {
    // AddModules calls bindFlow, so it must be set before the context is built. The rebinding
    // makes both interfaces lead to the chosen Controller.
    bindFlow = [](TestModule& module) {
      module.Rebind<network::ISignInFlow>().template Bind<ISocialAuthFlowController>().template To<Controller>();
    };
    // A second call in one test starts over: the former context goes first, then its
    // subscriptions, and the += below fills an empty set again.
    context.reset();
    listening = {};
    StartContext(transport, gameServer.Url());
    // The listener counts the restart and still returns load's own result, so the reloading goes
    // ahead.
    listening += Get<EventManager>().restartAppWithLoadAndStartup.AddListener([this](const auto& load) {
      ++restarts;
      return load();
    });
    listening += Get<EventManager>().resetPlayerStateSignal.AddListener([this] { ++resets; });
    Wait(Flow().Init());
    Wait(Get<network::AnonymousAccountCreater>().CreateAnonymousAccount());
  }
  void AddModules(Context& root) override {
    configProgram.AddTo(root);
    root.AddModule<analytics::AnalyticsBindings>();
    root.AddModule<SocialBindings>();
    root.AddModule<TestModule>([this](TestModule& module) {
      module.Bind<ui::ILegacyDialogFactory>().To(dialogFactory);
      module.Bind<ui::IDialogQueueManager>().To(dialogFactory);
      bindFlow(module);
    });
  }

  void Wait(const TaskHandle& task) {
    // Each turn moves the clock and the frames by the same tenth of a second, so 3000 turns give a
    // task at most 300 seconds of test time. A task that still runs then fails the check below,
    // but the test carries on.
    for (int frame = 0; frame < 3000 && task.IsRunning(); ++frame) {
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
    EXPECT_EQ(task.Outcome(), TaskOutcome::Finished);
  }

  ISocialAuthFlowController& Flow() { return Get<ISocialAuthFlowController>(); }
  ISocialSdkController& Sdk() { return Get<ISocialSdkController>(); }
  const network::StoredCredentials& Credentials() { return Get<network::StoredCredentials>(); }
  std::string Account() { return Credentials().GetQvaId(); }

  /// What comes of the next logins at the social network.
  void SetNextLogin(const Json& outcome) {
    // The outcome travels as a post through the client's own transport, and Wait returns once the
    // server has answered, so a login started afterwards finds it in place.
    Wait(context->Runner().Start(CoPost(network::Request::Post(gameServer.Url() + "social-network/next", outcome))));
  }

  // Members are built in the order of their declaration: the server takes the clock and the
  // transport takes the server, so these must stay in this order.
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  config::ConfigProgram configProgram;
  ClosedDialogs dialogFactory;
  TestModule::Bindings bindFlow;
  server::GameServer gameServer{{.seed = 1}, clock};
  DirectTransport transport{frames, gameServer};
  // StartProgram doesn't set these back to zero, so they add up when one test starts the program
  // twice.
  int restarts = 0, resets = 0;

 private:
  Task<> CoPost(network::Request request) {
    Answer<network::HttpReply> answer;
    // The subscription lives in the coroutine's frame until the reply has resumed it.
    const Subscription call = transport.Send(request, answer.Giver());
    co_await answer;
  }
};

}  // namespace velkor::social
