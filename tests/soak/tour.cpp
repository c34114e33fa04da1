/*
 * Walks through the content of one edition with a running client and a test server in the same
 * process, and counts what is broken. `Visit` runs the stages in turn; those after the first
 * starts begin with `StartAtLevel`, then open games, spin, tap or buy. `PlayUntil` drives much of
 * this: it waits for a condition and answers dialogs and hints on the way. Findings go through
 * `Report` into `problems_`, which `TakeTour` returns. The stages share state: `slot_`, set by
 * visiting games, serves `RunDry`, and `awarded_` gathers until the last check.
 */
#include "tests/soak/tour.h"

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "engine/input/input.h"
#include "meta/boosters/store/felgan_store_configs.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "server/documents.h"
#include "server/inventory.h"
#include "server/quests/challenge.h"
#include "server/saga/journey.h"
#include "tests/soak/journal.h"
#include "tests/soak/lost_chances.h"
#include "tests/soak/robot.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

#include <map>
#include <set>

namespace velkor::soak {
namespace {

constexpr int kHighestLevel = 100;
constexpr double kLongestWayToTheLobby = 300, kLongestSpin = 240, kLongestPlay = 600, kLongestOpening = 30,
                 kLongestPurchase = 60;
constexpr float kTiny = 0.01f;
constexpr int kMostTries = 3, kPlays = 4;
// For the first four rounds in a dialog `TapSomething` only looks for the answer. After that it
// draws from 0 to `kAnswer`: 0 is the back key, 1 any control, 2 and 3 the answer.
constexpr int kTapsToAnswer = 4, kAnswer = 3;
constexpr double kSecondsAtRest = 3, kSecondsBetweenTaps = 0.5, kSecondsToOpen = 1.5;

// Uses the test fixture without a test: `TestBody` is empty, and `Visit` does the work.
class Tour final : SlotTest {
 public:
  Tour(const std::string& name, const std::filesystem::path& content, uint32_t seed)
      : SlotTest(content), content_(content), random_(seed), robot_(seed, journal_, {"1"}) {
    edition = name;
    dismissesMessages = false;
    showsLobbyPrompts = true;
    OfferQuestCampaign();
    // The robot counts in frames, so at this length its 600 frames until it is bored are 30
    // seconds.
    frameTime = std::chrono::milliseconds(50);
    interceptor = [this](const server::HttpRequest& request) {
      server::HttpReply reply = server.Answer(request);
      // A POST to "abc/spin" counts for "abc" if it succeeds. `PlayFreely` measures its progress
      // by this.
      if (request.method == "POST" && reply.status == 200) ++plays_[std::string(Split(request.path, '/').front())];
      constexpr std::string_view kAward = "triggeredaward/";
      if (request.path.starts_with(kAward) && reply.body.find("\"Awarded\"") != reply.body.npos)
        awarded_.insert(request.path.substr(kAward.size()));
      return reply;
    };
  }
  // The interceptor writes to members of this class, which are destroyed before the base. So the
  // client has to stop while they still exist.
  ~Tour() override { StopProgram(); }

  int Visit() {
    for (const std::string& lost : FindLostChances(content_)) Report(lost);
    VisitFirstStart("Ok");
    VisitFirstStart("Decline");
    VisitLevels();
    VisitChallenges();
    VisitLobby();
    BuyPackages();
    RunDry();
    // Comes last because any stage may earn an award: `awarded_` has to hold the replies of the
    // whole tour.
    for (const auto& [award, rules] : server.GetWorld().ReadRules("TriggeredAwards").Members()) {
      if (!awarded_.contains(std::string(award)))
        Report(fmt::format("rules/TriggeredAwards.json: nobody ever gets {}", award));
    }
    fmt::print("The tour of {}: {} games, {} forced spins, {} challenges, {} controls, {} packages.\n", edition, games_,
               spins_, challenges_, controls_, packages_);
    return problems_;
  }

 private:
  void TestBody() override {}

  void Report(std::string_view problem) {
    ++problems_;
    fmt::print("{}\n", problem);
    std::fflush(stdout);
  }

  /// Each once. Not every machine can give each outcome.
  void ReportErrors(std::string_view place) {
    for (const std::string& error : TakeErrors()) {
      const bool isExpected = error.find("can't give the outcome") != error.npos || error.find("Velkor/") != error.npos;
      // An error that turns up in several places is reported for the first one only.
      if (!isExpected && errors_.insert(error).second) Report(fmt::format("{}: {}", place, error));
    }
  }

  bool IsInLobby() {
    const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
    if (!screen || !IsHome()) return false;
    auto& presets = Get<sequencer::PresetEventActionLoader>();
    // Compares only the system of the action, so its id and parameters don't matter.
    return screen->system == presets.GetActionFromPreset(sequencer::EventActionPreset::Home).system;
  }
  bool IsInterrupted() {
    return !Get<ui::IDialogQueueManager>().AreDialogsFinished() || Get<ui::ISlotsTutorialManager>().IsShroudActive();
  }
  std::string DescribeScreen() {
    const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
    return dialog ? dialog->Object().Name() : screen ? "the screen " + screen->actionId : "the start";
  }

  /// Confirms what can be confirmed. What stays open then is left with the back key or by any other control.
  void TapSomething() {
    // The eldest that a picker offers.
    if (GameObject* picker = FindActive("AgeGateDialog/Picker")) {
      auto& ages = picker->Require<ui::ScrollViewSnapVertical>();
      ages.SnapToItem(static_cast<int>(ages.Items().size()) - 1);
    }
    const std::vector<Robot::Control> controls = Robot::FindControls(engine->scene);
    // "Ok" counts even while `answer_` is "Decline", so that dialogs without that choice can be
    // confirmed too.
    const auto isAnswer = [this](const Robot::Control& control) {
      return control.path.ends_with("/" + answer_) || control.path.ends_with("/Ok");
    };
    const auto answer = std::ranges::find_if(controls, isAnswer);
    const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    const Ref<GameObject> before = std::exchange(dialog_, dialog ? &dialog->Object() : nullptr);
    // The count belongs to one dialog and starts again when another takes its place. With no
    // dialog open, calls in a row share a count as well.
    if (before != dialog_) taps_ = 0;
    const bool mayAnswer = ++taps_ <= kTapsToAnswer;
    // This round counts too. A dialog that has no answer at all therefore gets the random choice
    // from the fifth round on.
    if (mayAnswer && answer == controls.end()) return;  // it may still be opening
    const int choice = mayAnswer ? kAnswer : random_.Between(0, kAnswer);
    if (choice == 0) return PressBackKey();
    // The order of the cases matters: `answer` is read only once it is known to exist. Without an
    // answer, any control is taken, and without controls the point (1, 1).
    TapAt(controls.empty()                          ? Vector2{1, 1}
          : answer == controls.end() || choice == 1 ? random_.Pick(controls).point
                                                    : answer->point);
  }
  void PressBackKey() {
    engine->scene.System<Input>().PressKey(Key::Back);
    // The key must be down for a frame to be noticed. This frame is an extra one when the call
    // comes from a condition of `PlayUntil`, and isn't added to its `now`.
    RunFrame();
    engine->scene.System<Input>().ReleaseKey(Key::Back);
  }
  void TapAt(Vector2 point) {
    engine->scene.System<Input>().PressFinger(0, point);
    RunFrame();
    engine->scene.System<Input>().LiftFinger(0);
  }

  /// Answers what opens by itself. Where the player isn't `isThere`, it also looks for a way.
  bool PlayUntil(const std::function<bool()>& isDone, double seconds, const std::function<bool()>& isThere) {
    // Before each tap half a second must pass, so that a dialog has time to react. Callers whose
    // `isThere` is constantly true get answers to interruptions but no search for a way.
    double nextTap = 0, now = 0;
    return RunUntil(
        [&] {
          if (isDone()) return true;
          now += std::chrono::duration<double>(frameTime).count();
          if (SlotContext()) TouchBonusGame();
          // During a transition the player is between screens, not lost. A tap then could disturb
          // the way to the right screen.
          const bool isLost = !isThere() && !Get<ui::IMainController>().IsTransitioning();
          if (now >= nextTap && (IsInterrupted() || isLost)) {
            nextTap = now + kSecondsBetweenTaps;
            TapSomething();
          }
          return false;
        },
        seconds);
  }
  bool ReachLobby() {
    double rest = 0;
    const auto isAtRest = [&] {
      // Any dialog, hint or change of screen sets the time back to 0. A dialog that opens after
      // 2.9 quiet seconds is thus still answered, and the three seconds begin again.
      rest = IsInLobby() && !IsInterrupted() ? rest + std::chrono::duration<double>(frameTime).count() : 0;
      return rest > kSecondsAtRest;
    };
    return PlayUntil(isAtRest, kLongestWayToTheLobby, [this] { return IsInLobby(); });
  }
  /// Also through a bonus game.
  bool WaitForSlot(double seconds = kLongestSpin) {
    const auto canSpin = [this] {
      return SlotContext() && IsIn(slots::SpinState::WaitingForInput) && !IsInterrupted();
    };
    return PlayUntil(canSpin, seconds, [this] { return SlotContext() != nullptr; });
  }
  bool PlaySpin() {
    // The wait for `Spinning` has to come in between. Right after the tap the slot may still be
    // waiting for input, and the last call would take that for the end of the spin.
    return WaitForSlot() && Tap("SpinButton") && WaitFor(slots::SpinState::Spinning, 1) && WaitForSlot();
  }

  void VisitFirstStart(std::string answer) {
    // Each call gets an empty folder of its own, so the client finds no trace of an earlier
    // player.
    profileFolder = newProfile_.emplace().Path();
    answer_ = std::move(answer);
    showsOnboarding = true;
    StartProgram();
    const bool arrives = ReachLobby();
    ReportErrors("the first start");
    // Must come before `StopProgram`, as `DescribeScreen` asks the running client.
    if (!arrives) Report(fmt::format("A new player doesn't reach the lobby. {} stays open", DescribeScreen()));
    StopProgram();
    showsOnboarding = false;
    answer_ = "Ok";
    profileFolder = profile.Path();
  }

  /// Starts again as a rich player of that level.
  bool StartAtLevel(int level) {
    // The first start has to reach the lobby before the account is looked up and changed.
    if (!program) {
      StartProgram();
      ReachLobby();
    }
    server::Account& account = ServerAccount();
    // The account changes while the client is stopped, so the next start loads the new level and
    // balances instead of mixing them with old ones.
    StopProgram();
    account.level = level;
    for (const auto& [currency, amount] :
         {std::pair("Credits", 2'000'000'000), {"Premium", 10'000}, {"Loyalty", 10'000}})
      account.balances[currency] = amount;
    StartProgram();
    if (ReachLobby()) return CheckSizes(), true;
    Report(fmt::format("A player of level {} doesn't reach the lobby. {} stays open", level, DescribeScreen()));
    return false;
  }

  /// What has shrunk to nothing can't be tapped.
  void CheckSizes() {
    for (const GameObject* root : engine->scene.Roots()) {
      for (const auto* button : root->GetComponentsInChildren<ui::BaseButton>()) {
        const Vector3 scale = button->Object().WorldScale();
        // One flat axis is enough: a scale of (1, 0.005) is tiny. Mirrored buttons with a scale of
        // -1 are not, thanks to `abs`.
        const bool isTiny = std::min(std::abs(scale.x), std::abs(scale.y)) < kTiny;
        if (isTiny && tiny_.insert(button->Object().Path()).second)
          Report(fmt::format("The button {} has no size", button->Object().Path()));
      }
    }
  }

  void VisitLevels() {
    if (!StartAtLevel(kHighestLevel)) return;
    // A copy, because the restarts below replace the program that it comes from.
    const player::FeaturesUnlockConfig unlocks = Get<player::UnlockablesManager>().GetUnlockables();
    for (const auto* items : {&unlocks.metaFeatures, &unlocks.betTiers}) {
      for (const player::UnlockableItemInfo& item : *items) {
        if (!item.IsUnlockedAt(kHighestLevel))
          Report(fmt::format("FeaturesUnlock: {} is locked at level {}", item.key, kHighestLevel));
      }
    }
    std::set<int> levels{kHighestLevel};
    // Games that open at 5, 5 and 120 give the levels 5 and 100. Each is visited at the level
    // where it opens, and all of them again at 100, also the one whose level lies above that.
    for (const player::UnlockableItemInfo& item : unlocks.slotGames)
      levels.insert(std::min(item.levelMin, kHighestLevel));
    for (const int level : levels) {
      if (!StartAtLevel(level)) continue;
      for (const player::UnlockableItemInfo& item : unlocks.GamesAndMetaFeatures()) {
        const auto listed = Get<sequencer::GameManifestModel>().GetFromGameName(item.key);
        const bool isGame = listed && listed->eventAction && listed->eventAction->system == "Game";
        if (isGame && (item.levelMin == level || level == kHighestLevel)) VisitGame(item.key, level);
      }
    }
  }

  void Open(const std::string& id) {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", id));
  }
  /// Until the server has answered some requests of that game, whose addresses begin with its name. One alone may be
  /// the start of something that never ends.
  bool PlayFreely(const std::string& id) {
    Input& input = engine->scene.System<Input>();
    // The goal can be reached just as a new gesture begins. `Reset` drops the planned lifts, so
    // the input must cancel the fingers itself, or one would stay down for what comes next.
    const Subscription endTouches([&] {
      robot_.Reset();
      input.CancelAll();
    });
    plays_.clear();
    const auto play = [&, known = 0]() mutable {
      robot_.Update(input);
      // Has to run in every frame, even while a gesture is in progress, because the robot credits
      // a play only to a touch of a moment ago.
      if (plays_[id] > known) robot_.NotePlay();
      known = plays_[id];
      if (!robot_.IsIdle()) return false;
      if (IsInterrupted()) {
        TapSomething();
      } else if (IsInLobby()) {
        // A tap or the back key may have led out of the game, so it is opened again and the count
        // of plays goes on.
        Open(id);
      } else {
        // The HUD leads elsewhere.
        std::vector<Robot::Control> controls = Robot::FindControls(engine->scene);
        std::erase_if(controls, [](const Robot::Control& control) {
          return control.path.find("/GameContext/") == control.path.npos;
        });
        robot_.Act(controls, Robot::Aim::Play);
      }
      return plays_[id] >= kPlays;
    };
    return RunUntil(play, kLongestPlay);
  }

  void VisitGame(const std::string& id, int level) {
    // Some are in no lobby for a while, and not every lobby is a grid.
    if (!TapCard(id)) Open(id);
    // `IsInLobby` is also false while `IsHome` is, so both are asked: the client must be settled
    // on a screen other than the lobby's.
    if (!PlayUntil([this] { return !IsInLobby() && IsHome(); }, kLongestOpening, [] { return true; }))
      return Report(fmt::format("{} doesn't open at level {}", id, level));
    game = id;
    ++games_;
    // Only games with slot rules on the server are kept for `RunDry`; `game` changes with every
    // visit.
    if (server.GetWorld().ReadRules("Slots/" + id)) slot_ = id;
    if (!(SlotContext() ? PlaySpin() : PlayFreely(id)))
      Report(fmt::format("Nothing can be played in {} at level {}", id, level));
    if (SlotContext() && level == kHighestLevel) {
      const auto isThere = [this] { return SlotContext() != nullptr; };
      // A slot that is ready is used as it is. Otherwise the way leads through the lobby and into
      // the slot again.
      TapEverything(isThere, [this] { return WaitForSlot(0) || (ReachLobby() && EnterSlot() && WaitForSlot()); });
      PlayOutcomes();
    }
    ReportErrors(id);
    if (!ReachLobby()) {
      Report(fmt::format("There is no way back from {}", id));
      // A fresh start gets the tour out of a game that it can't leave, so the next visit isn't
      // spoiled.
      StartAtLevel(level);
    }
  }

  std::vector<std::string> OutcomesOfGame() {
    const server::World& world = server.GetWorld();
    std::vector<std::string> names;
    for (const auto& [name, outcome] : world.ReadRules("SlotOutcomes").Members()) {
      // Outcomes marked as faults are left out, since a spin with one isn't expected to end
      // normally.
      if (!outcome["Fault"]) names.emplace_back(name);
    }
    const Json rules = world.ReadRules("Slots/" + game);
    for (const Json& more : {rules["Outcomes"], rules["Mechanisms"]["BonusGames"]}) {
      if (!more) continue;
      for (const auto& [name, outcome] : more.Members()) names.emplace_back(name);
    }
    return names;
  }

  void PlayOutcomes() {
    for (const std::string& outcome : OutcomesOfGame()) {
      const Json body = Json::Object({{"Outcomes", Json::Array({outcome})}});
      // Asks the server directly, not through the client, for the outcome of the next spin. So it
      // must come before `PlaySpin`. An outcome that the server refuses for this game is skipped
      // without a report.
      if (server.Answer({"POST", "control/slots/" + game, {}, {}, body.ToText()}).status != 200) continue;
      const bool isPlayed = PlaySpin();
      ++spins_;
      ReportErrors(fmt::format("{}, {}", game, outcome));
      if (isPlayed) continue;
      Report(fmt::format("{}: the spin {} doesn't end within {} seconds. {} is open", game, outcome, kLongestSpin,
                         DescribeScreen()));
      // The slot may be stuck in the spin, so the remaining outcomes need a new start. If even
      // that doesn't lead back into the slot, they are given up.
      StartAtLevel(kHighestLevel);
      if (!EnterSlot()) return;
    }
  }

  /// One after the other, as the map opens them.
  void VisitChallenges() {
    if (!StartAtLevel(kHighestLevel) || !Get<player::UnlockablesManager>().IsMetaFeatureUnlock("Saga")) return;
    const auto saga = server.GetWorld().Rules<server::SagaRules>("Saga");
    for (const server::SagaRules::Zone& zone : saga.zones) {
      for (const server::SagaRules::Node& node : zone.nodes) {
        // The way back from one challenge may lead through the next ones.
        if (!IsCompleted(zone.id, node.id) && !WinChallenge(zone.id, node.id)) return;
        ++challenges_;
      }
    }
  }
  bool WinChallenge(const std::string& zone, const std::string& node) {
    // The end of the last one may have led to this one.
    server::Player before = Me();
    server::Challenge(before).Cancel();
    if (!StartAtLevel(kHighestLevel)) return false;
    const auto isRunning = [&] {
      // Asks the server, so a map that merely looks as if it had started the challenge doesn't
      // pass.
      const auto running = server::RunningChallenge(Me());
      return running && running->nodeId == node;
    };
    using enum sequencer::EventActionPreset;
    sequencer::EventAction map = Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(SagaMap);
    map.actionParams["TargetNode"] = Json::Object({{"ZoneId", zone}, {"NodeId", node}});
    // The first visit shows the start of the map, and a hint can take a tap.
    for (int tries = 0; tries < kMostTries && !isRunning(); ++tries) {
      Get<sequencer::IActionRouter>().StartAction(map);
      PlayUntil([&] { return FindActive(node) && !IsInterrupted(); }, kLongestOpening, [] { return true; });
      if (Tap(node)) PlayUntil(isRunning, kLongestOpening, [] { return true; });
      if (!isRunning()) ReachLobby();
    }
    if (!isRunning()) return Report(fmt::format("{}: the map doesn't start its challenge", node)), false;
    server::Player player = Me();
    // Fills the tasks on the server, so that a spin can end the challenge without playing for
    // them. It needs the running challenge, hence the check before it.
    server::FillChallengeTasks(player);
    for (int tries = 0; tries < kMostTries && !IsCompleted(zone, node); ++tries) {
      if (WaitForSlot()) Tap("SpinButton");
      RunFor(kSecondsToOpen);
    }
    if (IsCompleted(zone, node) && ReachLobby()) return true;
    return Report(fmt::format("{}: its challenge doesn't end", node)), false;
  }
  bool IsCompleted(std::string_view zone, std::string_view node) {
    server::Player player = Me();
    // The presence of the node's entry counts, whatever its value.
    return !server::Journey(player).ZoneState(zone)["CompletedNodes"][node].IsMissing();
  }
  server::Player Me() { return {server.GetWorld(), ServerAccount()}; }

  void VisitLobby() {
    if (StartAtLevel(kHighestLevel)) TapEverything([this] { return IsInLobby(); }, [this] { return ReachLobby(); });
  }
  /// Also in the dialogs that open, until it has left. It goes on there once it has come back.
  void TapEverything(const std::function<bool()>& isThere, const std::function<bool()>& comeBack) {
    // Remembers paths, so controls that share a path are tapped once. This also makes the loops
    // end: each tap uses up a path.
    std::set<std::string> tapped;
    const auto findNew = [&]() -> std::optional<Robot::Control> {
      for (Robot::Control& control : Robot::FindControls(engine->scene)) {
        if (tapped.insert(control.path).second) return std::move(control);
      }
      return std::nullopt;
    };
    while (const auto first = findNew()) {
      // Keeps the latest control of the series, so a report names the tap after which the way back
      // was lost, not the one that began it.
      std::string path = first->path;
      TapAt(first->point);
      for (RunFor(kSecondsToOpen); isThere(); RunFor(kSecondsToOpen)) {
        const auto next = findNew();
        // Nothing new is in sight, for example in a dialog whose controls have all been tapped.
        // `comeBack` then closes it, and the outer loop looks again.
        if (!next) break;
        path = next->path;
        TapAt(next->point);
      }
      ++controls_;
      ReportErrors(path);
      if (comeBack()) continue;
      Report(fmt::format("There is no way back after a tap on {}. {} stays open", path, DescribeScreen()));
      if (!StartAtLevel(kHighestLevel) || !comeBack()) return;
    }
  }

  void BuyPackages() {
    if (!StartAtLevel(kHighestLevel)) return;
    const Json packages = server.GetWorld().ReadRules("Store")["Packages"];
    for (const auto& [id, rules] : packages.Members()) Buy(std::string(id));
  }
  void Buy(const std::string& package) {
    const std::map<std::string, int> promised = PromisedBoosters(package);
    const auto count = [this](const std::string& booster) { return server::CountConsumable(Me(), booster); };
    std::map<std::string, int> before;
    // Earlier purchases and awards may have left boosters, so only the difference counts: 2 before
    // and 5 after are 3 received.
    for (const auto& [booster, amount] : promised) before[booster] = count(booster);
    const Decimal chips = ServerChips();
    auto& flow = Get<commerce::PurchaseFlowController>();
    flow.Buy(package);
    PlayUntil([&] { return !flow.IsInActivePurchaseFlow() && !IsInterrupted(); }, kLongestPurchase,
              [] { return true; });
    ++packages_;
    // Every package is expected to add chips. One that doesn't counts as not bought, and its
    // boosters aren't compared.
    if (ServerChips() <= chips) return Report(fmt::format("The package {} can't be bought", package));
    for (const auto& [booster, amount] : promised) {
      const int got = count(booster) - before[booster];
      if (got != amount)
        Report(fmt::format("The package {} promises {} {} and gives {}", package, amount, booster, got));
    }
  }
  /// Whoever can't pay a spin is helped out.
  void RunDry() {
    if (!StartAtLevel(kHighestLevel)) return;
    // Set on the server; the start that follows shows the client the empty balance.
    ServerChips() = 0;
    game = slot_;
    StartProgram();
    if (!ReachLobby() || !EnterSlot() || !WaitForSlot()) return;
    // Reports nothing itself. An award given for the failed spin lands in `awarded_`, which
    // `Visit` checks right after this stage.
    if (Tap("SpinButton")) ReachLobby();
  }
  std::map<std::string, int> PromisedBoosters(std::string_view package) {
    std::map<std::string, int> promised;
    // Read from the content documents, while `Buy` counts what the server really gives, so the two
    // are checked against each other.
    const Json packs = documents_.At("FelganDrawPackages").json["FelganDrawPackages"];
    for (const auto& [id, pack] : packs.Members()) {
      if (pack["PurchasePackageId"].AsText("") != package) continue;
      for (const Json& booster : pack["SpecificBoosters"].Items())
        promised[std::string(booster["BoosterId"].AsText())] = booster["BoosterAmount"].AsInt();
    }
    return promised;
  }

  const std::filesystem::path content_;
  // Must stay below `content_`, from which it is initialised: members are built in the order of
  // their declaration.
  const decltype(server::ContentDocuments::byId) documents_ = server::ContentDocuments::Read(content_).byId;
  std::optional<TemporaryFolder> newProfile_;
  Random random_;
  // Must stay above `robot_`, which keeps a reference to it.
  Journal journal_{false};
  Robot robot_;
  Ref<GameObject> dialog_;  // the last that it has tapped
  int taps_ = 0;            // in it
  std::string answer_ = "Ok";
  std::string slot_;                                    // the last that it has visited, of those that take chips
  std::map<std::string, int, LessIgnoringCase> plays_;  // answered requests, by the first part of their address
  // `awarded_` holds what the server has given; the other two hold what has been reported, so that
  // nothing is reported twice.
  std::set<std::string> awarded_, tiny_, errors_;
  int games_ = 0, spins_ = 0, challenges_ = 0, controls_ = 0, packages_ = 0, problems_ = 0;
};

}  // namespace

int TakeTour(const std::string& edition, const std::filesystem::path& content, uint32_t seed) {
  // The seed serves both the tour's own choices and the robot's. The object lives until the count
  // has been returned, and its destructor stops the client.
  return Tour(edition, content, seed).Visit();
}

}  // namespace velkor::soak
