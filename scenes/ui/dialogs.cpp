/*
 * Starts the whole client, waits for its first screen, and then drives its dialogs through the
 * dialog factory, the action router and taps on the stage. The sections share one dialog queue, so
 * most of them first dismiss or close what the section before has left open. The last dialog is
 * not taken from a bundle by name like the settings, but described by data that MakeTour puts
 * together.
 */
#include "framework/event_manager.h"
#include "network/i_network_error_handler.h"
#include "scenes/staged_program.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <memory>

namespace velkor::scenes {
namespace {

// Builds a tree of InitData: the tour holds three pages, and each page holds a function that
// writes its text into the event parameters when it is called.
sequencer::EventAction MakeTour() {
  auto tour = std::make_shared<sequencer::InitData>();
  for (const char* text : {"Pages turn by themselves", "until the player presses a button.", "Then it closes."}) {
    auto page = std::make_shared<sequencer::InitData>();
    // The pointer is captured by value and points to a string literal, so it stays valid after the
    // loop and after this function.
    page->baseData = [text](sequencer::EventParams& params) { params.stringValue = text; };
    // The size is read before the page is pushed, so the ids run Page0, Page1, Page2.
    tour->pages.push_back(
        sequencer::ExternalElement::Create("SampleElementTourPage", fmt::format("Page{}", tour->pages.size()), page));
  }
  sequencer::EventAction action(sequencer::EventActionSystem::Dialog, "LunetDialog", "SampleTourDialog");
  action.actionParams = {{"AutoAdvance", Json(true)}, {"AutoClose", Json(true)}};
  return action.WithInitData(tour);
}

}  // namespace

Task<> CoUiDialogs(Stage& stage) {
  StagedProgram program(stage);
  co_await program.CoArriveHome();
  auto& queue = program.Get<ui::IDialogQueueManager>();
  auto& dialogs = program.Get<ui::ILegacyDialogFactory>();
  // The result is dereferenced without a check, so the object has to be in the scene by the time
  // of the call. Where absence is expected, FindDeep is called directly.
  const auto find = [&stage](std::string_view name) -> GameObject& { return *stage.GetScene().FindDeep(name); };

  co_await stage.Step("A question");
  ui::GenericDialog question;
  question.title = "DIALOG/QUIT_GAME_TITLE";
  question.message = "DIALOG/QUIT_GAME_CONTENT";
  question.ok = "META/UI_YES_BUTTON";
  question.cancel = "META/UI_NO_BUTTON";
  dialogs.ShowDialog(ui::DialogPriority::DEFAULT, question);
  co_await Seconds(0.5);

  co_await stage.Step("A lost connection pushes it back");
  program.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
  co_await Seconds(0.5);
  // The question was not answered, so something must still be queued after the error dialog has
  // come up.
  EXPECT_FALSE(queue.QueueIsEmpty());

  co_await stage.Step("The waiting alert");
  queue.DismissAllDialogs();
  ui::WaitingAlertScope alert(program.Get<EventManager>());
  co_await alert.CoShow("ALERT/NETWORK_WAITING");
  co_await Seconds(0.2);

  co_await stage.Step("The settings");
  co_await alert.CoHide();
  dialogs.ShowDialogInAssetBundle(ui::DialogPriority::SETTINGS, "dunmarrow/_dialogs/_main/share", "SettingsDialog");
  co_await Seconds(0.5);
  // Each round opens the language choice again, because the round before ends with no LanguageCard
  // in the scene.
  for (const char* language : {"de", "ja", "zh-Hant", "zh-Hans"}) {
    co_await stage.Step(fmt::format("They preview the language {}", language));
    co_await stage.CoTap(find("Language").Require("Button"));
    co_await Seconds(0.5);
    co_await stage.CoTap(find(language));
    co_await Seconds(0.2);
    co_await stage.Step("and a drag leads back to the first card");
    stage.Press({-400, 190});
    // The first move stays at the press point; the next two go 200 to the right each, so the drag
    // covers 400 in small timed steps and not in one jump.
    for (const float x : {-400.0f, -200.0f, 0.0f}) {
      stage.Move({x, 190});
      co_await Seconds(0.05);
    }
    stage.Lift();
    co_await Seconds(0.5);
    EXPECT_FALSE(stage.GetScene().FindDeep("LanguageCard"));
  }

  co_await stage.Step("A slider dialog, between two cards");
  co_await queue.CloseCurrentDialog(false);
  dialogs.ShowDialogInAssetBundle(ui::DialogPriority::DEFAULT, "main", "Samples/SliderDialog");
  co_await Seconds(0.5);
  co_await stage.CoTap(find("NP-rightButton"));
  // Short on purpose: the next step has to catch the slider while it is still between two cards.
  co_await Seconds(0.13);

  co_await stage.Step("A dialog from a document turns its pages");
  co_await queue.CloseCurrentDialog(false);
  program.Get<sequencer::IActionRouter>().StartAction(MakeTour());
  co_await Seconds(4);
  co_await stage.Step("and closes by itself");
  // Nothing here closes the tour, so this wait ends only once the dialog has closed itself.
  co_await queue.WaitForAllDialogsFinished();
}

}  // namespace velkor::scenes
