/*
 * Drives a dialog built from a configured element through its whole life: queued by an action,
 * grown in, paged by taps or timers, pushed back, closed and reported to its caller. Tests start
 * an EventAction through the router, let the fixture's clock run, then look at active objects by
 * path and at the dialog queue. `closes` counts the callbacks of the actions that Tour() makes.
 * The campaign tests replace the preset loader and the campaign controller, so that closing a
 * dialog can be seen as a recorded trigger.
 */
#include "config/configs_map.h"
#include "config/documents/yendra_active_cache.h"
#include "config/yendra_settings.h"
#include "engine/text/text.h"
#include "player/player_progress_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/support/given_configs.h"
#include "tests/support/test_context.h"
#include "tests/ui/dialog_fixture.h"
#include "ui/dialogs/dialog_utils.h"
#include "ui/dialogs/interruptions.h"
#include "ui/elements/element.h"

#include <memory>
#include <optional>

namespace velkor::ui {
namespace {

using sequencer::EventAction;
using testing::ElementsAre;

// Keeps the ids in the order they were raised and ignores the flag. The comma expression stores
// the id first, then hands back an empty TaskHandle, so callers have no task to wait for.
struct RecordedCampaigns final : sequencer::ITessivarController {
  TaskHandle TriggerEvent(std::string_view eventId, bool) override {
    return events.emplace_back(eventId), TaskHandle();
  }

  std::vector<std::string> events;
};

struct ElementDialogTest : DialogFixture {
  /// With the pages "1" to "3".
  EventAction Tour() {
    // Each call makes new init data, so two tours never share a pointer. Comparing a running tour
    // with a fresh Tour() therefore works only while dialogs are matched by something other than
    // that pointer.
    auto data = std::make_shared<sequencer::InitData>();
    for (const char* page : {"1", "2", "3"}) {
      data->pages.push_back(sequencer::ExternalElement::Create("SampleElementTourPage", std::string("Page") + page));
    }
    // The callback holds `this`, so an action must not be answered after the fixture has gone.
    return EventAction(sequencer::EventActionSystem::Dialog, "LunetDialog", "SampleTourDialog")
        .WithInitData(data)
        .WithCallback([this](auto*) { ++closes; });
  }
  EventAction TimedTour() {
    EventAction tour = Tour();
    // One flag is the text "true" and the other a real boolean, so both spellings must be
    // understood.
    tour.actionParams = {{"AutoAdvance", Json("true")}, {"AutoClose", Json(true)}};
    return tour;
  }
  void Start(const EventAction& action) { Get<sequencer::IActionRouter>().StartAction(action); }
  /// Empty before the first.
  std::string Page() {
    // The page is known by the object that holds the active sentence, named "Page1" to "Page3".
    const GameObject* sentence = FindActive("SampleTourDialog/Sentence");
    return sentence ? sentence->Parent()->Name() : "";
  }

  int closes = 0;
};

TEST_F(ElementDialogTest, ItOpensOnceIsRememberedAndClosesWithItsButton) {
  EXPECT_FALSE(Get<DialogUtils>().GetDialogEverOpened("SampleTourDialog"));
  // Both starts come before any frame has run. One tap then frees the screen with a single
  // callback, so the second request neither waits behind the first nor answers on its own.
  Start(Tour());
  Start(Tour());
  RunFor(1);
  EXPECT_TRUE(Queue().IsCurrentDialog(Tour()));
  EXPECT_TRUE(Get<DialogUtils>().GetDialogEverOpened("SampleTourDialog"));
  ASSERT_TRUE(Tap("SampleTourDialog/NP-closeButton"));
  EXPECT_TRUE(IsScreenFree());
  EXPECT_EQ(closes, 1);
}

TEST_F(ElementDialogTest, ItsScriptLetsItGrowIn) {
  Start(Tour());
  // The start values make the test fail if the body is never found: `smallest` would stay 1 and
  // `latest` 0. Fifty steps of 0.02 cover one unit of time, by whose end the body must rest at
  // exactly 1.
  float smallest = 1, latest = 0;
  for (int step = 0; step < 50; ++step) {
    RunFor(0.02);
    if (const GameObject* body = FindActive("SampleTourDialog/Frame/Body")) {
      latest = body->LocalScale().x;
      smallest = std::min(smallest, latest);
    }
  }
  EXPECT_LT(smallest, 0.6);
  EXPECT_FLOAT_EQ(latest, 1);
}

TEST_F(ElementDialogTest, AScreenThatTurnsWhileADialogGrowsChangesItsSize) {
  // Waits until growing has begun, sets another scale as a screen turn would, and gives the
  // animation time to finish. An animation still heading for its old target would bring the scale
  // back to 1 instead of leaving 0.7. The body is looked up anew for each use, not kept as a
  // pointer.
  const auto growsTo = [this](std::string_view name) {
    const auto body = [&] { return FindActive(fmt::format("{}/Body", name)); };
    EXPECT_TRUE(RunUntil([&] { return body() && body()->LocalScale().x > 0.1f; }, 5));
    body()->SetLocalScale({0.7f, 0.7f, 1});  // as `PortraitPlace` does
    RunFor(1);
    return body()->LocalScale();
  };
  Show(DialogPriority::DEFAULT, "message");
  EXPECT_EQ(growsTo("GenericDialog"), Vector3(0.7f, 0.7f, 1));
  Queue().DismissAllDialogs();
  RunFor(1);
  Start(Tour());
  EXPECT_EQ(growsTo("SampleTourDialog"), Vector3(0.7f, 0.7f, 1));
}

TEST_F(ElementDialogTest, ADialogThatFollowsAnotherIsNeverSeenAtItsFullSizeBeforeItGrows) {
  Show(DialogPriority::DEFAULT, "first");
  Show(DialogPriority::DEFAULT, "second");
  RunFor(1);
  // Both dialogs are called GenericDialog, so a path can't tell them apart. The reference turns
  // empty once the first has gone, and only then is a body found by name the second one's.
  const Ref<IActiveDialog> first = Queue().CurrentDialog();
  ASSERT_TRUE(Tap("Ok"));
  ASSERT_TRUE(RunUntil([&] { return !first && FindActive("GenericDialog/Body"); }, 5));
  // Read as soon as the second body is found: a dialog shown at full size before its animation
  // starts would have 1 here.
  EXPECT_LT(FindActive("GenericDialog/Body")->LocalScale().x, 0.5f);
  EXPECT_TRUE(RunUntil([&] { return FindActive("GenericDialog/Body")->LocalScale().x == 1; }, 2));
}

TEST_F(ElementDialogTest, ItsTimersTurnThePagesAndCloseItUnlessThePlayerTakesOver) {
  Start(TimedTour());
  RunFor(1);
  // The checks fall at 4, 7 and 10 after the start, one in the middle of each page's turn. By 12.5
  // the last page must have timed out and closed the dialog.
  for (const char* page : {"Page1", "Page2", "Page3"}) {
    RunFor(3);
    EXPECT_EQ(Page(), page);
  }
  RunFor(2.5);
  EXPECT_TRUE(IsScreenFree());

  Start(TimedTour());
  RunFor(1);
  // This tap stops the timers without turning the page. The wait of 15 is longer than a whole
  // timed tour, yet "Page1" stays. Three more taps go to the second page, to the third, and past
  // the end.
  ASSERT_TRUE(Tap("SampleTourDialog/Ok"));
  RunFor(15);
  EXPECT_EQ(Page(), "Page1");
  for (int page = 0; page < 3; ++page) ASSERT_TRUE(Tap("SampleTourDialog/Ok"));
  EXPECT_TRUE(IsScreenFree()) << "the step past the last page closes it";

  Start(Tour());
  RunFor(1);
  EXPECT_TRUE(Queue().OnAndroidBackButtonPressed());
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(ElementDialogTest, ItCanBePushedBackOrClosedAtAnyMoment) {
  // Interrupts the opening after 0, 2, 4, 6, 8 and 10 frames, to meet the dialog at different
  // stages of loading and growing.
  for (int framesBefore = 0; framesBefore < 12; framesBefore += 2) {
    Start(Tour());
    for (int frame = 0; frame < framesBefore; ++frame) RunFrame();
    Show(DialogPriority::ERROR, "error");
    // Only the error is dismissed here. The tour it pushed back returns by itself and has to be
    // closed through the queue.
    EXPECT_THAT(DismissAll(), ElementsAre("error"));
    EXPECT_TRUE(FindActive("SampleTourDialog/Frame")) << "it is built again";
    Queue().DismissAllDialogs();
    ASSERT_TRUE(IsScreenFree());

    Start(Tour());
    for (int frame = 0; frame < framesBefore; ++frame) RunFrame();
    Queue().DismissAllDialogs();
    ASSERT_TRUE(IsScreenFree()) << framesBefore;
  }
}

TEST_F(ElementDialogTest, ATapDoesNotWaitForWhatTheGameHasQueuedByItself) {
  EventAction offer = Tour();
  offer.isUnasked = true;
  // While this subscription is held, an unasked offer stays waiting, but a dialog the player asks
  // for opens at once.
  Subscriptions panel = Get<Interruptions>().Open();
  Start(offer);
  RunFor(1);
  EXPECT_FALSE(FindActive("SampleTourDialog"));
  Start(Tour());
  // The offer is started again while the same dialog is showing. Once that is closed and the panel
  // released, no copy may follow, neither from this start nor from the earlier one.
  Start(offer);
  RunFor(1);
  ASSERT_TRUE(Tap("SampleTourDialog/NP-closeButton"));
  panel.Clear();
  RunFor(1);
  EXPECT_TRUE(IsScreenFree()) << "it comes once";
}

TEST_F(ElementDialogTest, TheReloadCheatLetsTheNextOneBeMadeFromTheNewDocument) {
  Start(Tour());
  RunFor(1);
  const auto& documents = Get<config::YendraActiveCache>();
  ASSERT_TRUE(documents.Find("SampleTourDialog"));
  // The cheat goes through the router of the dialog's own context, yet it must empty the cache
  // that the whole program shares.
  FindActive("SampleTourDialog/Element")
      ->Require<Element>()
      .GetContext()
      .Get<sequencer::IActionRouter>()
      .StartAction(EventAction(sequencer::EventActionSystem::Cheat, "ReloadConfig"));
  EXPECT_FALSE(documents.Find("SampleTourDialog"));
}

struct CampaignTriggerTest : ElementDialogTest {
  CampaignTriggerTest() {
    documents.documents["ConfigsMap"] = Json::Parse(R"({"Configs": []})");
    // The last preset gives SampleTourDialog the name "MainPurchaseDialog". The trigger for the
    // close button is built on that preset name, not on the dialog's id.
    documents.documents["EventActionPresets"] = Json::Parse(R"({"Presets": [
        {"PresetId": "Home", "Action": {"System": "Lobby2", "SystemType": "Lobby", "ActionId": "Home"}},
        {"PresetId": "CloseCurrentDialog", "Action": {"System": "Dialog", "SystemType": "CloseCurrent"}},
        {"PresetId": "MainPurchaseDialog",
         "Action": {"System": "Dialog", "SystemType": "LunetDialog", "ActionId": "SampleTourDialog"}}]})");
    bind = [this](TestModule& module) {
      // The order matters: the configs are made from the settings, and the presets from the
      // configs. The members are declared in the same order, so they are destroyed in reverse and
      // none outlives what it was made from.
      settings.emplace(module.GetInstance<ConfigManager>());
      configs.emplace(documents, *settings, program->Root().Runner(), Logger::Get("YENDRA"));
      presets.emplace(*configs, Logger::Get("ACTIONROUTER"));
      module.Rebind<sequencer::PresetEventActionLoader>().To(*presets).CrossContext();
      module.Rebind<sequencer::ITessivarController>().To<RecordedCampaigns>().CrossContext();
    };
  }
  std::vector<std::string> TakeEvents() {
    RunFor(1);
    // The cast holds because `bind` puts a RecordedCampaigns behind this interface. Taking the
    // events also empties the list, so each check sees only what came after the last one.
    return std::exchange(static_cast<RecordedCampaigns&>(Get<sequencer::ITessivarController>()).events, {});
  }

  config::GivenConfigs documents;
  std::optional<config::YendraSettings> settings;
  std::optional<config::ConfigsMap> configs;
  std::optional<sequencer::PresetEventActionLoader> presets;
};

TEST_F(CampaignTriggerTest, TheStoresCloseButtonAndAPremiumShortfallRaiseTheirTriggers) {
  Start(Tour());
  // Drops whatever opening the dialog has raised, so the next check is about the back button
  // alone.
  TakeEvents();
  Queue().OnAndroidBackButtonPressed();
  EXPECT_THAT(TakeEvents(), testing::IsEmpty());
  Start(Tour());
  RunFor(1);
  ASSERT_TRUE(Tap("SampleTourDialog/NP-closeButton"));
  EXPECT_THAT(TakeEvents(), ElementsAre("MainPurchaseDialogClosedWithCloseButton"));

  EXPECT_FALSE(Get<player::PlayerProgressManager>().SpendPremium(1'000'000));
  EXPECT_THAT(TakeEvents(), ElementsAre("LowPremium"));
}

TEST_F(ElementDialogTest, OneThatCannotBeLoadedAnswersItsCallerAndTellsThePlayer) {
  // The document arrives with status 200 but names a prefab that can't be loaded, so the first
  // action fails late. The second asks for a dialog that has no document. Both must end in one
  // message and one callback.
  server.Misbehave({.path = "yendraconfig/SampleTourDialog",
                    .trouble = server::Trouble::Status,
                    .status = 200,
                    .body = Json::Parse(R"({"Element": {
      "Decorations": [{"Id": "Frame", "Prefab": {"Bundle": "dunmarrow/nothing", "Asset": "Frame"}}],
      "Views": [{"GameObjectName": "Frame", "InstantiatableId": "Frame"}]}})")});
  for (const EventAction& action : {Tour(), Tour().WithActionId("NoSuchDialog")}) {
    closes = 0;
    Start(action);
    RunFor(1);
    EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/LOAD_FAILED_TITLE"));
    EXPECT_EQ(closes, 1);
    EXPECT_TRUE(IsScreenFree());
  }
}

}  // namespace
}  // namespace velkor::ui
