#pragma once

#include "framework/event_manager.h"
#include "tests/support/program_fixture.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/view_locker_manager.h"

#include <string>
#include <utility>
#include <vector>

namespace velkor::ui {

/// The whole client on the home screen, with a player who presses nothing by themselves.
struct DialogFixture : ProgramTest {
  void SetUp() override {
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    dismissesMessages = false;
    RunFor(1);
  }

  EventManager& Events() { return Get<EventManager>(); }
  IDialogQueueManager& Queue() { return Get<IDialogQueueManager>(); }
  ILegacyDialogFactory& Factory() { return Get<ILegacyDialogFactory>(); }
  bool IsWaitingAlertShown() { return Get<IAlertManager>().IsDialogVisible(); }

  static GenericDialog Message(std::string title) {
    GenericDialog dialog;
    dialog.useKeys = false;
    dialog.title = std::move(title);
    dialog.ok = "Yes";
    dialog.cancel = "No";
    return dialog;
  }
  void Show(DialogRank rank, std::string title) { Factory().ShowDialog(rank, Message(std::move(title))); }

  /// Once animations have ended: the current dialog's title, as its key if it has one; empty without a dialog.
  std::string Title() {
    RunFor(0.9);
    const auto* dialog = dynamic_cast<Dialog*>(Queue().CurrentDialog());
    if (!dialog) return {};
    return dialog->GetTitleKey().empty() ? dialog->GetTitle() : dialog->GetTitleKey();
  }
  /// Taps "Ok" until no dialog is left, and returns their titles.
  std::vector<std::string> DismissAll() {
    std::vector<std::string> titles;
    for (std::string title; titles.size() < 10 && !(title = Title()).empty(); titles.push_back(title)) {
      EXPECT_TRUE(Tap("Ok"));
    }
    return titles;
  }
  /// Nothing is locked, and touches reach the depth of views again.
  testing::AssertionResult IsScreenFree();
};

}  // namespace velkor::ui
