/*
 * Presses the buttons that element documents define and checks which sequences play, which actions
 * start and what is logged. StartWith() builds a card with two boxes, taps go through the scene to
 * whatever lies there, and the sequences leave notes that show what ran and in which order. The
 * later tests cover a button that closes its own element and a widget that opens and shuts, where
 * the state must stay right even if something happens in the middle of a change.
 */
#include "analytics/events/event_action_context.h"
#include "engine/gui/button.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "tests/ui/elements/element_fixture.h"
#include "ui/dialogs/interruptions.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/hud/widget_expander.h"
#include "ui/view_locker_manager.h"

namespace velkor::ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// `card` is a weak reference: it turns empty when the element closes, and tests use that to see
// the end.
struct ElementButtonsTest : ElementTest {
  /// An element with the views "A" and "B", side by side.
  void StartWith(const std::string& members, std::vector<std::string> modules = {}) {
    // `members` follows a comma, so it must hold at least one member and no outer braces. The
    // distance of 300 keeps a tap on "A" from reaching "B".
    Give("Card", R"({"Decorations": [{"Id": "Box", "Prefab": {"Bundle": "test", "Asset": "Test/Box"}}],
      "Views": [{"GameObjectName": "A", "InstantiatableId": "Box"},
                {"GameObjectName": "B", "InstantiatableId": "Box", "Offset": {"x": 300}}], )" +
                     members + "}");
    sequencer::EventAction action({}, "", "Card");
    action.bindingModules = std::move(modules);
    card = Start(action);
  }
  void Press(std::string_view name) { Tap(card->Object().Require(name)); }
  // The notes are taken out, so each call reports only its own two presses.
  std::vector<std::string> PressBoth() {
    Press("A");
    Press("B");
    return TakeNotes();
  }

  Ref<Element> card;
};

TEST_F(ElementButtonsTest, APressPlaysEventsStartsActionsAndLogsOnce) {
  // Neither fault may stop the rest: the button without an object is reported and the next one is
  // still made, and after the unknown sequence "Two" still plays. "@Args[0]" stands for the first
  // of EventSequenceArgs, so "One" notes "x".
  StartWith(R"("ButtonsActions": [{"GameObjectPath": "Nowhere"}, {
    "GameObjectPath": "A", "Once": true, "EventSequenceIdToPlay": "One", "EventSequenceIdsToPlay": ["Unknown", "Two"],
    "EventSequenceArgs": ["x"], "Actions": [{"System": "Coupon", "ActionId": "GIFT"}],
    "ButtonBIevent": {"ButtonName": "Collect"}, "QuestionBIEvent": {"QuestionValue": "Fun?", "QuestionAnswer": "Yes"}}],
    "EventSequences": [)" +
            Noting("One", "@Args[0]") + "," + Noting("Two", "two") + "]");
  // Drops what opening the card has logged, so the lines below come from the presses alone.
  host->events.lines.clear();
  Press("A");
  Press("A");
  EXPECT_THAT(notes, ElementsAre("x", "two"));
  ASSERT_EQ(responder.actions.size(), 1U);
  EXPECT_EQ(responder.actions[0].triggeringContext->loggingDetails.url, "GIFT");
  EXPECT_THAT(host->events.lines,
              ElementsAre(testing::AllOf(HasSubstr("Collect"), HasSubstr("Card")), HasSubstr("Fun?")));
  EXPECT_THAT(TakeErrors(), ElementsAre("Could not find GameObject to create button: Nowhere",
                                        "Trying to play non-existent sequence: Unknown"));
}

TEST_F(ElementButtonsTest, ButtonsFollowTheLockFromTheStartAndTheirOwnersSwitch) {
  // Taken before the card exists, so a button made later must ask for the current state and not
  // wait for a change.
  Subscription lock = host->Get<ViewLockerManager>().Lock(LockerResponsible::Lobby);
  StartWith(R"("ButtonsActions": [{"GameObjectPath": "B", "EventSequenceIdToPlay": "Free"}],
    "EventSequences": [)" +
            Noting("Lockable", "lockable") + "," + Noting("Free", "free") + "," + Noting("Init", "", 0, R"(
      {"Id": "next", "Method": "CreateButton",
       "MethodParams": {"Target": "A", "EventName": "Lockable", "RespondsToLock": true}})") +
            "]");
  // Init leaves a note of its own, which would mix with those of the presses.
  notes.clear();
  auto& buttons = card->GetContext().Get<ButtonActionsInitializer>();
  EXPECT_THAT(PressBoth(), ElementsAre("free"));
  // The owner's switch works apart from the lock and also stops "B", which ignores the lock. That
  // is why ending the lock changes nothing until the switch is on again.
  buttons.SetEnabled(false);
  lock.End();
  EXPECT_THAT(PressBoth(), IsEmpty());
  buttons.SetEnabled(true);
  EXPECT_THAT(PressBoth(), ElementsAre("lockable", "free"));
}

TEST_F(ElementButtonsTest, CanvasButtonsFollowTheLockAndOnceToo) {
  StartWith(R"("EventSequences": [)" + Noting("Press", "press") + "]");
  auto& button = card->Object().Require("A/Inner").AddComponent<Button>();
  card->GetContext().Get<ButtonActionsInitializer>().InitButton(Read<sequencer::ButtonActionConfig>(Json::Parse(
      R"({"GameObjectPath": "A/Inner", "EventSequenceIdToPlay": "Press", "RespondsToLock": true, "Once": true})")));
  Subscription lock = host->Get<ViewLockerManager>().Lock(LockerResponsible::Lobby);
  // A click that the lock holds back must not use up the "Once"; the first click after the lock
  // ends still plays, and the one after that doesn't.
  button.Click();
  EXPECT_THAT(notes, IsEmpty());
  lock.End();
  button.Click();
  button.Click();
  EXPECT_THAT(notes, ElementsAre("press"));
}

constexpr std::string_view kClose = R"({"Id": "next", "Method": "CloseCurrentElement"})";

TEST_F(ElementButtonsTest, AButtonThatClosesItsElementStillStartsItsActions) {
  StartWith(R"("ButtonsActions": [{"GameObjectPath": "A", "EventSequenceIdToPlay": "Close",
                                   "Actions": [{"System": "Coupon", "ActionId": "two words"}]}],
    "EventSequences": [)" +
            Noting("Close", "close", 0, kClose) + "]");
  // The sequence destroys the card while the press is still being handled, so the action must not
  // depend on the element being there. Its details must still arrive complete.
  Press("A");
  EXPECT_FALSE(card);
  ASSERT_EQ(responder.actions.size(), 1U);
  EXPECT_EQ(responder.actions[0].triggeringContext->loggingDetails.configInAppId, "two words");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ElementButtonsTest, ClosingPlaysTheOutroUnlessItIsSkipped) {
  // Skipped at once, the card goes without an outro and "close" is the last note. After 4 frames
  // the outro has been noted and the skip cuts it short. After 100 frames the card has already
  // gone by itself.
  for (const int framesBeforeSkip : {0, 4, 100}) {
    StartWith(R"("EventSequences": [)" + Noting("Close", "close", 100, kClose) + "," + Noting("Outro", "outro", 1000) +
              "]");
    auto& events = card->GetContext().Get<sequencer::IEventExecutor>();
    events.DoEvent("Close");
    RunFrames(framesBeforeSkip);
    EXPECT_EQ(bool(card), framesBeforeSkip < 100);
    // `events` belongs to the card's context and must not be touched once the card has gone.
    if (card) events.FastForwardEvent("Close");
    EXPECT_FALSE(card);
    EXPECT_EQ(TakeNotes().back(), framesBeforeSkip == 0 ? "close" : "outro");
    RunFrames(1);
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }
}

TEST_F(ElementButtonsTest, AWidgetTogglesButNotWhileItIsChanging) {
  StartWith(R"("EventSequences": [)" + Noting("Expand", "open", 500) + "," + Noting("Collapse", "shut") + "," +
                Noting("Init", "init", 0,
                       R"({"Id": "next", "Method": "CreateExpandToggle", "MethodParams": {"Target": "A"}})") +
                "]",
            {"WidgetExpander"});
  const auto& expander = card->GetContext().Get<WidgetExpander>();
  Press("A");
  // The opening is still playing, so this press is dropped: it neither opens twice nor shuts the
  // widget later. The notes show one "open".
  Press("A");
  RunFrames(10);
  EXPECT_TRUE(expander.CanCollapse());
  Press("A");
  EXPECT_TRUE(expander.CanExpand());
  EXPECT_THAT(TakeNotes(), ElementsAre("init", "open", "shut"));

  auto& interruptions = card->GetContext().Get<Interruptions>();
  Press("A");
  RunFrames(10);
  EXPECT_FALSE(interruptions.IsPause());
  // The second call finds nothing open, so "shut" is noted only once.
  for (int i = 0; i < 2; ++i) interruptions.ClosePanels();
  EXPECT_TRUE(expander.CanExpand() && interruptions.IsPause());
  EXPECT_THAT(TakeNotes(), ElementsAre("open", "shut"));

  // Opened by code instead of a press, the widget must end the pause at once, before any frame has
  // run.
  card->GetContext().Get<WidgetExpander>().Expand();
  EXPECT_FALSE(interruptions.IsPause()) << "it has been opened for a hint";
}

TEST_F(ElementButtonsTest, AWidgetThatItsOwnDialogClosesKeepsNothingWaiting) {
  StartWith(R"("EventSequences": [{"Id": "Expand", "Root": "dialog", "Items": [{"Id": "dialog", "Method": "Open"}]},)" +
                Noting("Collapse", "shut", 100) + "]",
            {"WidgetExpander"});
  // As a dialog does that is loaded already: it opens before the event has ended.
  card->GetContext().Get<sequencer::EventSequencerActionMap>().AddInstant(
      "Open", [](WidgetExpander& expander) { expander.Collapse(); });
  // The sequence's only item collapses the widget while Expand() is still under way. The widget
  // must shut and leave the pause in force; if it were counted as open after that, whatever waits
  // for a pause would wait forever.
  card->GetContext().Get<WidgetExpander>().Expand();
  RunFrames(5);
  EXPECT_THAT(TakeNotes(), ElementsAre("shut"));
  EXPECT_TRUE(card->GetContext().Get<Interruptions>().IsPause());
}

TEST_F(ElementButtonsTest, AWidgetThatCannotBeClosedKeepsNothingWaiting) {
  StartWith(R"("EventSequences": [)" + Noting("Expand", "open") + "," +
                Noting("Init", "init", 0,
                       R"({"Id": "next", "Method": "CreateExpandToggle", "MethodParams": {"Target": "A"}})") +
                "]",
            {"WidgetExpander"});
  // The document has no Collapse sequence, so nothing could shut the widget again. It opens, but
  // isn't counted as an open panel, and the pause stays.
  Press("A");
  EXPECT_THAT(TakeNotes(), ElementsAre("init", "open"));
  EXPECT_TRUE(card->GetContext().Get<Interruptions>().IsPause());
}

}  // namespace
}  // namespace velkor::ui
