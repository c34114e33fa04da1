// A slot whose sequences only log, with tumbles and with bonus games that the tests script.

#include "games/slots/model/slot_hooks.h"

#include "base/files.h"
#include "framework/context_view.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "games/core/context/game_kinds.h"
#include "games/core/context/game_signals.h"
#include "games/core/game_engine.h"
#include "games/core/game_state.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/server/basic_slots_api_controller.h"
#include "games/slots/model/slots_locking_model.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/slot_fixture.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/buttons/spin_button.h"

namespace velkor::slots {
namespace {

namespace fs = std::filesystem;
using enum SpinState;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The doubled braces are escapes for fmt. The values go in as an argument, so placeholders such as
// @{Amount} reach the sequence unchanged and are filled in when it is played. TakeEvents() looks
// for the word "raised" that the text starts with.
Json LoggingSequence(std::string_view event, std::string_view values = {}) {
  return Json::Parse(fmt::format(
      R"({{"Id": "{0}", "Root": "log", "Items": [{{"Id": "log", "Method": "Log", "MethodParams": {{"Text": "raised {0}{1}"}}}}]}})",
      event, values));
}

/// The sample edition with the slots "Probe" and "Cascade", and the bonus games of the first.
const fs::path& ProbeContent() {
  // Built once and then shared by the tests of this process, so no test may change a file in it.
  static const TemporaryFolder folder;
  const fs::path& content = folder.Path();
  // A copied rules folder means that an earlier call has already built the content.
  if (fs::exists(content / "rules")) return content;
  for (const char* part : {"documents", "parts", "rules", "texts"}) {
    fs::copy(fs::path("content") / part, content / part, fs::copy_options::recursive | fs::copy_options::skip_symlinks);
  }

  Json slot = Json::Parse(*ReadFile(content / "documents/lantern_moor/LanternMoor.json")), sequences = Json::Array();
  for (const char* event : {"Intro", "ReelsStart", "ReelsStop", "WinCelebration", "Pause", "Resume",
                            "TransitionToBonusGameStarted", "BetTierChanged", "IdleStart", "IdleEnd"}) {
    sequences.Append(LoggingSequence(event));
  }
  for (const char* event : {"EarlyInitial", "Initial", "EarlyExtra", "Extra"}) {
    sequences.Append(LoggingSequence(fmt::format("{}FreeSpinCelebration", event), " @{Amount}"));
  }
  sequences.Append(LoggingSequence("FinalFreeSpinCelebration", " @{TotalWinnings} @{WinCelebrationTier}"));
  for (const char* direction : {"To", "Switch", "From"}) {
    sequences.Append(LoggingSequence(fmt::format("Transition{}FreeSpinStarted", direction)));
  }
  // Replaces the sequences of the sample slot, so that what it logs is all that it plays.
  slot.Set("EventSequences", sequences);
  // The set "Inner" gets its own label for the last spin, which differs from the others so that
  // the nested test can tell it apart.
  slot.Set("SpinButton", Json::Parse(R"({"FreeSpins": [
    {"Id": "Inner", "PluralKey": "SLOT/AMOUNT", "SingularKey": "SLOT/AMOUNT", "LastKey": "SLOT/POP_BET_MAX"}]})"));
  // The follower has its own document and gets the slot's signals through its binding module.
  // SpinStarted, PreWinCelebration and BetChanged in the logs come from it and not from the slot's
  // own sequences.
  slot.Set("Elements",
           Json::Parse(
               R"([{"Id": "Follower", "ConfigId": "Follower", "BindingModules": ["elementsslotssignallistener"]}])"));
  slot.Set("Views", Json::Parse(R"([{"GameObjectName": "Follower", "InstantiatableId": "Follower"}])"));
  const Json follower = Json::Object(
      {{"EventSequences",
        Json::Array({LoggingSequence("SpinStarted"), LoggingSequence("PreWinCelebration", " @{WinCelebrationTier}"),
                     LoggingSequence("BetChanged", " @{PreviousBetTier} @{CurrentBetTier}")})}});
  WriteFile(content / "documents/Follower.json", follower.ToText());
  Json rules = Json::Parse(*ReadFile(content / "rules/Slots/LanternMoor.json"));
  WriteFile(content / "documents/Probe.json", slot.ToText());
  WriteFile(content / "rules/Slots/Probe.json", rules.ToText());
  // The same slot as "Probe". It differs by its bonus games in the manifest below, which lack a
  // document or a known kind.
  WriteFile(content / "documents/Gaps.json", slot.ToText());
  WriteFile(content / "rules/Slots/Gaps.json", rules.ToText());
  // Set after the rules of the other two slots are written, so that "Cascade" alone tumbles.
  rules.Set("Mechanisms", Json::Parse(R"({"Tumble": {}})"));
  Json origins = Json::Array();
  // Five reels with the rows -1 to 3 give 25 origins, each refilled along (0, -1).
  for (int reel = 0; reel < 5; ++reel) {
    for (int row = -1; row < 4; ++row) {
      origins.Append(Json::Object({{"Position", Json::Array({reel, row})}, {"RefillDirection", Json::Array({0, -1})}}));
    }
  }
  slot.Set("SymbolRefillOrigins", origins);
  WriteFile(content / "documents/Cascade.json", slot.ToText());
  WriteFile(content / "rules/Slots/Cascade.json", rules.ToText());

  // The id "Default" is the one that BonusGame::Get() returns, so both bonus games find their
  // settings.
  WriteFile(content / "documents/Bonus.json", R"({"InitSettings": [{"Id": "Default"}]})");
  WriteFile(content / "documents/OwnScreen.json", R"({"InitSettings": [{"Id": "Default"}]})");
  // Some entries are broken on purpose, each in one way: no document, an unregistered kind, an
  // unknown module. "Inside" is an additive game that opens over the slot, while "Outside" is a
  // game of its own and replaces it.
  WriteFile(content / "documents/GameManifest.json", R"({"GameConfigs": [
    {"Id": "Cascade", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Cascade"}},
    {"Id": "NoDocument", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "NoDocument"}},
    {"Id": "NoKind", "EventAction": {"System": "Game", "SystemType": "CasualGame", "ActionId": "NoKind"}},
    {"Id": "NoModule", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Cascade",
                                       "BindingModules": ["unknown"]}},
    {"Id": "Gaps", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Gaps"}, "BonusGames": [
      {"Id": "A", "EventAction": {"System": "Game", "SystemType": "BasicPicker", "ActionId": "NoDocument"}},
      {"Id": "B", "EventAction": {"System": "Game", "SystemType": "CasualGame", "ActionId": "NoKind"}}]},
    {"Id": "Probe", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Probe"}, "BonusGames": [
      {"Id": "Inside", "EventAction": {"System": "AdditiveGame", "SystemType": "BasicPicker", "ActionId": "Bonus"}},
      {"Id": "Outside", "EventAction": {"System": "Game", "SystemType": "BasicPicker", "ActionId": "OwnScreen"}}]}]})");
  return content;
}

// What a test tells the scripted classes, and the bonus game they hand back. They share this one
// object by reference, so a change counts from the next call on and is kept when the program
// restarts.
struct Script {
  std::string wonBonus;                                  // by the next spin
  std::string pendingBonus;                              // in the slot's state
  std::deque<std::vector<FreeSpinStateInfo>> freeSpins;  // of the next spins
  int stateResultCode = 1;
  bool bonusLoads = true;
  double jackpotIntroSeconds = 0;
  Ref<GameObject> bonusGame;  // from its intro on
};

// Passes requests to the real controller and edits what comes back. Bets, wins and balances are
// therefore the server's, while free spin sets and bonus games are the test's.
class ScriptedApi final : public IBasicSlotsApiController {
 public:
  INJECT(ScriptedApi(network::ApiDependencies& api, const player::PlayerProgressManager& player, Script& script))
      : server_(api, player), script_(script) {}

  Call<BasicSlotsSpin> DoSpin(std::string gameId, SpinRequest request) override {
    auto reply = co_await server_.DoSpin(gameId, request);
    // An empty queue leaves the reply alone. An empty list in the queue is different: it says that
    // this spin has no set any more.
    if (!script_.freeSpins.empty()) {
      reply->freeSpinStates = script_.freeSpins.front();
      script_.freeSpins.pop_front();
    }
    if (script_.wonBonus.empty()) co_return reply;
    games::BonusGameSpinEventData bonus;
    bonus.eventType = games::SpinEventType::BonusGame;
    // The bonus moves from the next spin to the event and to the state, and wonBonus is emptied.
    // So one spin wins it, and GetState() reports it until the test clears it.
    bonus.trigger = script_.pendingBonus = std::exchange(script_.wonBonus, {});
    reply->reelSpinEvents = games::ReelSpinEvents({bonus});
    co_return reply;
  }
  Call<BasicSlotsSpin> DoCustomSpin(std::string, SpinRequest) override { co_return {}; }
  Call<BasicSlotsTumble> DoTumble(std::string gameId, TumbleRequest request) override {
    co_return co_await server_.DoTumble(gameId, request);
  }
  Call<BasicSlotsState> GetState(std::string gameId) override {
    auto reply = co_await server_.GetState(gameId);
    // A failed request has no state to edit and is passed on as it is.
    if (!reply) co_return reply;
    reply->bonusGame = script_.pendingBonus;
    reply->resultCode = script_.stateResultCode;
    co_return reply;
  }

 private:
  BasicSlotsApiController server_;
  Script& script_;
};

// Makes the jackpot intro as long as the script says, to keep the slot's intro running while
// something else ends.
struct SlowJackpots final : IProgressiveSlotsController {
  INJECT(SlowJackpots(Script& script, CoroutineRunner& runner)) : script(script), runner(runner) {}
  TaskHandle Intro() override { return runner.Start(CoIntro()); }
  Task<> CoIntro() const { co_await Seconds(script.jackpotIntroSeconds); }

  Script& script;
  CoroutineRunner& runner;
};

struct ScriptedSlotBindings final : ContextBindingModule {
  void OnBind() override {
    Rebind<IBasicSlotsApiController>().To<ScriptedApi>();
    Rebind<IProgressiveSlotsController>().To<SlowJackpots>();
  }
};

struct BonusConfig : games::GameConfig {};

// A bonus game without content, which takes three roles at once: it loads, names its settings, and
// enters and leaves.
struct BonusGame final : games::IGameStateSource, games::IInitSettingId, games::IGameEntryExitController {
  INJECT(BonusGame(Script& script, ContextView& view)) : script(script), view(view) {}
  Task<bool> CoLoadState() override { co_return script.bonusLoads; }
  std::string Get() const override { return "Default"; }
  // The intro publishes the game's object, which is the sign that WaitForBonusGame() waits for.
  Task<> CoIntro() override { co_return void(script.bonusGame = view.Object()); }
  Task<> CoOutro() override { co_return; }

  Script& script;
  ContextView& view;
};

struct BonusGameBindings final : ContextBindingModule {
  void OnBind() override {
    // The three interfaces lead to one class, so whoever asks for a role gets the scripted game.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameStateSource>()
        .Bind<games::IInitSettingId>()
        .To<BonusGame>();
    // The bonus game has neither bets nor spins of its own, so it gets a dummy model and an empty
    // list of events.
    Rebind<games::IBetModel>().To<games::DummyBetModel>();
    Bind<ISource<games::ReelSpinEvents>>().To<Source<games::ReelSpinEvents>>();
  }
};

struct ScriptedSlotTest : SlotTest {
  ScriptedSlotTest() : SlotTest(ProbeContent()) {
    game = "Probe";
    // The sequences log below the usual level, so without this TakeEvents() would find nothing.
    // The level outlives the program, and so the destructor sets it back.
    Logger::Get("OMBRANT").SetLevel(LogLevel::Trace);
    Start();
  }
  ~ScriptedSlotTest() override {
    // Stopped here and not in the base class, because the program refers to the script, which is
    // destroyed before the base.
    StopProgram();
    Logger::Get("OMBRANT").SetLevel(LogLevel::Info);
  }

  // Each new program needs the script and the bindings again, so tests restart through this method
  // and not through StartProgram(). The kinds must be set before a slot opens.
  void Start() {
    StartProgram();
    program->Root().AddCrossContextValue(script);
    auto& kinds = Get<FeatureRegistry>().Table<games::GameKinds>();
    kinds.Extend<ScriptedSlotBindings>(games::GameLoaderType::BasicSlots);
    kinds.Add<BonusConfig, BonusGameBindings>(games::GameLoaderType::BasicPicker);
  }

  /// Raised since the last call.
  std::vector<std::string> TakeEvents() {
    std::vector<std::string> events;
    // Taking empties the log, so each call returns what was raised after the one before. It also
    // checks that no error was logged in that time.
    for (const LogCapture::Line& line : log.Take()) {
      // These games have no logo for the loading screen.
      if (line.text.find("dunmarrow/logos") == line.text.npos) EXPECT_LT(line.level, LogLevel::Error) << line.text;
      // Skips the 7 characters of "raised ", so "raised Intro" becomes "Intro".
      if (const size_t at = line.text.find("raised "); at != line.text.npos && line.logger == "OMBRANT")
        events.push_back(line.text.substr(at + 7));
    }
    return events;
  }

  bool WaitForBonusGame() {
    return RunUntil([&] { return bool(script.bonusGame); });
  }
  // Ends the game from outside, as its own code never does. The next bonus has to be set before
  // the signal, so that a state requested on resuming already reports it.
  void EndBonusGame(std::string next = {}) {
    script.pendingBonus = std::move(next);
    script.bonusGame->Destroy();
    Get<games::ResumeSignal>().Dispatch();
  }
  bool IsSpinButtonEnabled() { return FindActive("SpinButton")->Require<ui::SpinButton>().IsButtonEnabled(); }

  Script script;
};

TEST_F(ScriptedSlotTest, EventsComeInTheOrderOfASpin) {
  ASSERT_TRUE(OpenSlot());
  EXPECT_THAT(TakeEvents(), ElementsAre("BetChanged 0 2", "Intro"));
  ASSERT_TRUE(Tap("BetMinusButton"));
  // Long enough without input for the idle event, which the tap on the spin button then ends.
  RunFor(7);
  Force({"SmallWin"});
  ASSERT_TRUE(Spin());
  EXPECT_THAT(TakeEvents(), ElementsAre("BetChanged 2 1", "BetTierChanged", "IdleStart", "IdleEnd", "SpinStarted",
                                        "ReelsStart", "ReelsStop", "PreWinCelebration Small", "WinCelebration"));
}

TEST_F(ScriptedSlotTest, NestedFreeSpinsReturnToTheOuterSet) {
  // Fills in a set: its total, the spins left and the amount won so far.
  const auto set = [](std::string id, int total, int left, int won) {
    FreeSpinStateInfo state;
    state.freeSpinId = std::move(id);
    state.originalTotalFreeSpins = total;
    state.numRemainingFreeSpins = left;
    state.amountWonInBatchSoFar = won;
    return state;
  };
  // The reply to the last free spin has no set at all.
  script.freeSpins = {{set("Outer", 2, 2, 0)},
                      {set("Inner", 1, 1, 0), set("Outer", 2, 1, 0)},
                      {set("Inner", 1, 0, 70), set("Outer", 2, 1, 0)},
                      {set("Outer", 3, 1, 5000)},
                      {}};
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin", "NoWin", "NoWin", "NoWin", "NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Three of the five replies are used up by then: the paid spin, the first outer spin and the
  // inner one. So the inner set's last spin is running while the label is read.
  ASSERT_TRUE(RunUntil([&] { return script.freeSpins.size() == 2; }));
  EXPECT_EQ(TextOf("SpinButton/Text"), "MAX") << "the inner set's own label for its last spin";
  ASSERT_TRUE(WaitFor(WaitingForInput));

  std::vector<std::string> events = TakeEvents();
  std::erase_if(events, [](const std::string& event) { return event.find("FreeSpin") == event.npos; });
  // Traces the five replies. The outer set starts with 2 spins, then the inner one with 1. The
  // inner one ends with 70, and the outer one returns without an initial celebration. Its total
  // grows from 2 to 3, which is 1 extra spin. The last reply has no set, so the final 5000 is the
  // amount of the reply before.
  EXPECT_THAT(events, ElementsAre("EarlyInitialFreeSpinCelebration 2", "InitialFreeSpinCelebration 2",
                                  "TransitionToFreeSpinStarted", "InitialFreeSpinCelebration 1",
                                  "TransitionSwitchFreeSpinStarted", "FinalFreeSpinCelebration 70 Minimum",
                                  "TransitionSwitchFreeSpinStarted", "EarlyExtraFreeSpinCelebration 1",
                                  "ExtraFreeSpinCelebration 1", "FinalFreeSpinCelebration 5000 Medium",
                                  "TransitionFromFreeSpinStarted"));
}

TEST_F(ScriptedSlotTest, ABonusGameWithinTheSlotPausesItUntilItEnds) {
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin"});
  script.wonBonus = "Inside";
  TakeEvents();
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitForBonusGame());
  EXPECT_TRUE(IsIn(Pause));
  EXPECT_FALSE(IsSpinButtonEnabled());
  EXPECT_THAT(TakeEvents(), ElementsAre("SpinStarted", "ReelsStart", "ReelsStop", "PreWinCelebration ",
                                        "WinCelebration", "TransitionToBonusGameStarted", "Pause"));

  // Locked while the slot is paused, to show that resuming gives up the pause's own lock and not
  // this one. The button stays disabled until the test ends it.
  Subscription slotsLock = Get<SlotsLockingModel>().Lock();
  EndBonusGame();
  ASSERT_TRUE(WaitFor(WaitingForInput));
  EXPECT_THAT(TakeEvents(), ElementsAre("Resume"));
  EXPECT_FALSE(IsSpinButtonEnabled());
  slotsLock.End();
  EXPECT_TRUE(Spin(600));
}

TEST_F(ScriptedSlotTest, FreeSpinsShowTheirTotalAlthoughTheLastWonBonusGames) {
  FreeSpinStateInfo set;
  set.originalTotalFreeSpins = set.numRemainingFreeSpins = 1;
  // The paid spin wins a set of one, and the reply to that free spin no longer has it.
  script.freeSpins = {{set}, {}};
  ASSERT_TRUE(OpenSlot());
  Force({"NoWin", "SmallWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WaitingForFreeSpin));
  // Set once the paid spin is over, so that the last free spin wins the bonus.
  script.wonBonus = "Inside";
  ASSERT_TRUE(WaitForBonusGame());
  const Decimal won = InSlot<LatestSpinSource>().Get().totalWinnings;
  ASSERT_GT(won, 0);
  TakeEvents();
  // A second bonus follows the first. The total of the free spins must wait for it too, so between
  // the two come just the resume and the next pause.
  EndBonusGame("Inside");
  ASSERT_TRUE(WaitForBonusGame());
  EXPECT_THAT(TakeEvents(), ElementsAre("Resume", "Pause"));
  EndBonusGame();
  ASSERT_TRUE(WaitFor(WaitingForInput));
  EXPECT_THAT(TakeEvents(), ElementsAre("Resume", fmt::format("FinalFreeSpinCelebration {} Small", won),
                                        "TransitionFromFreeSpinStarted"));
}

TEST_F(ScriptedSlotTest, AnUnfinishedBonusGameMayEndDuringTheSlotsIntro) {
  script.pendingBonus = "Inside";
  // The jackpot intro takes 5 seconds, which leaves time for the bonus game to open and end before
  // the slot has finished its own intro.
  script.jackpotIntroSeconds = 5;
  ASSERT_TRUE(EnterSlot());
  ASSERT_TRUE(WaitForBonusGame());
  EndBonusGame();
  ASSERT_TRUE(WaitFor(WaitingForInput));
  EXPECT_THAT(TakeEvents(), ElementsAre("BetChanged 0 2", "Intro", "Pause", "Resume"));
}

TEST_F(ScriptedSlotTest, ABonusGameThatCannotOpenEndsInTheRestartDialog) {
  // Clears the bonus when the dialog appears, so that the restart finds a state without one and
  // the slot can open.
  onMessage = [&](const std::string&) { script.pendingBonus.clear(); };
  script.bonusLoads = false;
  // The first bonus is known but fails to load. The second has no entry in the manifest, and this
  // is also logged.
  for (const char* bonus : {"Inside", "NotInTheManifest"}) {
    SCOPED_TRACE(bonus);
    messages.clear();
    script.pendingBonus = bonus;
    ASSERT_TRUE(OpenSlot());
    EXPECT_THAT(messages, ElementsAre("DIALOG/GENERIC_RESTART_TITLE"));
    ASSERT_TRUE(LeaveSlot());
  }
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Missing GameDependency with trigger 'NotInTheManifest'.")));
}

TEST_F(ScriptedSlotTest, AnUnfinishedBonusGameWithItsOwnScreenOpensInsteadOfTheSlot) {
  script.pendingBonus = "Outside";
  ASSERT_TRUE(ArriveHome());
  // Starts the slot directly, because the test expects the bonus game's screen and not the slot to
  // open.
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", game));
  ASSERT_TRUE(WaitForBonusGame());
  EXPECT_EQ(Get<ui::IMainController>().GetCurrentAction()->actionId, "OwnScreen");
  // Not even the slot's intro was raised, so the slot never started.
  EXPECT_THAT(TakeEvents(), IsEmpty());
}

TEST_F(ScriptedSlotTest, AutoPlayContinuesAfterABonusScreenOnlyInTheSameSlot) {
  for (const char* next : {"Probe", "Cascade"}) {
    game = "Probe";
    // On the second pass the slot may still be open from the first, and then it is enough to wait
    // for it.
    ASSERT_TRUE(SlotContext() ? WaitFor(WaitingForInput) : OpenSlot());
    Force({"NoWin", "NoWin"});
    script.wonBonus = "Outside";
    // The button starts automatic play. The bonus game interrupts it by replacing the slot's
    // screen.
    ASSERT_TRUE(Tap("TurboButton"));
    ASSERT_TRUE(WaitForBonusGame());

    // Without this the state would still report the bonus game, and it would open again in place
    // of the slot.
    script.pendingBonus.clear();
    game = next;
    ASSERT_TRUE(EnterSlot());
    EXPECT_EQ(Get<AutomaticPlaysModel>().PlaysAutomatically(), game == "Probe");
    RunFor(1);
    // The model outlives the slot, so the mode is reset before the next pass.
    Get<AutomaticPlaysModel>().ChangeSpinMode(SpinMode::Manual);
  }
}

TEST_F(ScriptedSlotTest, TumblesFollowEachOtherAndSurviveARestart) {
  game = "Cascade";
  ASSERT_TRUE(OpenSlot());
  Force({"TwoTumbles", "ThreeTumbles"});
  TakeEvents();
  ASSERT_TRUE(Spin());
  const std::vector<std::string> events = TakeEvents();
  // The reels start once for the spin. Its win and those of the two tumbles make three
  // celebrations.
  EXPECT_EQ(std::ranges::count(events, "ReelsStart"), 1);
  EXPECT_EQ(std::ranges::count(events, "WinCelebration"), 3);
  EXPECT_EQ(ClientChips(), ServerChips());

  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(1);
  // The old program is cut off during the spin with three tumbles. What it raised is dropped, so
  // that the count below belongs to the new program.
  Start();
  TakeEvents();
  ASSERT_TRUE(OpenSlot());
  // Of the three tumbles the first was already requested, so the second and third are left.
  EXPECT_EQ(std::ranges::count(TakeEvents(), "WinCelebration"), 2)
      << "the first tumble was requested with the spin's result";
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(ScriptedSlotTest, ASlotOpensWithoutTheDocumentsOfItsBonusGames) {
  game = "Gaps";
  ASSERT_TRUE(OpenSlot());
  // Both gaps are logged, and other errors may stand beside them.
  EXPECT_THAT(TakeErrors(),
              testing::IsSupersetOf({HasSubstr("'NoDocument' of a bonus"), HasSubstr("'NoKind' of a bonus")}));
}

TEST_F(ScriptedSlotTest, AGameThatFailsToOpenReturnsToTheLobby) {
  // Breaks the state of "Probe", which could open otherwise. The other three fail through their
  // entries in the manifest.
  script.stateResultCode = 2;
  ASSERT_TRUE(ArriveHome());
  for (const char* broken : {"Probe", "NoDocument", "NoKind", "NoModule"}) {
    SCOPED_TRACE(broken);
    messages.clear();
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", broken));
    // Waits for the message and the lobby together, since either may come first.
    ASSERT_TRUE(RunUntil([&] { return !messages.empty() && IsHome(); }));
    EXPECT_EQ(Get<ui::IMainController>().GetCurrentAction()->system, sequencer::EventActionSystem::Lobby2);
    // Whatever was built before the failure must be gone, or the next game would open beside its
    // remains.
    EXPECT_FALSE(FindActive("GameContext"));
  }
}

}  // namespace
}  // namespace velkor::slots
