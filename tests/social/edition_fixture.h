/*
 * Starts the client on a chosen edition and drives it through sign-in, taps and direct messages to
 * the server. `StartAtHome` comes before the sign-in and the taps, which need a running program,
 * while `Tell` also works ahead of it. Called again, `StartAtHome` starts the program anew, for
 * tests of what outlives a restart. A failed ASSERT leaves only the helper it is in, not the test
 * that called it.
 */
#pragma once

#include "engine/text/text.h"
#include "network/account/stored_credentials.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_auth_flow_controller.h"
#include "tests/support/program_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::social {

/// The whole client, and the local server as its provider.
struct EditionTest : ProgramTest {
  void StartAtHome(std::string name) {
    edition = std::move(name);
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    Settle();
  }
  /// Until no dialog is left.
  void Settle() {
    // A dialog may be asked for a moment after the last step, and a queue that is still empty
    // would end the wait below at once.
    RunFor(1);
    ASSERT_TRUE(RunUntil([this] { return IsHome() && Get<ui::IDialogQueueManager>().AreDialogsFinished(); }));
  }
  void SignIn() {
    const TaskHandle login = Flow().Login("test");
    ASSERT_TRUE(RunUntil([&login] { return !login.IsRunning(); }));
    Settle();
    ASSERT_TRUE(Flow().IsLoggedIn());
  }
  void TapInMenu(std::string_view entry) {
    ASSERT_TRUE(Tap("MenuButton"));
    ASSERT_TRUE(Tap(entry));
  }
  /// Once the dialog has arrived.
  testing::AssertionResult TapInDialog(std::string_view names, double seconds = 10) {
    RunUntil([&] { return FindActive(names); }, seconds);
    RunFor(0.5);
    return Tap(names);
  }
  // Goes straight to the server object, past the test's `interceptor`.
  void Tell(std::string path, const Json& body) {
    ASSERT_EQ(
        server.Answer({.method = "POST", .path = std::move(path), .query = {}, .headers = {}, .body = body.ToText()})
            .status,
        200);
  }

  ISocialAuthFlowController& Flow() { return Get<ISocialAuthFlowController>(); }
  std::string Account() { return Get<network::StoredCredentials>().GetQvaId(); }
  Decimal Credits() { return Get<player::PlayerProgressManager>().GetBalances().credits; }
  std::string TextOf(std::string_view names) {
    const GameObject* object = FindActive(names);
    return object ? object->Require<Text>().GetText() : "";
  }
};

}  // namespace velkor::social
