/*
 * Runs campaigns of the TessivarEvents document in a started program and checks which actions
 * start, in what order, and what the history counts. A test edits its documents first, starts the
 * program at home, and then raises triggers itself or lets the lobby and the offers raise them.
 * Conditions let a campaign through or hold it back, and what passes either counts an occurrence
 * or opens a dialog. Those counts feed later conditions, so the order of the calls within a test
 * matters. The later tests look at the dialogs: when they may open, what they show, and whether
 * they survive a change of screen.
 */
#include "base/reflect/fields.h"
#include "framework/prefs/player_prefs.h"
#include "meta/offers/triggered_offer_controller.h"
#include "meta/timers/active_timers_model.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/campaigns/tessivar_history.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/support/edited_program_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::sequencer {
namespace {

using namespace std::chrono_literals;
using enum CountingContextType;
using testing::Contains, testing::ElementsAre, testing::HasSubstr;

// Tests that need their own campaigns begin with StartWith and then raise triggers; the others
// call StartAtHome themselves, after any edits to the documents.
struct CampaignsTest : EditedProgramTest {
  /// The actions "A" to "D" count the occurrence of their name.
  void StartWith(std::string_view campaigns) {
    // Two of the actions are broken on purpose. UnknownTimer has a system that exists but a timer
    // that does not, so it fails when it runs; UnknownSystem already fails when its system is
    // parsed.
    Json actions = Json::Parse(R"({"UnknownTimer": {"System": "Dravio", "SystemType": "Trigger", "ActionId": "?"},
                                   "UnknownSystem": {"System": "?"}})");
    for (const char* id : {"A", "B", "C", "D"}) {
      actions.Set(id, Json::Object({{"System", "Tessivar"}, {"SystemType", "CountOccurrence"}, {"ActionId", id}}));
    }
    // "Never" fails because an empty list of DateTimeConditions does not hold. "First" holds while
    // "Go" has been counted 0 times, so it lets a campaign through for the first "Go" and for none
    // after it.
    const Json conditions = Json::Parse(R"({"Never": {"DateTimeConditions": []},
        "First": {"EventCountConditions": [{"EventId": "Go", "CountCondition": {"Max": 0}}]}})");
    // The document has to be in place before StartAtHome, since the program starts with the edited
    // documents.
    documents.edited["TessivarEvents"] =
        Json::Object({{"Conditions", conditions}, {"Actions", actions}, {"Campaigns", Json::Parse(campaigns)}});
    StartAtHome();
  }
  /// The ids of the actions that the trigger has started.
  std::string Trigger(std::string_view id) {
    std::string started;
    // The subscription ends with this call, so each result holds just the actions of its own run.
    // The ids are joined without a separator: "BAC" means B, then A, then C.
    const Subscription watch = Get<ActionStartedSignal>().AddListener([&](const EventAction& action) {
      started += action.actionId;
      // What a campaign starts must be marked as unasked, because that mark later decides whether
      // its dialog waits for a bonus game.
      EXPECT_TRUE(action.isUnasked);
    });
    const TaskHandle run = Get<ITessivarController>().TriggerEvent(id);
    // The trigger is a task that needs frames to go on. The limit of 10 seconds also makes a run
    // that never ends fail here instead of hanging the test.
    EXPECT_TRUE(RunUntil([&] { return !run.IsRunning(); }, 10));
    return started;
  }
  // Counts an occurrence directly, without a campaign, and gives the program one frame to deal
  // with it.
  void Occur(std::string_view id) {
    Get<ITessivarController>().CountOccurrence(id);
    RunFrame();
  }
  TessivarHistory& History() { return Get<TessivarHistory>(); }
};

// Builds one known state of counters, timers, view and clock, and then checks each kind of
// condition against it. The rows only read that state, so their order does not matter, but a
// change to a step above the table can turn several rows.
TEST_F(CampaignsTest, Conditions) {
  StartAtHome();
  // Sets the view that the CurrentView rows expect: Lobby2, Lobby and Home. The PreviousView rows
  // expect "None" as the system before it, and neither Lobby nor Home.
  Get<ITessivarController>().UpdateActionRouterRelatedStuff(EventAction(EventActionSystem::Lobby2, "Lobby", "Home"));
  // Events and occurrences are counted apart. "Go" ends with 2 events and no occurrence, so the
  // OccurrenceCountConditions row for "Go" fails, while "Seen" has 1 occurrence.
  Trigger("Go");
  Trigger("Go");
  Occur("Seen");
  // After the 36 hours below, "Running" still has 64 of its 100 hours left and "Over" has ended
  // long ago. The tag "Sale" therefore counts as active, and "Over" is inactive but still has one
  // start.
  Get<meta::ActiveTimersModel>().StartTimer({"Running", 100h, {"Sale"}, false});
  Get<meta::ActiveTimersModel>().StartTimer({"Over", 1h, {"Past"}, false});
  // Stores a time that cannot be parsed. The row for "Damaged" expects it to count like an
  // occurrence that never happened, so that the inverted condition holds.
  Get<PlayerPrefs>().SetString("ocurrence_time_Ever_Damaged", "yesterday");
  // The limits in the table lie an hour to either side of these 36 hours: 126000000 ms and
  // "1.11:00:00" are 35 hours and hold, 133200000 ms and "1.13:00:00" are 37 hours and do not.
  // Only 1 day has passed for "Go", although two midnights have, so days are counted as full 24
  // hours.
  clock.Advance(36h);  // to 2024-03-07, just after midnight
  RunFor(0.2);

  // Each row names a group, its JSON and the expected answer. All entries of EventCountConditions
  // must hold, so an empty list passes; one entry of DateTimeConditions is enough, so an empty
  // list fails. With Mod, the count has to be a multiple and Min is not looked at: 2 events pass
  // Mod 2 despite Min 100. An entry that lacks its id or its count condition fails, and Mod 0
  // fails even when inverted.
  const struct {
    const char *group, *value;
    bool holds;
  } cases[] = {
      {"IsFacebookConnected", R"({"Value": false})", true},
      {"IsFacebookConnected", R"({"Value": true})", false},
      {"IsMonetizer", R"({"Value": false})", true},
      {"IsMonetizer", R"({"Value": true})", false},
      {"PlayerLevelCondition", R"({"Min": 1, "Max": 1})", true},
      {"PlayerLevelCondition", R"({"Min": 2})", false},
      {"PlayerLevelCondition", R"({"Invert": true})", false},
      {"EventCountConditions", "[]", true},
      {"EventCountConditions", R"([{"EventId": "Go", "CountCondition": {"Min": 2, "Max": 2}}])", true},
      {"EventCountConditions", R"([{"EventId": "Go", "CountCondition": {"Mod": 2, "Min": 100}}])", true},
      {"EventCountConditions", R"([{"EventId": "Go", "CountCondition": {"Mod": 3}}])", false},
      {"EventCountConditions", R"([{"EventId": "Go", "CountCondition": {"Mod": 0, "Invert": true}}])", false},
      {"EventCountConditions", R"([{"EventId": "Go", "CountCondition": {}}, {"EventId": "Go"}])", false},
      {"EventCountConditions", R"([{"EventId": "None", "CountCondition": {}}])", false},
      {"EventCountConditions", R"([{"CountCondition": {}}])", false},
      {"EventDayPassedCountConditions", R"([{"EventId": "Go", "CountCondition": {"Min": 1, "Max": 1}}])", true},
      {"EventDayPassedCountConditions", R"([{"EventId": "Never", "CountCondition": {"Min": 0}}])", false},
      {"OccurrenceCountConditions", R"([{"OccurrenceId": "Seen", "CountCondition": {"Min": 1}}])", true},
      {"OccurrenceCountConditions", R"([{"OccurrenceId": "Go", "CountCondition": {"Min": 1}}])", false},
      {"OccurrenceCountConditions", R"([{"OccurrenceId": "Seen"}])", false},
      {"TimeSinceLastOccurrenceConditions", R"([{"OccurrenceId": "Seen", "MinTimeSinceLastInMS": 126000000}])", true},
      {"TimeSinceLastOccurrenceConditions", R"([{"OccurrenceId": "Seen", "MinTimeSinceLastInMS": 133200000}])", false},
      {"TimeSinceLastOccurrenceConditions", R"([{"OccurrenceId": "Never"}])", false},
      {"TimeSinceLastOccurrenceConditions", R"([{"OccurrenceId": "Never", "Invert": true}])", true},
      {"TimeSinceLastOccurrenceConditions", R"([{"OccurrenceId": "Damaged", "Invert": true}])", true},
      {"TimeSinceLastOccurrenceConditions", R"([{"Invert": true}])", false},
      {"CurrentViewSystemIs", R"({"List": ["Game", "Lobby2"]})", true},
      {"CurrentViewSystemIs", R"({"List": ["lobby2"]})", false},
      {"CurrentViewSystemIs", R"({"Invert": true})", false},
      {"CurrentViewSystemTypeIs", R"({"List": ["Lobby"]})", true},
      {"CurrentViewNameIs", R"({"List": ["Home"], "Invert": true})", false},
      {"PreviousViewSystemWas", R"({"List": ["None"]})", true},
      {"PreviousViewSystemTypeWas", R"({"List": ["Lobby"]})", false},
      {"PreviousViewNameWas", R"({"List": ["Home"]})", false},
      {"DateTimeConditions", "[]", false},
      {"DateTimeConditions", R"([{"Max": "2024-03-06T00:00:00Z"}, {"Min": "2024-03-07T00:00:00Z"}])", true},
      {"DateTimeConditions", R"([{"Min": "2024-03-07T00:00:00-01:00"}])", false},
      {"DateTimeConditions", R"([{"Max": "2024-03-06T00:00:00Z", "Invert": true}])", true},
      {"DravioConditions", R"([{"TimerTag": "Sale", "IsActive": true}])", true},
      {"DravioConditions", R"([{"TimerTag": "Sale", "IsActive": false}])", false},
      {"DravioConditions", R"([{"TimerTag": "Sale"}])", false},
      {"DravioConditions", R"([{"TimerTag": "Sale", "Invert": true}])", true},
      {"DravioConditions", R"([{"TimerId": "Over", "IsActive": true}])", false},
      {"DravioConditions", R"([{"TimerId": "Running", "IsActive": false}])", true},
      {"DravioConditions", R"([{"TimerId": "Over", "StartedCountCondition": {"Min": 1, "Max": 1}}])", true},
      {"DravioConditions", R"([{"TimerId": "Over", "TimeSinceLastStart": {"Min": "1.11:00:00"}}])", true},
      {"DravioConditions", R"([{"TimerId": "Over", "TimeSinceLastStart": {"Min": "1.13:00:00"}}])", false},
      {"DravioConditions", R"([{"TimerId": "Never", "StartedCountCondition": {"Max": 0}}])", false},
      {"DravioConditions", R"([{"TimerId": "Never", "StartedCountCondition": {"Max": 0, "Invert": true}}])", true},
      {"VONTConditions", "[]", false},
      {"VONTConditions", R"([{"QuestId": "Never", "QuestMode": "Active", "Invert": true}])", false},
      {"QuessaCounterConditions", R"([{"CounterTag": "Never", "CountCondition": {"Max": 0}}])", true},
      {"QuessaCounterConditions", R"([{"Invert": true}])", false},
      {"QuessaConsumableConditions", R"([{"ConsumableId": "Never", "DeltaCondition": {"Min": 1}}])", false},
  };
  for (const auto& [group, value, holds] : cases) {
    // The set holds just this one group. The rows that expect true also show that a group which is
    // left out does not stop a campaign, unlike an empty DateTimeConditions list.
    const auto set = Read<TessivarConditionSet>(Json::Object({{group, Json::Parse(value)}}));
    // The group and its JSON are printed on a failure, as the line number is the same for every
    // row.
    EXPECT_EQ(Get<TessivarContextValidator>().IsContextValid(set), holds) << group << ": " << value;
  }
}

// A lower priority number runs first, and equal numbers keep the order of the document: B has 3, A
// and C both have 7, which gives "BAC". "Disabled" stays out because it lacks Enabled, and "Other"
// because triggers are case-sensitive.
TEST_F(CampaignsTest, RunByPriorityBeforeTheirTriggerIsCountedAndCountsSurviveARestart) {
  StartWith(R"({"1": {"Enabled": true, "Priority": 7, "Triggers": ["Go"], "Actions": ["A"]},
                "2": {"Enabled": true, "Priority": 3, "Triggers": ["Go"], "Actions": ["B"], "Conditions": ["First"]},
                "3": {"Enabled": true, "Priority": 7, "Triggers": ["Go"], "Actions": ["C"]},
                "Disabled": {"Triggers": ["Go"], "Actions": ["D"]},
                "Other": {"Enabled": true, "Triggers": ["go"], "Actions": ["D"]}})");
  // B runs although its condition wants a count of 0 for "Go": conditions are checked before the
  // trigger itself is counted. At the second "Go" the count is 1 and B drops out.
  EXPECT_EQ(Trigger("Go"), "BAC");
  EXPECT_EQ(Trigger("Go"), "AC");
  // Kept for the comparison after the restart, where the stored time must come back exactly equal
  // and not just close.
  const std::optional<DateTime> counted = History().GetOccurrenceTime(Session, "A");
  ASSERT_TRUE(counted);
  EXPECT_LT(std::chrono::abs(*counted - clock.UtcNow()), 3s);

  RunFor(5);
  // 49 hours are 2 full days and one hour, hence the 2 passed days expected below.
  clock.Advance(49h);
  // Starts the program anew. Session counts and times begin empty again, while those under Ever
  // are read back.
  StartAtHome();
  EXPECT_EQ(History().GetEventCount(Ever, "Go"), 2);
  EXPECT_EQ(History().GetEventCount(Session, "Go"), 0);
  EXPECT_EQ(History().GetEventDayPassedCount("Go"), 2);
  EXPECT_EQ(History().GetOccurrenceCount(Ever, "A"), 2);
  EXPECT_EQ(History().GetOccurrenceTime(Ever, "A"), counted);
  EXPECT_FALSE(History().GetOccurrenceTime(Session, "A"));
  // B stays out although the session count of "Go" was 0 again, so EventCountConditions go by the
  // count over all sessions.
  EXPECT_EQ(Trigger("Go"), "AC");
}

// Campaigns 1 to 4 are each broken in another way, 5 is merely held back, and 6 must still run
// after them. Counting an occurrence is itself a trigger of that name: "Loop" starts C, C starts D
// through "Pong", and D starts C again through "Ping", which would go on for ever without a limit.
TEST_F(CampaignsTest, BrokenOnesAreSkippedAndThoseThatTriggerOneAnotherEnd) {
  StartWith(R"({"1": {"Enabled": true, "Triggers": ["Go"], "Conditions": ["Missing"], "Actions": ["A"]},
                "2": {"Enabled": true, "Triggers": ["Go"], "Actions": ["Missing", "A"]},
                "3": {"Enabled": true, "Triggers": ["Go"], "Actions": ["UnknownTimer", "A"]},
                "4": {"Enabled": true, "Triggers": ["Go"], "Actions": ["UnknownSystem"]},
                "5": {"Enabled": true, "Triggers": ["Go"], "Conditions": ["Never", "NotLookedUp"]},
                "6": {"Enabled": true, "Triggers": ["Go"], "Actions": ["B"]},
                "Ping": {"Enabled": true, "Triggers": ["Loop", "D"], "Actions": ["C"]},
                "Pong": {"Enabled": true, "Triggers": ["C"], "Actions": ["D"]}})");
  // Throws away what the start has reported, since the list below must match exactly.
  TakeErrors();
  Trigger("Go");
  // A stands behind the broken part in campaigns 1, 2 and 3. A count of 0 shows that none of them
  // gets that far.
  EXPECT_EQ(History().GetOccurrenceCount(Session, "A"), 0);
  EXPECT_EQ(History().GetOccurrenceCount(Session, "B"), 1);
  // One error for each of the campaigns 1 to 4, in their order. Campaign 5 adds none: "Never"
  // already fails, so "NotLookedUp" is not searched for.
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("Cannot find Missing in Conditions!"), HasSubstr("Cannot find Missing in Actions!"),
                          HasSubstr("'3' failed"), HasSubstr("Failed to parse System")));

  // Keeps the actions that were started before the loop was cut off.
  const std::string first = Trigger("Loop");
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("trigger one another")));
  // The same sequence again means that the limit starts afresh for each trigger, and that a loop
  // which was cut off does not block the next one.
  EXPECT_EQ(Trigger("Loop"), first);
  EXPECT_TRUE(IsHome());
}

// The same action is started twice for each dialog, first as unasked and then as if a button had
// asked for it. Only the unasked one has to wait while dialogs are held back.
TEST_F(CampaignsTest, WhatACampaignOpensWaitsForABonusGameUnlikeWhatAButtonOpens) {
  StartAtHome();
  struct Case {
    const char *system, *systemType, *actionId, *dialog;
  };
  // The five systems reach their dialogs by different routes, and each of them has to pass the
  // mark on. Both Wallet and the invitation end at the login dialog.
  for (const Case& c : {Case{"TriggeredOffer", "", "Welcome", "AwardDialog"},
                        {"Pellaq", "OpenPellaqDialog", "", "PunchCardsDialog"},
                        {"Coupon", "", "", "CouponInputDialog"},
                        {"Wallet", "", "", "FacebookLoginDialog"},
                        {"Social", "AppRequest", "Invite", "FacebookLoginDialog"}}) {
    SCOPED_TRACE(c.system);
    for (const bool isUnasked : {true, false}) {
      // Stands in for a bonus game: it holds back dialogs until End is called.
      Subscription bonusGame =
          Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Player);
      // The system has to be a name that ParseEnum knows, because the result is dereferenced at
      // once.
      EventAction action(*ParseEnum<EventActionSystem>(c.system), c.systemType, c.actionId);
      action.isUnasked = isUnasked;
      Get<IActionRouter>().StartAction(action);
      // For the unasked action this waits the full 3 seconds to show that nothing opens; for the
      // other it returns as soon as the dialog is there.
      EXPECT_EQ(RunUntil([&] { return FindActive(c.dialog); }, 3), !isUnasked);
      bonusGame.End();
      // The held-back dialog must come now and not be lost. The one that was asked for is simply
      // still open.
      EXPECT_TRUE(RunUntil([&] { return FindActive(c.dialog); }, 3));
      // Clears the screen, as a dialog left open would satisfy the next pass before its own action
      // did anything.
      Get<ui::IDialogQueueManager>().DismissAllDialogs();
      RunFor(1);
      ServerAccount().areas["TriggeredAwards"] = {};  // that gift comes once
    }
  }
}

// The trigger goes off while the menu is open. It is counted at once, but its dialog has to wait
// until the menu has closed.
TEST_F(CampaignsTest, WhatTheLobbyTriggersItselfWaitsForTheMenu) {
  // Adds an item behind the logo that raises "Go" 3 seconds later, which leaves time to open the
  // menu first.
  documents.EditText("Lobby", R"("NextItems":["logo"]},)", R"("NextItems":["logo","offer"]},
      {"Id":"offer","DelayMS":3000,"Method":"Tessivar","MethodParams":{"EventName":"Go"}},)");
  Edit("TessivarEvents", R"({"Conditions": {}, "Actions": {"Offer": {"Preset": "LowPremiumDialog"}},
      "Campaigns": {"Offer": {"Enabled": true, "Triggers": ["Go"], "Actions": ["Offer"]}}})");
  StartAtHome();
  ASSERT_TRUE(Tap("MenuButton"));
  // 5 seconds are more than the delay of 3, so the trigger has gone off by the end of this wait.
  // The count below proves that the dialog was held back and not merely late.
  EXPECT_FALSE(RunUntil([this] { return FindActive("LowPremiumDialog"); }, 5));
  EXPECT_EQ(History().GetEventCount(Session, "Go"), 1);
  EXPECT_TRUE(FindActive("MainMenu/Slider"));
  PressBackKey();
  EXPECT_TRUE(RunUntil([this] { return FindActive("LowPremiumDialog"); }, 5));
}

// Where the controller has no offer to show, it passes the moment on as a trigger, so that a
// campaign can answer it.
TEST_F(CampaignsTest, AMomentWithoutAnOfferIsATrigger) {
  StartAtHome();
  dismissesMessages = true;
  auto& offers = Get<meta::TriggeredOfferController>();
  // The lambdas hold a reference to the controller and have to run before the program is stopped.
  // Each moment goes with the trigger it must raise exactly once.
  const std::pair<std::function<void()>, const char*> moments[] = {
      {[&] { offers.OfferChips(false); }, "SlotsLowFunds"},
      {[&] { offers.OfferChips(true); }, "SlotsHighRoller"},
      {[&] { offers.ProcessTriggeredOfferLogic(offers.TriggeredEventIds().purchase); },
       "PostPurchaseAwardDialogClosed"}};
  for (const auto& [moment, trigger] : moments) {
    moment();
    RunFor(0.5);
    EXPECT_EQ(History().GetEventCount(Session, trigger), 1) << trigger;
  }
}

// Closing the gift opens the dialog that the offer names as its preset. That dialog fills its text
// from the type of the trigger and the amount of the gift.
TEST_F(CampaignsTest, TheDialogOfAnOfferKnowsItsTriggerAndWhatThePlayerHasGot) {
  Edit("TriggeredEventsClient", R"({"Offers": {"Welcome": {"Preset": "LowPremiumDialog"}}})");
  // Puts a step before the dialog's own first one that writes both values into the message, where
  // the test can read them.
  documents.EditText("LowPremiumDialog", R"("Id":"Init","Root":"gift","Items":[)",
                     R"("Id":"Init","Root":"say","Items":[{"Id":"say","Method":"SetText","MethodParams":{
      "Target":"Frame/Body/NP-messageText","Text":"@{Type} @{Amount}"}},)");
  StartAtHome();
  // Has to be read before the offer runs, since the gift changes this balance on the server.
  const Decimal before = ServerAccount().balances["Credits"];
  Get<meta::TriggeredOfferController>().ProcessTriggeredOfferLogic("Welcome");
  ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog"); }, 10));
  Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
  ASSERT_TRUE(RunUntil([this] { return FindActive("LowPremiumDialog"); }, 10));
  EXPECT_EQ(TextOf("LowPremiumDialog/NP-messageText"),
            fmt::format("Welcome {}", ServerAccount().balances["Credits"] - before));
}

// Without an outro the dialog is gone as soon as its button is pressed, and the action of that
// button still has to be carried out.
TEST_F(CampaignsTest, AButtonThatClosesItsDialogAtOnceStillOpensAGame) {
  std::string dialog = server::ContentDocuments::Read("content").byId.At("LowPremiumDialog").json.ToText();
  // The first pair renames the outro so that it is no longer found; the second lets the button
  // open a game where it led to the store dialog.
  for (const auto& [before, after] :
       {std::pair(R"("Id":"Outro")", R"("Id":"NoOutro")"),
        std::pair(R"({"Preset":"MainPurchaseDialog"})",
                  R"({"System":"Game","SystemType":"BasicSlots","ActionId":"LanternMoor"})")}) {
    // Stops with a clear failure if the document no longer contains the text; replace would throw
    // for a position that was not found.
    ASSERT_NE(dialog.find(before), std::string::npos);
    dialog.replace(dialog.find(before), std::string_view(before).size(), after);
  }
  Edit("LowPremiumDialog", dialog);
  StartAtHome();
  Get<IActionRouter>().StartAction(EventActionPreset::LowPremiumDialog);
  ASSERT_TRUE(RunUntil([this] { return FindActive("LowPremiumDialog/Ok"); }, 5));
  RunFor(1);
  ASSERT_TRUE(Tap("LowPremiumDialog/Ok"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("SpinButton"); }, 10));
}

/// "To your shelf" leads to another screen, which drops the dialogs that wait.
TEST_F(CampaignsTest, ADialogFollowsAGiftThatLeadsElsewhere) {
  // The gift and the dialog share the trigger, and the gift comes first by its priority. "First"
  // lets "News" through only while "Seen" has not been counted, and "Count" stands behind "Show"
  // in the same campaign.
  Edit("TessivarEvents", R"({
      "Conditions": {"First": {"OccurrenceCountConditions": [{"OccurrenceId": "Seen", "CountCondition": {"Max": 0}}]}},
      "Actions": {"Gift": {"System": "TriggeredOffer", "ActionId": "Welcome"},
                  "Show": {"System": "Dialog", "SystemType": "LunetDialog", "ActionId": "LowPremiumDialog"},
                  "Count": {"System": "Tessivar", "SystemType": "CountOccurrence", "ActionId": "Seen"}},
      "Campaigns": {"Gift": {"Enabled": true, "Priority": 1, "Triggers": ["LobbyDisplayed"], "Actions": ["Gift"]},
                    "News": {"Enabled": true, "Priority": 2, "Triggers": ["LobbyDisplayed"], "Conditions": ["First"],
                             "Actions": ["Show", "Count"]}}})");
  StartAtHome();
  const auto isOpen = [this](const char* dialog) {
    return RunUntil([&] { return FindActive(dialog) != nullptr; }, 10);
  };
  ASSERT_TRUE(isOpen("AwardDialog"));
  // Presses through the pages of the gift until it closes, at most 5 times, so that a gift that
  // never closes cannot hang the test.
  for (int page = 0; page < 5 && FindActive("AwardDialog"); ++page) {
    Tap("AwardDialog/Ok", 1);
    RunFor(1);
  }
  // Holds only if the dialog outlives the change of screen or is brought back after it.
  EXPECT_TRUE(isOpen("LowPremiumDialog"));
}

}  // namespace
}  // namespace velkor::sequencer
