#pragma once

#include "engine/scene/game_object.h"
#include "meta/saga/model/saga_quest_model.h"
#include "network/account/i_sign_in_flow.h"
#include "player/player_progress_manager.h"
#include "server/quests/quest_engine.h"
#include "server/saga/journey.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <chrono>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::meta {

/// Plays the saga's challenges in the whole client.
struct SagaChallengeTest : SlotTest {
  using Names = std::vector<std::string>;

  SagaChallengeTest() {
    frameTime = std::chrono::milliseconds(100);
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  ~SagaChallengeTest() override { StopProgram(); }

  /// Makes an account of that level which has completed these nodes at "d1", and leaves the program stopped.
  void CreatePlayer(std::initializer_list<std::string> completed = {}, int level = 20) {
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    accountId = Get<player::PlayerProgressManager>().AccountId();
    StopProgram();
    server.GetWorld().accounts.Find(accountId)->level = level;
    server::Player player = ServerPlayer();
    for (const std::string& node : completed) server::Journey(player).MarkCompleted(IdOf(node));
  }
  /// Before `CreatePlayer`.
  void SignIn() {
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    Get<network::ISignInFlow>().Login("test");
    RunFor(10);
  }
  static server::ChallengeId IdOf(const std::string& node) { return {node.substr(0, 2), node, "d1"}; }
  server::Player ServerPlayer() { return {server.GetWorld(), *server.GetWorld().accounts.Find(accountId)}; }

  /// Starts the node's challenge on the server with one spin, in any game, which completes it or else fails it.
  void StartShortChallenge(const std::string& node, bool isWon = true) {
    const Json task = Json::Object({{"TaskId", "t1"}, {"Type", "Spin"}, {"Goal", isWon ? 1 : 2}});
    server::Player player = ServerPlayer();
    server::StartChallenge(player, IdOf(node),
                           Read<server::ChallengeRules>(Json::Object({{"Spins", 1}, {"Tasks", Json::Array({task})}})));
  }
  /// "z1_n1 d1"; empty when none runs.
  std::string RunningOnServer() {
    const auto id = server::RunningChallenge(ServerPlayer());
    return id ? id->nodeId + " " + id->difficultyId : "";
  }

  /// The name of the dialog that takes taps now, if any.
  std::string OpenDialog() {
    const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    return dialog && !dialog->IsOpening() && !dialog->IsClosing() ? dialog->Object().Name() : "";
  }
  testing::AssertionResult WaitForDialog(std::string_view name) {
    return testing::AssertionResult(RunUntil([&] { return OpenDialog() == name; }, 30))
           << "The dialog is \"" << OpenDialog() << "\", not " << name;
  }
  testing::AssertionResult TapIn(const std::string& dialog, const std::string& button) {
    const testing::AssertionResult shown = WaitForDialog(dialog);
    return shown ? Tap(dialog + "/" + button) : shown;
  }
  testing::AssertionResult StartLosingSpin() {
    Force({"NoWin"});
    const testing::AssertionResult tapped = Tap("SpinButton");
    return tapped ? WaitFor(slots::SpinState::Spinning, 1) : tapped;
  }

  /// Confirms each dialog until `isDone`, but closes a challenge dialog. Returns their names.
  Names ReadDialogsUntil(const std::function<bool()>& isDone) {
    Names names;
    Ref<GameObject> last;
    const auto read = [&] {
      if (isDone()) return true;
      const std::string name = OpenDialog();
      if (name.empty()) return false;
      GameObject& dialog = Get<ui::IDialogQueueManager>().CurrentDialog()->Object();
      if (std::exchange(last, dialog).Get() != &dialog) names.push_back(name);
      Tap(name + (name == "SagaChallengeDialog" ? "/NP-closeButton" : "/Ok"), 0.5);
      return false;
    };
    EXPECT_TRUE(RunUntil(read, 120)) << "after " << testing::PrintToString(names);
    return names;
  }
  Names ReadDialogsOfSpin() {
    return ReadDialogsUntil([this] {
      return IsIn(slots::SpinState::WaitingForInput) && Get<ui::IDialogQueueManager>().AreDialogsFinished();
    });
  }

  EditedDocuments documents{*this};
  std::string accountId;
};

}  // namespace velkor::meta
