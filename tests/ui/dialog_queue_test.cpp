/*
 * Drives the dialog queue of the running program as a player would: requests go in through the
 * factory or the queue, time is run on, and buttons are tapped by name. The order in which titles
 * come up is the evidence, as DismissAll returns one title for each dialog it closes. Dialogs are
 * held back by claims on the queue and by panels opened in Interruptions, both represented by
 * subscriptions, while a drain lets held dialogs through for a time. A dialog needs time to open,
 * which Title and IsScreenFree let pass themselves.
 */
#include "network/account/i_sign_in_flow.h"
#include "sequencer/routing/event_action.h"
#include "tests/ui/dialog_fixture.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/interruptions.h"

#include <functional>
#include <memory>

namespace velkor::ui {
namespace {

using enum DialogPriority;
using enum DialogsHeldBackBy;
using testing::ElementsAre;

struct DialogQueueTest : DialogFixture {};

/// An entry whose build lasts until the test ends it, and then fails.
struct SlowEntry final : IQueuedDialog {
  // Keeps a reference, not a copy, so that the test can end the build from outside. The flag has
  // to outlive the entry.
  explicit SlowEntry(const bool& isDone) : isDone(isDone) {}
  DialogPriority GetPriority() const override { return DEFAULT; }
  const sequencer::EventAction& EventAction() const override { return action; }
  Task<IActiveDialog*> CoBuild() override {
    co_await Until([this] { return isDone; });
    // No dialog comes of it: the queue has to take the null as a failed build and go on to what
    // waits behind.
    co_return nullptr;
  }
  const bool& isDone;
  sequencer::EventAction action;
};

TEST_F(DialogQueueTest, AHigherPriorityOpensAtOnceWhateverWaits) {
  struct Case {
    std::vector<DialogPriority> added;
    std::string shown;  // by their letters
  };
  // An equal priority doesn't interrupt. With WARNING, ERROR, ERROR the first error (b) opens over
  // the warning (a), the second (c) waits until b is closed, and a comes back last, which reads
  // "bca".
  for (const auto& [added, shown] :
       {Case{{PURCHASE, DEFAULT}, "ab"}, Case{{DEFAULT, DEFAULT}, "ab"}, Case{{DEFAULT, REWARDS}, "ba"},
        Case{{SETTINGS, DEFAULT, PURCHASE}, "cab"}, Case{{WARNING, ERROR, ERROR}, "bca"}}) {
    char letter = 'a';
    for (DialogPriority priority : added) {
      Show(priority, std::string(1, letter++));
      // Gives each dialog time to open before the next is requested, so that the result shows
      // interruptions and not just a sorted queue.
      RunFor(0.5);
    }
    std::string seen;
    for (const std::string& title : DismissAll()) seen += title;
    EXPECT_EQ(seen, shown);
  }
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(DialogQueueTest, TheHighestClaimHoldsBackAllBelowItUntilItIsDrained) {
  Subscription claim = Queue().SuppressDialogsUnderPriority(Spin);
  Subscription lower = Queue().SuppressDialogsUnderPriority(Player);
  // Ending the lower claim must leave the higher one in force.
  lower.End();
  Show(DEFAULT, "held");
  Show(WARNING, "warning");
  Show(ERROR, "error");
  EXPECT_THAT(DismissAll(), ElementsAre("error", "warning")) << "neither waits behind what is held back";

  const TaskHandle drain = Queue().DrainSuppressionQueue();
  EXPECT_THAT(DismissAll(), ElementsAre("held"));
  EXPECT_FALSE(drain.IsRunning());
  // The drain is over but the claim is still held, so the limit is back where it was.
  EXPECT_EQ(Queue().GetAllowedPriority(), WARNING);

  Show(DEFAULT, "late");
  Show(DEFAULT, "held again");
  Queue().DrainSuppressionQueue();
  // The right side is evaluated first, so the new claim exists before the old one is replaced, and
  // "held again" finds no gap between them.
  claim = Queue().SuppressDialogsUnderPriority(Spin);
  EXPECT_THAT(DismissAll(), ElementsAre("late")) << "a drain doesn't lift what is claimed after it has begun";
  claim.End();
  EXPECT_THAT(DismissAll(), ElementsAre("held again"));
}

TEST_F(DialogQueueTest, ADrainOpensNothingOverALoadingScreen) {
  Subscription spin = Queue().SuppressDialogsUnderPriority(Spin);
  Subscription transition = Queue().SuppressDialogsUnderPriority(ScreenChange);
  Show(DEFAULT, "held");
  Queue().DrainSuppressionQueue();
  EXPECT_EQ(Title(), "");
  // The spin's claim is still held here, so "held" can open only because the drain has outlasted
  // the transition.
  transition.End();
  EXPECT_THAT(DismissAll(), ElementsAre("held"));
}

TEST_F(DialogQueueTest, TheEndOfADrainLeavesAnotherOneAsItIs) {
  const Subscription spin = Queue().SuppressDialogsUnderPriority(Spin);
  Show(DEFAULT, "new level");
  TaskHandle first = Queue().DrainSuppressionQueue();
  // The handle of this second drain is dropped at once, and the drain has to go on without it.
  Queue().DrainSuppressionQueue();
  EXPECT_EQ(Title(), "new level");
  Show(DEFAULT, "its gift");
  // The spin still holds back DEFAULT, so "its gift" can open only through the second drain.
  first.Stop();
  EXPECT_THAT(DismissAll(), ElementsAre("new level", "its gift"));
}

TEST_F(DialogQueueTest, WhatIsAskedForWaitsForASpinButNotForAPanelOrWhatOpensByItself) {
  Show(DEFAULT, "settings");
  EXPECT_EQ(Title(), "settings");
  // Requested before "in the settings" but shown after it: at the same priority, what was asked
  // for goes ahead of what was not.
  Show(Unasked(DEFAULT), "by itself");
  Show(DEFAULT, "in the settings");
  EXPECT_THAT(DismissAll(), ElementsAre("settings", "in the settings", "by itself"));

  Subscriptions panel = Get<Interruptions>().Open();
  Show(Unasked(DEFAULT), "by itself");
  Show(DEFAULT, "in the panel");
  EXPECT_THAT(DismissAll(), ElementsAre("in the panel"));

  Subscription spin = Queue().SuppressDialogsUnderPriority(Spin);
  panel.Clear();
  Show(DEFAULT, "during the spin");
  // With the panel gone, the spin alone holds back both "by itself" and "during the spin".
  EXPECT_EQ(Title(), "");
  panel = Get<Interruptions>().Open();
  // Asked for with the new panel open, unlike "during the spin", which from now on waits for that
  // panel too.
  Show(DEFAULT, "in the next panel");
  spin.End();
  EXPECT_THAT(DismissAll(), ElementsAre("in the next panel")) << "the player has gone on to the panel";
  panel.Clear();
  EXPECT_THAT(DismissAll(), ElementsAre("during the spin", "by itself"));
}

TEST_F(DialogQueueTest, APanelKeepsOthersWaitingButNotWhatASpinHasBrought) {
  auto& interruptions = Get<Interruptions>();
  const auto isWaiting = [&] { return !interruptions.IsPlayerFree() && !interruptions.IsPause(); };
  Subscriptions panel = interruptions.Open();
  Show(Unasked(DEFAULT), "gift");
  EXPECT_EQ(Title(), "");
  EXPECT_TRUE(isWaiting());
  panel.Clear();
  EXPECT_THAT(DismissAll(), ElementsAre("gift"));
  EXPECT_FALSE(isWaiting());

  panel = interruptions.Open();
  Show(Unasked(DEFAULT), "new level");
  const TaskHandle drain = Queue().DrainSuppressionQueue();
  // Opened after the drain has begun and yet no obstacle to it, whereas a spin claimed at this
  // point would hold back what comes later.
  const Subscriptions late = interruptions.Open();
  Show(Unasked(DEFAULT), "its gift");
  EXPECT_THAT(DismissAll(), ElementsAre("new level", "its gift"));
  EXPECT_FALSE(drain.IsRunning());
  // Both panels are still open, so their hold applies again once the drain has ended.
  EXPECT_TRUE(isWaiting());
}

TEST_F(DialogQueueTest, WhileASpinWaitsForAPanelOnlyWhatIsAskedForThereOpens) {
  auto& interruptions = Get<Interruptions>();
  const Subscription spin = Queue().SuppressDialogsUnderPriority(Spin);
  Show(DEFAULT, "before the panel");
  Subscriptions panel = interruptions.Open();
  Show(DEFAULT, "in the panel");
  // Being asked for in a panel isn't enough to pass the spin's claim as long as nothing waits for
  // the player.
  EXPECT_EQ(Title(), "");
  EXPECT_FALSE(interruptions.IsWaitingForPlayer());

  // While this wait runs, what was asked for in the open panel passes the spin's claim. "before
  // the panel" doesn't, as the last check shows.
  const TaskHandle waiting = Get<CoroutineRunner>().Start(interruptions.CoWaitForFreeScreen());
  EXPECT_TRUE(interruptions.IsWaitingForPlayer());
  EXPECT_THAT(DismissAll(), ElementsAre("in the panel"));
  panel.Clear();
  RunFor(0.5);
  EXPECT_FALSE(waiting.IsRunning() || interruptions.IsWaitingForPlayer());
  EXPECT_EQ(Title(), "") << "the spin shows what it has brought";
}

TEST_F(DialogQueueTest, AScreenIsFreeWhenThePlayerHasClosedPanelsAndDialogs) {
  auto& interruptions = Get<Interruptions>();
  Subscriptions panel = interruptions.Open();
  Show(WARNING, "warning");
  // Lets the warning open first, so that the wait starts with both a dialog and a panel in its
  // way.
  RunFor(0.5);
  const TaskHandle waiting = Get<CoroutineRunner>().Start(interruptions.CoWaitForFreeScreen());
  EXPECT_THAT(DismissAll(), ElementsAre("warning"));
  // Closing the dialog is only half of it: the panel alone keeps the wait running.
  EXPECT_TRUE(waiting.IsRunning());
  panel.Clear();
  RunFor(0.5);
  EXPECT_FALSE(waiting.IsRunning());
}

TEST_F(DialogQueueTest, ADialogThatIsLoadingKeepsNeitherErrorsNorTheQueueWaiting) {
  bool isDone = false;
  Queue().AddDialog(std::make_unique<SlowEntry>(isDone));
  Show(DEFAULT, "next");
  Show(ERROR, "no connection");
  // Read while the build is still pending, so the error has opened past it.
  EXPECT_EQ(Title(), "no connection");
  isDone = true;
  EXPECT_THAT(DismissAll(), ElementsAre("no connection", "next"));

  // The first entry has finished by now, so the same flag can serve a second one.
  isDone = false;
  Queue().AddDialog(std::make_unique<SlowEntry>(isDone));
  Show(DEFAULT, "after the close");
  // The entry is still building at this moment. The close must not take "after the close" with it.
  Queue().CloseCurrentDialog(false);
  isDone = true;
  EXPECT_THAT(DismissAll(), ElementsAre("after the close"));
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(DialogQueueTest, NothingOfADialogIsThereBeforeItsImages) {
  engine->textures.SimulateDecoding([] { return 0.3; });
  Show(DEFAULT, "given up");
  ASSERT_TRUE(Tap("LanternMoor"));  // in vain, since the dialog is about to cover it
  EXPECT_FALSE(FindActive("GenericDialog"));
  Queue().DismissAllDialogs();
  // Title lets 0.9 seconds pass, so a dialog that still came up after its dismissal would be seen
  // here.
  EXPECT_EQ(Title(), "");
  EXPECT_TRUE(IsScreenFree());
  Show(DEFAULT, "shown");
  EXPECT_THAT(DismissAll(), ElementsAre("shown"));
}

TEST_F(DialogQueueTest, ADialogThatIsHeldBackWhileItLoadsOpensLater) {
  Factory().ShowDialogInAssetBundle(DEFAULT, "_dunmarrow/_dialogs/_main/share", "IntroDialogKO");
  // Claimed straight after the request, with no time run in between, so that the dialog is caught
  // before it can open.
  Subscription claim = Queue().SuppressDialogsUnderPriority(Spin);
  EXPECT_EQ(Title(), "");
  claim.End();
  EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/MORE_GAMES_TITLE"));
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(DialogQueueTest, HoweverAndWheneverADialogEndsTheScreenIsFreed) {
  const std::function<void()> ends[] = {
      [&] { Queue().CloseCurrentDialog(false); },
      [&] { Queue().DismissAllDialogs(); },
      [&] { Queue().DeactivateActiveDialog(); },
      [&] { Queue().CurrentDialog()->Object().Destroy(); },
      [&] { Get<DialogSignals>().autoDismissDialog.Dispatch(); },
  };
  // Each of the five ways is tried at 0.05 and 0.5 seconds after the request, with and without a
  // close already begun, which makes 20 runs.
  for (const auto& end : ends) {
    for (const bool isClosing : {false, true}) {
      for (const double seconds : {0.05, 0.5}) {
        Show(ERROR, "error");
        RunFor(seconds);
        // A closing dialog has to remain the current one for now, as one of the ways dereferences
        // CurrentDialog straight after this.
        if (isClosing) Queue().CloseCurrentDialog(false);
        end();
        // The loop variable refers into the array, so the difference of the addresses is the index
        // of the way that failed.
        ASSERT_TRUE(IsScreenFree()) << &end - ends << " after " << seconds;
        ASSERT_FALSE(FindActive("GenericDialog"));
      }
    }
  }
}

TEST_F(DialogQueueTest, EachButtonRunsItsCallbackOnceBeforeTheDismissal) {
  std::vector<std::string> calls;
  GenericDialog dialog = Message("question");
  dialog.okPressed = [&](Dialog&) { calls.emplace_back("ok"); };
  dialog.cancelPressed = [&](Dialog&) { calls.emplace_back("cancel"); };
  // The dismissal callback is set on the dialog itself, so this has to wait until the dialog is
  // shown.
  dialog.shown = [&](Dialog& shown) { shown.SetDismissedCallback([&] { calls.emplace_back("dismissed"); }); };
  for (const auto& [button, call] :
       {std::pair{"Ok", "ok"}, {"NP-cancelButton", "cancel"}, {"NP-closeButton", "cancel"}}) {
    Factory().ShowDialog(DEFAULT, dialog);
    RunFor(0.5);
    ASSERT_TRUE(Tap(button));
    Queue().OnAndroidBackButtonPressed();  // too late to change the choice
    RunFor(0.5);
    // Takes the calls and leaves the list empty, so that each button is judged on its own. A
    // further call caused by the back key would fail the match.
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre(call, "dismissed")) << button;
  }

  // Without a close button the back key chooses neither answer of a question, and the only one of a message.
  dialog.hideCloseButton = true;
  Factory().ShowDialog(DEFAULT, dialog);
  EXPECT_TRUE(Queue().OnAndroidBackButtonPressed());
  EXPECT_TRUE(IsScreenFree());
  EXPECT_THAT(std::exchange(calls, {}), ElementsAre("dismissed"));

  dialog.cancel.reset();
  Factory().ShowDialog(DEFAULT, dialog);
  Queue().CurrentDialog()->SetAllowCloseByEscapeKey(false);
  // The key press counts as handled although the dialog refuses to close.
  EXPECT_TRUE(Queue().OnAndroidBackButtonPressed());
  EXPECT_EQ(Title(), "question");
  // With the cancel answer gone, the only button left sits in the middle.
  EXPECT_EQ(FindActive("Ok")->LocalPosition().x, 0);
  EXPECT_FALSE(FindActive("NP-cancelButton"));
  // An empty setting differs from false: it gives the key its usual effect back, which here is to
  // choose "ok".
  Queue().CurrentDialog()->SetAllowCloseByEscapeKey({});
  Queue().OnAndroidBackButtonPressed();
  EXPECT_TRUE(IsScreenFree());
  EXPECT_THAT(calls, ElementsAre("ok", "dismissed"));
}

TEST_F(DialogQueueTest, AMissingTemplateIsReportedToItsCallerOrElseToThePlayer) {
  int failures = 0;
  Factory().ShowDialogInAssetBundle(DEFAULT, "main", "Nothing", {}, [&] { ++failures; });
  // Falls back on the usual template, so the message still reaches the player.
  Factory().ShowCustomGenericDialog(DEFAULT, "Nothing", Message("in the usual template"));
  Factory().ShowDialogInAssetBundle(DEFAULT, "main", "Prefabs/Dialogs/Frame");  // has no dialog component
  // Three requests give two titles, because the first failure went to its callback alone.
  EXPECT_THAT(DismissAll(), ElementsAre("in the usual template", "DIALOG/LOAD_FAILED_TITLE"));
  EXPECT_EQ(failures, 1);
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(DialogQueueTest, ASliderDialogsArrowsAndDotsFollowItsCard) {
  Factory().ShowDialogInAssetBundle(DEFAULT, "main", "Samples/SliderDialog");
  RunFor(0.5);
  // Nothing lies to the left of the first card, so that arrow is hidden.
  EXPECT_FALSE(FindActive("NP-leftButton"));
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(Tap("NP-rightButton"));  // the second while it still slides
  RunFor(0.5);
  // Both taps have counted, including the one made during the slide: the third card is in the
  // middle, and the right arrow is gone.
  EXPECT_NEAR(FindActive("SliderDialog/Third")->Position().x, 0, 0.01);
  EXPECT_EQ(FindActive("SliderDialog/ActiveDot")->LocalPosition().x, 50);
  EXPECT_FALSE(FindActive("NP-rightButton"));
  ASSERT_TRUE(Tap("NP-leftButton"));
  RunFor(0.5);
  EXPECT_NEAR(FindActive("SliderDialog/Second")->Position().x, 0, 0.01);
}

TEST_F(DialogQueueTest, ADialogForWhichNobodyWaitsAnyMoreClosesWithoutItsCallback) {
  Show(DEFAULT, "first");
  bool isLoaded = false;
  TaskHandle waiting =
      program->Root().Runner().Start(CoShowDialog(program->Root(), DEFAULT, "dunmarrow/_dialogs/_main/share",
                                                  "PanhandlingLoginDialog", [&](Dialog&) { isLoaded = true; }));
  // The request is still behind "first", which has the same priority, when its waiter is stopped.
  // It must not come up once "first" is closed.
  waiting.Stop();
  EXPECT_THAT(DismissAll(), ElementsAre("first"));
  EXPECT_FALSE(isLoaded);
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(DialogQueueTest, AnErrorComesBeforeADialogWhoseLoadingMayWaitForIt) {
  Show(DEFAULT, "open");
  RunFor(1);
  bool isDone = false;
  Queue().AddDialog(std::make_unique<SlowEntry>(isDone));
  Show(ERROR, "error");
  // The error is the only title while the build is pending. "open", which the error interrupted,
  // comes back after the build has ended.
  EXPECT_THAT(DismissAll(), ElementsAre("error"));
  isDone = true;
  EXPECT_THAT(DismissAll(), ElementsAre("open"));
}

TEST_F(DialogQueueTest, TheRegionalDialogsLoadFromTheirBundle) {
  for (const auto& [name, title] :
       {std::pair{"IntroDialogKO", "DIALOG/MORE_GAMES_TITLE"}, {"ExitDialogKO", "DIALOG/QUIT_GAME_TITLE"}}) {
    Factory().ShowDialogInAssetBundle(DialogPriority::WARNING, "_dunmarrow/_dialogs/_main/share", name);
    EXPECT_THAT(DismissAll(), ElementsAre(title));
  }
}

TEST_F(DialogQueueTest, AnImageOfTheSignInPromptSignsIn) {
  Factory().ShowDialogInAssetBundle(DialogPriority::DEFAULT, "dunmarrow/_dialogs/_main/share",
                                    "PanhandlingLoginDialog");
  // Title also gives the dialog time to load and open, which the tap below depends on.
  ASSERT_EQ(Title(), "DIALOG/SIGN_IN_TITLE");
  ASSERT_TRUE(Tap("FacebookImage2"));
  EXPECT_TRUE(RunUntil([this] { return Get<network::ISignInFlow>().IsLoggedIn(); }, 10));
}

}  // namespace
}  // namespace velkor::ui
