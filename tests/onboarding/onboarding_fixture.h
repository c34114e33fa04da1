#pragma once

#include "engine/input/input.h"
#include "framework/prefs/player_prefs.h"
#include "onboarding/age_gate/i_age_gate_controller.h"
#include "onboarding/terms/i_gdpr_controller.h"
#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <functional>
#include <string>
#include <string_view>

namespace velkor::onboarding {

/// The whole client with its tutorials. A test turns on the age gate or the terms, edits documents, and then starts it.
struct OnboardingTest : HudTest {
  OnboardingTest() {
    showsOnboarding = true;
    dismissesMessages = false;
    bind = [this](TestModule& module) {
      documents.Bind(module);
      if (!asksForAge) module.Rebind<IAgeGateController>().To<NoAgeGate>().CrossContext();
      if (!asksForTerms) module.Rebind<IGdprController>().To<NoTerms>().CrossContext();
      if (bindMore) bindMore(module);
    };
  }
  ~OnboardingTest() override { StopProgram(); }
  void SetUp() override {}

  void Edit(const std::string& id, std::string_view json) { documents.edited[id] = Json::Parse(json); }
  void Remove(const std::string& id) { documents.edited[id] = Json(); }
  bool Shows(std::string_view names, double seconds = 15) {
    return RunUntil([&] { return FindActive(names); }, seconds);
  }
  bool Hides(std::string_view names, double seconds = 5) {
    return RunUntil([&] { return !FindActive(names); }, seconds);
  }
  /// Taps a dialog's button once the dialog has stopped moving.
  testing::AssertionResult TapInDialog(std::string_view names, double seconds = 15) {
    RunUntil(
        [&] {
          const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
          return FindActive(names) && dialog && !dialog->IsOpening();
        },
        seconds);
    return Tap(names, 1);
  }
  void TapNothing() {
    engine->scene.System<Input>().PressFinger(0, {1, 300});
    RunFrame();
    engine->scene.System<Input>().LiftFinger(0);
    RunFrame();
  }
  bool ReachesLobby() { return Shows("LanternMoor"); }
  PlayerPrefs& Prefs() { return Get<PlayerPrefs>(); }

  /// Makes an account of that level, without meeting anything on the way, and starts again.
  void StartAtLevel(int level) {
    showsOnboarding = false;
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    Prefs().SaveAndWait();
    server::Account& account = ServerAccount();
    StopProgram();
    account.level = level;
    showsOnboarding = true;
    StartProgram();
  }

  bool asksForAge = false, asksForTerms = false;
  std::function<void(TestModule&)> bindMore;
  EditedDocuments documents{*this};
};

}  // namespace velkor::onboarding
