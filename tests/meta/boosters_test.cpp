/*
 * Plays a slot against the test's own server and follows boosters from purchase or gift through
 * use, countdown, pause and end. Most checks compare what the widget shows with the inventory on
 * the server, often after a reply was delayed, refused or lost. Opening the slot starts the
 * program twice: once to get an account, then again so that the client loads what was written to
 * that account. Bindings, interceptors and the clock are therefore set before it. Tests that bind
 * local objects stop the program before those objects go out of scope.
 */
#include "analytics/events/bi_events_list.h"
#include "base/text/number_format.h"
#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/boosters/store/felgan_store_controller.h"
#include "meta/consumables/consumable_pauser.h"
#include "meta/consumables/consumable_triggerer.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_counters_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/timers/active_timers_model.h"
#include "player/player_progress_manager.h"
#include "sequencer/campaigns/tessivar_controller.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/param_values.h"
#include "server/inventory.h"
#include "tests/support/edited_documents.h"
#include "tests/support/recorded_events.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {
namespace {

using server::Trouble;
using testing::IsEmpty;

struct BoostersTest : SlotTest {
  /// Opens the slot as a player of that level who has these.
  void Open(int foxFires, int level = 3) {
    // The first start only creates the account. Level and boosters are then written on the server,
    // and the restart makes the client read them.
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    accountId = Get<player::PlayerProgressManager>().AccountId();
    server.GetWorld().accounts.Find(accountId)->level = level;
    if (foxFires > 0) Give("FoxFire", foxFires);
    Restart();
  }
  void Restart() {
    StopProgram();
    ASSERT_TRUE(OpenSlot());
    RunFor(0.5);
  }
  // Looks the account up anew each time, so it also works after a restart.
  server::Player ServerPlayer() { return {server.GetWorld(), *server.GetWorld().accounts.Find(accountId)}; }
  // Changes the server alone. A running client learns of it through a refresh or a restart.
  void Give(std::string_view id, int amount) {
    server::Player player = ServerPlayer();
    server::AddConsumable(player, id, amount);
  }
  /// Missing unless it runs or is paused.
  Json ServerItem() {
    server::Player player = ServerPlayer();
    return server::ConsumablesBlock(player)["Inventory"]["FoxFire"]["TriggeredItems"][0];
  }
  // Also false when the booster has ended, so a test that expects a resumed booster has to check
  // the item as well.
  bool IsPausedOnServer() { return bool(ServerItem()["PausedDate"]); }

  void Expand() {
    // Taps only while the panel is closed, so the helpers below can call this at any time. A
    // failed assertion leaves just this helper, and the test goes on.
    if (!FindActive("Boosters/Panel")) ASSERT_TRUE(Tap("Boosters/Toggle"));
    RunFor(0.5);
  }
  void Use(const std::string& id = "FoxFire") {
    Expand();
    ASSERT_TRUE(Tap("Rows/" + id + "/Use"));
    ASSERT_TRUE(RunUntil([&] { return FindActive("Running/" + id); }, 5));
  }
  std::string ShownCount(const std::string& id = "FoxFire") {
    Expand();
    return TextOf("Rows/" + id + "/Count/Text");
  }
  void SpinToNextLevel() {
    // One point short, so whatever the next spin earns lifts the player to the next level.
    ServerAccount().balances["LevelIndexPoint"] = server.GetWorld().levels.At(ServerAccount().level).points - 1;
    Force({"NoWin"});
    ASSERT_TRUE(Tap("SpinButton"));
  }
  Decimal Gems() { return Get<player::PlayerProgressManager>().PremiumBalance(); }

  std::string accountId;
};

TEST_F(BoostersTest, ABoosterRaisesWinsUntilItsCountdownEnds) {
  analytics::RecordedEvents events;
  bind = [&](TestModule& root) { root.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  Open(2);
  // Created before the booster is used, to show that the parameters look up the running boosters
  // when asked instead of keeping a copy.
  const auto params = Get<ui::RootEventParamsFactory>().CreateEventParams();
  Use();
  EXPECT_EQ(dynamic_cast<const sequencer::IIndexable&>(*params->triggeredConsumables).GetValueForIndex("0"), "FoxFire")
      << "also for a sequence that began before";
  EXPECT_EQ(ShownCount(), "1");
  ASSERT_TRUE(Tap("Boosters/Close"));

  Decimal boosted, original;
  const Subscription boosts = Get<QuessaSignals>().boostActivated.AddListener([&](QuessaBoostType) {
    // The model is empty again once the spin is over, so the values are copied while the signal is
    // being dispatched.
    for (const Boost& boost : Get<QuessaBoostsModel>().GetBoosts())
      std::tie(original, boosted) = std::pair(boost.originalValue, boost.boostedValue);
    return TaskHandle();
  });
  const Decimal before = ServerChips();
  Force({"SmallWin"});
  ASSERT_TRUE(Spin());
  // Shows that the listener ran and the equation below doesn't merely compare zeros.
  EXPECT_GT(original, 0);
  const Decimal share = server.GetWorld().ReadRules("Boosters")["FoxFireWins"]["Share"].AsDecimal();
  // The share is rounded up before it is added. With a share of 0.1, a win of 1001 would gain 101
  // and pay 1102.
  EXPECT_EQ(boosted, original + (original * share).Ceiling());
  // The spin costs 1000 and pays the boosted win, not the original one.
  EXPECT_EQ(ServerChips(), before - 1000 + boosted);
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_TRUE(FindActive("Running/FoxFire/Gain"));
  EXPECT_THAT(Get<QuessaBoostsModel>().GetBoosts(), IsEmpty());
  EXPECT_EQ(Get<QuessaCountersModel>().GetCounter("BoostedSpins").count, 1);
  const std::vector<Json> spins = events.DetailsOf(analytics::BIEventsList::Spin);
  ASSERT_THAT(spins, testing::SizeIs(1));
  EXPECT_EQ(spins[0]["bm"], Json(1));
  EXPECT_EQ(spins[0]["bid"], Json("FoxFire"));

  // Longer frames let the long waits below pass in fewer steps.
  frameTime = std::chrono::milliseconds(500);
  // The booster still runs after these 90 seconds. Another 30, added to the time the spin took,
  // bring it past its end.
  RunFor(90);
  EXPECT_TRUE(FindActive("Running/FoxFire"));
  RunFor(30);
  EXPECT_FALSE(FindActive("Running/FoxFire"));
  EXPECT_FALSE(ServerItem());
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // The program still uses the local recorder as its event tracker, so it must stop before the
  // recorder is destroyed.
  StopProgram();
}

TEST_F(BoostersTest, WhatItAddsIsShownAlsoIfItEndsDuringTheSpin) {
  Open(1);
  Use();
  // Leaves the booster a moment to live, so it covers the start of the spin but ends before the
  // win is shown. Its entry disappears, comes back for the gain and disappears again.
  RunFor(118.5);
  Force({"SmallWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(RunUntil([this] { return !FindActive("Running/FoxFire"); }, 3));
  EXPECT_TRUE(RunUntil([this] { return FindActive("Running/FoxFire/Gain"); }, 10));
  EXPECT_TRUE(RunUntil([this] { return !FindActive("Running/FoxFire"); }, 3));
  StopProgram();
}

TEST_F(BoostersTest, TwoTriggersAtOnceSpendOneBooster) {
  Open(3);
  // Keeps the first trigger waiting for its reply while the tap below asks for the same booster.
  // Only one of the three may be spent, which leaves 2.
  server.Misbehave({.path = "consumables/FoxFire", .trouble = Trouble::Delay});
  Get<ConsumableTriggerer>().Trigger("FoxFire");
  Use();
  RunFor(2);
  EXPECT_EQ(server::CountConsumable(ServerPlayer(), "FoxFire"), 2);
}

TEST_F(BoostersTest, TheCountdownStopsWhileADialogIsOpen) {
  Open(1);
  Use();
  Expand();
  ASSERT_TRUE(Tap("Boosters/Store"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("Running/FoxFire/Paused"); }, 5));
  // Lets the display settle before its text is kept for comparison.
  RunFor(1);
  const std::string shown = TextOf("Running/FoxFire/Time");
  RunFor(5);
  EXPECT_TRUE(IsPausedOnServer());
  EXPECT_EQ(TextOf("Running/FoxFire/Time"), shown);

  ASSERT_TRUE(Tap("Store/NP-closeButton"));
  RunFor(3);
  EXPECT_FALSE(IsPausedOnServer());
  EXPECT_FALSE(FindActive("Running/FoxFire/Paused"));
  // The text has to change again, which shows that the countdown itself goes on and not just that
  // the pause mark is gone.
  EXPECT_NE(TextOf("Running/FoxFire/Time"), shown);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(BoostersTest, FreeSpinsPauseIt) {
  Open(1);
  Use();
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return IsPausedOnServer(); }));
  // Asks for the item too, since a booster that ended would also count as not paused.
  EXPECT_TRUE(RunUntil([&] { return ServerItem() && !IsPausedOnServer(); }, 300));
  EXPECT_FALSE(FindActive("FreeSpinsCounter"));
}

TEST_F(BoostersTest, ItResumesAfterARestart) {
  Open(1);
  Use();
  Get<ConsumablePauser>().AddPauseReason(PauseReason::QuestFlow);
  ASSERT_TRUE(RunUntil([&] { return IsPausedOnServer(); }, 2));
  // The pause reason is never removed. It exists only in the client and goes with the restart,
  // while the server still has the booster paused until the new start resumes it.
  Restart();
  EXPECT_FALSE(IsPausedOnServer());
  EXPECT_TRUE(FindActive("Running/FoxFire/Halo"));
}

TEST_F(BoostersTest, AnEmptyReplyPausesIt) {
  int pauses = 0;
  // The server does carry out the pause, and only its reply is emptied. The client must take that
  // as a success: show the pause and not send the request again during the 20 seconds.
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (!request.path.ends_with("/pause")) return reply;
    ++pauses;
    reply.body = "{}";
    return reply;
  };
  Open(1);
  Use();
  Get<ConsumablePauser>().AddPauseReason(PauseReason::QuestFlow);
  RunFor(20);
  EXPECT_EQ(pauses, 1);
  EXPECT_TRUE(FindActive("Running/FoxFire/Paused"));
}

TEST_F(BoostersTest, AResumeThatFailedIsTriedAgain) {
  Open(1);
  Use();
  Get<ConsumablePauser>().AddPauseReason(PauseReason::QuestFlow);
  ASSERT_TRUE(RunUntil([&] { return IsPausedOnServer(); }, 2));
  server.Misbehave({.path = "consumables/item", .trouble = Trouble::Status, .status = 400});
  Get<ConsumablePauser>().RemovePauseReason(PauseReason::QuestFlow, true);
  RunFor(1);
  // Still paused after a second, so the refusal did hit the resume. Nothing below asks again, so
  // the client has to retry by itself.
  EXPECT_TRUE(IsPausedOnServer());
  EXPECT_TRUE(RunUntil([&] { return !IsPausedOnServer(); }, 20));
}

TEST_F(BoostersTest, TheWidgetShowsTheServersInventoryAfterALateReply) {
  Open(2);
  // The reply to the trigger arrives after the pack has been bought and must not overwrite the
  // newer count. Of 2 boosters one is used and the pack adds 3, so 4 have to be shown.
  server.Misbehave({.path = "consumables/FoxFire", .trouble = Trouble::Delay, .seconds = 2});
  Get<ConsumableTriggerer>().Trigger("FoxFire");
  RunFor(0.3);
  Get<FelganStoreController>().ObtainFelganDrawPackage("FoxFirePack", false);
  RunFor(5);
  EXPECT_EQ(ShownCount(), "4");
  EXPECT_TRUE(FindActive("Running/FoxFire"));
}

TEST_F(BoostersTest, TheWidgetShowsTheServersInventoryAfterARepeatedReply) {
  Open(2);
  // The trigger gets no answer and has to be asked again. The 4 below is 2 - 1 + 3, whereas a
  // repeat that spent another booster would leave 3.
  server.Misbehave({.path = "consumables/FoxFire", .trouble = Trouble::NoAnswer});
  const TaskHandle trigger = Get<ConsumableTriggerer>().Trigger("FoxFire");
  RunFor(0.3);
  Get<FelganStoreController>().ObtainFelganDrawPackage("FoxFirePack", false);
  // The handle runs until the trigger is settled, repeats included.
  ASSERT_TRUE(RunUntil([&] { return !trigger.IsRunning(); }));
  RunFor(3);
  EXPECT_EQ(server::CountConsumable(ServerPlayer(), "FoxFire"), 4);
  EXPECT_EQ(ShownCount(), "4");
}

TEST_F(BoostersTest, APendingAwardCountsOnceItIsClaimed) {
  Open(3);
  // The server has already counted the award, so the widget holds back what the player hasn't
  // seen: 3 - 2 = 1.
  Get<PendingConsumables>().AddPendingConsumable("FoxFire", 2);
  // The widget counts again on this signal, so it is sent after each change to the pending awards.
  Get<QuessaSignals>().consumablesUpdateCounter.Dispatch();
  EXPECT_EQ(ShownCount(), "1");
  Get<PendingConsumables>().ClaimPendingConsumable("Win");
  Get<QuessaSignals>().consumablesUpdateCounter.Dispatch();
  EXPECT_EQ(ShownCount(), "3");
  // The first claim took the only pending award, and claiming with nothing left is an error.
  EXPECT_THROW(Get<PendingConsumables>().ClaimPendingConsumable("Win"), std::logic_error);
}

TEST_F(BoostersTest, ABoosterOutOfSeasonIsListedWhileThePlayerHasIt) {
  EditedDocuments documents(*this);
  // Moves the booster to another season. The edit and its binding must precede the start, when the
  // documents are read.
  documents.EditText("QuessaClient", R"("BOOSTERS/MOON_DEW_EFFECT","Season":"Harvest")",
                     R"("BOOSTERS/MOON_DEW_EFFECT","Season":"Frost")");
  bind = [&](TestModule& module) { documents.Bind(module); };
  Open(0);
  Expand();
  EXPECT_TRUE(FindActive("Rows/FoxFire/Price"));
  EXPECT_FALSE(FindActive("Rows/MoonDew"));
  // Owning one is enough to list it out of season. Once it has been used and its countdown has
  // ended, neither the count nor the timer keeps the row.
  Give("MoonDew", 1);
  Get<QuessaConsumablesApiController>().Refresh();
  Use("MoonDew");
  frameTime = std::chrono::milliseconds(500);
  RunFor(121);
  Expand();
  EXPECT_FALSE(FindActive("Rows/MoonDew"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  StopProgram();
}

TEST_F(BoostersTest, OfVeryManyKindsTheWidgetListsTheMostNumerousAndThoseThatRun) {
  Open(1);
  Use();
  // Each kind gets its own number as its amount, so the order by amount is unambiguous.
  for (int i = 1; i <= 60; ++i) Give(fmt::format("Kind{}", i), i);
  Get<QuessaConsumablesApiController>().Refresh();
  RunFor(1);
  Get<QuessaSignals>().consumablesUpdateCounter.Dispatch();
  Expand();
  // The 50 most numerous kinds, Kind60 down to Kind11, and FoxFire, of which none is left but
  // which still runs.
  EXPECT_EQ(FindActive("Boosters/Rows")->Children().size(), 51);
  EXPECT_TRUE(FindActive("Rows/Kind60"));
  EXPECT_TRUE(FindActive("Rows/Kind11"));
  EXPECT_FALSE(FindActive("Rows/Kind10"));
  EXPECT_TRUE(FindActive("Rows/FoxFire"));
}

TEST_F(BoostersTest, TheStoreSellsAPack) {
  Open(0);
  const Decimal gems = Gems();
  Expand();
  ASSERT_TRUE(Tap("Boosters/Store"));
  RunFor(1.5);
  ASSERT_TRUE(Tap("Items/Group0"));
  RunFor(0.5);
  ASSERT_TRUE(Tap("Popup/Ok"));
  ASSERT_TRUE(RunUntil([&] { return !FindActive("Popup"); }, 5));
  RunFor(0.5);
  // Amounts and prices are read from the server's rules, so the test holds when those are changed.
  const Json pack = server.GetWorld().ReadRules("Draws/FoxFirePack");
  const int foxFires = pack["Prizes"][0]["Items"][0]["Amount"].AsInt();
  EXPECT_EQ(server::CountConsumable(ServerPlayer(), "FoxFire"), foxFires);
  EXPECT_FALSE(FindActive("Toggle/Total")) << "the pack is still to be unwrapped";
  // Unwraps the pack through however many dialogs come. A tap that finds no Ok is ignored, because
  // the next dialog may not have opened yet.
  for (int i = 0; i < 10 && !Get<ui::IDialogQueueManager>().AreDialogsFinished(); ++i) {
    RunFor(1);
    static_cast<void>(Tap("Ok", 1));
  }
  EXPECT_EQ(Gems(), gems - pack["CostTiers"]["Standard"]["Amount"].AsDecimal());
  EXPECT_EQ(ShownCount(), std::to_string(foxFires));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(BoostersTest, ARefusedPurchaseRestoresTheBalance) {
  Open(0);
  const Decimal gems = Gems();
  server.Misbehave({.path = "gacha", .trouble = Trouble::Status, .status = 402});
  // Lets reading the balance fail too, so the client has to take back its own deduction instead of
  // relying on a fresh figure.
  server.Misbehave({.path = "balances", .trouble = Trouble::Status, .times = 0});
  Expand();
  EXPECT_FALSE(FindActive("Rows/FoxFire/Buy")) << "the rows change places, so a single tap mustn't buy";
  ASSERT_TRUE(Tap("Rows/FoxFire/Select"));
  ASSERT_TRUE(Tap("Rows/FoxFire/Buy"));
  ASSERT_TRUE(RunUntil([&] { return !messages.empty(); }, 5));
  EXPECT_THAT(messages, testing::ElementsAre("BOOSTERS/STORE_TITLE"));
  EXPECT_EQ(Gems(), gems);
}

TEST_F(BoostersTest, WithTooFewGemsThePanelOffersMoreAtOnce) {
  // Replaces the fixture's binding with the real controller, which the dialog expected below
  // depends on.
  bind = [](TestModule& module) {
    module.Rebind<sequencer::ITessivarController>().To<sequencer::TessivarController>().CrossContext();
  };
  Open(0);
  // Changes the balance in the client only, so the offer has to come from the client's own check
  // and not from a refusal by the server.
  Get<player::PlayerProgressManager>().SetPremiumBalance(0);
  Expand();
  ASSERT_TRUE(Tap("Rows/FoxFire/Select"));
  ASSERT_TRUE(Tap("Rows/FoxFire/Buy"));
  EXPECT_TRUE(RunUntil([&] { return FindActive("LowPremiumDialog"); }, 3));
}

TEST_F(BoostersTest, APurchaseWithoutAnAnswerMayHaveGoneThrough) {
  Open(0);
  const Decimal gems = Gems();
  // The server carries out the purchase, but its replies are lost. After three of them the client
  // reports an unanswered request and not a refusal.
  server.Misbehave({.path = "gacha", .trouble = Trouble::Dropped, .times = 3});
  Expand();
  ASSERT_TRUE(Tap("Rows/FoxFire/Select"));
  ASSERT_TRUE(Tap("Rows/FoxFire/Buy"));
  ASSERT_TRUE(RunUntil([&] { return !messages.empty(); }, 20));
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/REQUEST_UNANSWERED_TITLE"));
  RunFor(2);
  // The gems are spent and one booster is there, so the repeated requests bought just once.
  EXPECT_LT(Gems(), gems);
  EXPECT_EQ(ShownCount(), "1");
}

TEST_F(BoostersTest, TheNextPlayerSeesNothingOfTheLastOnes) {
  Open(2);
  Use();
  // Gives the models something to lose that Use alone wouldn't fill: a pending award and a boost.
  Get<PendingConsumables>().AddPendingConsumable("FoxFire", 1);
  Get<QuessaBoostsModel>().UpdateBoosts(network::BoostModels{{}, {network::BoostModel()}, {}});
  // No time passes before the checks, so everything must be cleared during the dispatch itself.
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  EXPECT_THAT(Get<QuessaConsumablesModel>().GetConsumables(), IsEmpty());
  EXPECT_EQ(Get<QuessaConsumablesModel>().Countables().GetTagged("Booster").count, 0);
  EXPECT_EQ(Get<PendingConsumables>().GetPendingAmount("FoxFire"), 0);
  EXPECT_THAT(Get<QuessaBoostsModel>().GetBoosts(), IsEmpty());
  EXPECT_FALSE(Get<ActiveTimersModel>().IsAnyTimerActiveWithTag("Booster"));
}

TEST_F(BoostersTest, AReplyFromBeforeAResetGivesTheNextPlayerNothing) {
  Open(2);
  server.Misbehave({.path = "consumables/FoxFire", .trouble = Trouble::Delay, .seconds = 2});
  const TaskHandle trigger = Get<ConsumableTriggerer>().Trigger("FoxFire");
  // The reset falls between the request and its reply, which takes 2 seconds. When the trigger has
  // finished, the reply must not have filled the emptied model.
  RunFor(0.5);
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  ASSERT_TRUE(RunUntil([&] { return !trigger.IsRunning(); }));
  EXPECT_THAT(Get<QuessaConsumablesModel>().GetConsumables(), IsEmpty());
}

TEST_F(BoostersTest, AFailedReadOfTheInventoryIsRepeated) {
  Open(1);
  Give("FoxFire", 4);
  // Two reads fail and the third succeeds. It has to come within the 11 seconds below and show 1 +
  // 4 = 5, without a message to the player.
  server.Misbehave({.path = "consumables", .trouble = Trouble::Status, .times = 2, .status = 400});
  Get<QuessaConsumablesApiController>().Refresh();
  RunFor(11);
  EXPECT_EQ(ShownCount(), "5");
  EXPECT_THAT(messages, IsEmpty());
}

TEST_F(BoostersTest, AServerWithoutBoostersIsAskedOnce) {
  int calls = 0;
  interceptor = [&](const server::HttpRequest& request) {
    // Only the inventory itself is missing. Paths below it still reach the server.
    if (request.path != "consumables") return server.Answer(request);
    ++calls;
    return server::HttpReply{404, {{"Content-Type", "application/json"}}, "{}"};
  };
  Open(1);
  RunFor(30);
  // Drops the calls made during the start, so that only the refresh counts. Unlike the 400 in the
  // test above, a 404 isn't worth repeating.
  calls = 0;
  Get<QuessaConsumablesApiController>().Refresh();
  RunFor(30);
  EXPECT_EQ(calls, 1);
}

TEST_F(BoostersTest, AButtonThatASequenceCreatesTwiceBuysOnce) {
  EditedDocuments documents(*this);
  const std::string button = "\"Widget/Panel/Body/Rows/@{ConsumableId}/Price/Buy\"", end = ",\"ConsumableId\"";
  // Turns the single target into a list that names the same button twice. The trailing text is
  // part of the search so that only this use of the button is replaced.
  documents.EditText("BoosterInventory", "\"Target\":" + button + end,
                     "\"Targets\":[" + button + "," + button + "]" + end);
  bind = [&](TestModule& module) { documents.Bind(module); };
  Open(0);
  Expand();
  ASSERT_TRUE(Tap("Rows/FoxFire/Select"));
  ASSERT_TRUE(Tap("Rows/FoxFire/Buy"));
  RunFor(2);
  // One tap, one purchase: a second handler on the button would have made it 2.
  EXPECT_EQ(server::CountConsumable(ServerPlayer(), "FoxFire"), 1);
  StopProgram();
}

TEST_F(BoostersTest, WithoutTheTutorialAnUnlockedWidgetIsShownClosed) {
  EditedDocuments documents(*this);
  documents.EditText("ClientMeta", "\"BoosterUnlockTutorialEnabled\":true", "\"BoosterUnlockTutorialEnabled\":false");
  bind = [&](TestModule& module) { documents.Bind(module); };
  // Starts one level below the unlock, so the next level brings the widget.
  Open(0, 2);
  SpinToNextLevel();
  // Taps away the dialogs of the new level until the toggle appears. Not every try finds an Ok.
  for (int i = 0; i < 20 && !FindActive("Boosters/Toggle"); ++i) static_cast<void>(Tap("Ok", 1));
  RunFor(2);
  EXPECT_TRUE(FindActive("Boosters/Toggle"));
  EXPECT_FALSE(FindActive("Boosters/Panel"));
  StopProgram();
}

TEST_F(BoostersTest, AGlobalBoostIsShownUntilItEndsAndEachGainIsLoggedOnce) {
  analytics::RecordedEvents events;
  bind = [&](TestModule& root) { root.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  // The boost follows the clock and not the inventory, so the time is set before the start. It
  // leaves between 30 and 59 seconds on the countdown.
  clock.SetUtcNow(DateTime(2025, 6, 1, 12, 9, 0, DateTimeKind::Utc));
  Open(0);
  EXPECT_THAT(TextOf("Running/Starlight/Time"), testing::ContainsRegex("0:[345]"));

  const Decimal before = ServerAccount().balances["Experience"], points = server.GetWorld().levels.PointsForBet(1000);
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  // The gain is rounded up here as well. With 15 points and a share of 0.1 it would be 2, for 17
  // in all.
  EXPECT_EQ(ServerAccount().balances["Experience"] - before,
            points + (points * server.GetWorld().ReadRules("Boosters")["Starlight"]["Share"].AsDecimal()).Ceiling());
  EXPECT_TRUE(FindActive("Running/Starlight/Gain"));
  // The spin has logged one gain and this update adds the second. The empty update that follows
  // must not log anything.
  Get<QuessaBoostsModel>().UpdateBoosts(network::BoostModels{{network::BoostModel()}, {}, {}});
  Get<QuessaBoostsModel>().UpdateBoosts(network::BoostModels());
  EXPECT_THAT(events.DetailsOf(analytics::BIEventsList::BoostActivated), testing::SizeIs(2));

  frameTime = std::chrono::milliseconds(500);
  RunFor(60);
  EXPECT_FALSE(FindActive("Running/Starlight"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  StopProgram();
}

TEST_F(BoostersTest, TheStoreSellsACrateForMoney) {
  Open(0);
  const Decimal chips = ServerChips();
  Expand();
  ASSERT_TRUE(Tap("Boosters/Store"));
  RunFor(1.5);
  EXPECT_THAT(TextOf("Items/Group4/Price/Text"), testing::HasSubstr("1.99"));
  const Json crate = server.GetWorld().ReadRules("Store")["Packages"]["BoosterCrate"];
  const Decimal prize = InChips(crate["Base"]["Bets"]);
  EXPECT_EQ(TextOf("Items/Group4/Chips"), FormatNumber(prize));
  ASSERT_TRUE(Tap("Items/Group4"));
  RunFor(0.5);
  ASSERT_TRUE(Tap("Popup/Ok"));
  // Works through the dialogs after the purchase, closing those without an Ok by their close
  // button. Rounds in which neither is there are harmless.
  for (int i = 0; i < 10; ++i) {
    RunFor(1);
    if (!Tap("Ok", 1)) static_cast<void>(Tap("NP-closeButton", 0.1));
  }
  EXPECT_EQ(ServerChips(), chips + prize);
  for (const char* booster : {"FoxFire", "OwlInk"})
    EXPECT_EQ(ShownCount(booster), crate["Consumables"][booster].ToText());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(BoostersTest, TheLevelThatUnlocksThemGivesSomeAndOpensTheWidget) {
  Open(0, 2);
  EXPECT_FALSE(FindActive("Boosters/Toggle"));
  SpinToNextLevel();
  // The tutorial opens the panel and selects a row by itself. The test only confirms the dialogs
  // on the way.
  for (int i = 0; i < 20 && !FindActive("Rows/Selected"); ++i) {
    static_cast<void>(Tap("Ok", 1));
    RunFor(1);
  }
  EXPECT_TRUE(FindActive("Rows/FoxFire/Selected"));
  EXPECT_TRUE(FindActive("Rows/FoxFire/Effect")) << "the player sees it for the first time";
  EXPECT_EQ(ShownCount(), "2");
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(RunUntil([&] { return !FindActive("Boosters/Panel"); }, 1)) << "it covers the reels";
}

TEST_F(BoostersTest, AutoPlayWaitsForTheOpenPanelUntilThePlayerTapsSpin) {
  Open(1);
  // One result for the spin that auto play starts and one for the spin after the wait.
  Force({"NoWin", "NoWin"});
  ASSERT_TRUE(Tap("TurboButton"));
  ASSERT_TRUE(WaitFor(slots::SpinState::Spinning));
  ASSERT_TRUE(Tap("Boosters/Toggle"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForAutoSpin));
  // Long enough to show that auto play doesn't go on by itself while the panel is open.
  RunFor(10);
  EXPECT_TRUE(IsIn(slots::SpinState::WaitingForAutoSpin));
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(WaitFor(slots::SpinState::Spinning, 3));
  EXPECT_TRUE(RunUntil([&] { return !FindActive("Boosters/Panel"); }, 1));
}

TEST_F(BoostersTest, AWinWaitsForTheOpenPanelUntilThePlayerGoesOnOrGoesBack) {
  Open(1);
  for (const bool goesBack : {false, true}) {
    Force({"SmallWin"});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(Tap("Boosters/Toggle"));
    // The win is held back once the reels have stopped: the button offers to continue, but the
    // state remains Spinning until the player acts.
    ASSERT_TRUE(RunUntil([&] { return TextOf("SpinButton/Text").find("Continue") != std::string::npos; }, 10));
    RunFor(5);
    EXPECT_TRUE(IsIn(slots::SpinState::Spinning));
    if (goesBack) PressBackKey();
    // When the back key was pressed, the button is not tapped, as the right side isn't evaluated
    // then.
    EXPECT_TRUE(goesBack || Tap("SpinButton"));
    EXPECT_TRUE(WaitFor(slots::SpinState::WinCelebration, 3));
    EXPECT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
    // The button must read as before, or the second round couldn't start its spin.
    EXPECT_EQ(TextOf("SpinButton/Text"), "Spin");
  }
}

TEST_F(BoostersTest, APanelDoesntHoldBackTheGiftForWhoeverCantPayASpin) {
  Open(1);
  // Written on the server, so the client needs the restart to know that it can't pay.
  ServerChips() = 0;
  Restart();
  Expand();
  // The tap can't start a spin, and the open panel must not keep the gift waiting either.
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(RunUntil([&] { return FindActive("AwardDialog"); }, 5));
}

TEST_F(BoostersTest, TheStoreOffersAnotherPackageEachDay) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  auto& packages = Get<FelganDrawPackagesMetaModel>();
  // The day counts through a cycle and may be negative, in which case a package still has to be
  // found.
  for (const auto& [day, package] : {std::pair(4, "MoonDewPack"), {7, "MoonDewSingle"}, {-5, "MoonDewPack"}}) {
    packages.SetStoreStateCycleIndex(day);
    EXPECT_EQ(packages.GetFelganStoreState({"3"}).at(0).packageId, package);
  }
}

}  // namespace
}  // namespace velkor::meta
