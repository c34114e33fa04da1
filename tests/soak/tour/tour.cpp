/*
 * Leads one lucky player through a content folder and prints what can't be opened, won or had. A
 * stage edits the account on the server while the client is stopped, starts the client again and
 * then plays by taps. The client's requests pass through `Answer`, which notes what the server has
 * granted. The order of the stages matters: the visits to the games choose the slot machine that
 * later stages spin, and the last stage compares the notes with what the rules offer.
 */
#include "tests/soak/tour/tour.h"

#include "base/text/letter_case.h"
#include "engine/content.h"
#include "player/unlockables_manager.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/campaigns/tessivar_history.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "server/inventory.h"
#include "server/quests/challenge.h"
#include "server/saga/journey.h"
#include "tests/soak/tour/lost_chances.h"
#include "tests/soak/tour/packed_content.h"
#include "tests/soak/tour/tour_player.h"
#include "ui/navigation/i_main_controller.h"

#include <map>
#include <set>

namespace velkor::soak {
namespace {

constexpr int kHighestLevel = server::LevelRules::kHighest, kMostTries = 3;
constexpr int64_t kRich = 100'000'000'000;
constexpr double kSecondsToOpen = 1.5, kSecondsToHelp = 60;

// Inherits privately, so `TakeTour` can only construct it and call `Visit`. The base calls
// `Answer` for the client's requests, and the override here sees them first.
class Tour final : TourPlayer {
 public:
  using TourPlayer::TourPlayer;

  int Visit() {
    for (const std::string& lost : FindLostChances(ContentFolder())) Report(lost);
    VisitFirstStart("Ok");
    VisitFirstStart("Decline");
    VisitLevels();
    VisitChallenges();
    VisitLobby();
    VisitCampaigns();
    RunDry();
    // Has to follow the other stages, as an offer counts as lost when no granted request for it
    // has been noted by now.
    ReportLost();
    fmt::print("The tour of {}: {} games, {} forced spins, {} challenges, {} controls.\n", edition, games_, spins_,
               challenges_, controls_);
    return Problems();
  }

 private:
  // Uses a profile folder of its own, as the shared profile wouldn't be that of a new player.
  // `answer_` names the button that `TapSomething` prefers at a dialog. Both go back to their
  // usual values at the end, and the folder does so only after the program has stopped.
  void VisitFirstStart(std::string answer) {
    profileFolder = newProfile_.emplace().Path();
    answer_ = std::move(answer);
    showsOnboarding = true;
    StartProgram();
    const bool arrives = ReachLobby();
    if (!arrives) Report(fmt::format("A new player doesn't reach the lobby. {} stays open", DescribeScreen()));
    ReportErrors("the first start");
    StopProgram();
    showsOnboarding = false;
    answer_ = "Ok";
    profileFolder = profile.Path();
  }

  /// Starts again as a rich player of that level.
  bool StartAtLevel(int level, const Decimal& chips = kRich) {
    if (!program) {
      StartProgram();
      ReachLobby();
    }
    server::Account& account = ServerAccount();
    StopProgram();
    account.level = level;
    for (const auto& [currency, amount] : {std::pair("Credits", chips), {"Premium", 10'000}, {"Loyalty", 10'000}})
      account.balances[currency] = amount;
    StartProgram();
    if (ReachLobby()) return true;
    Report(fmt::format("A player of level {} doesn't reach the lobby. {} stays open", level, DescribeScreen()));
    return false;
  }

  // The set sorts the levels. With slot machines from the levels 1 and 5, the player starts at 1,
  // rises from 4 to 5 by a spin in the machine of level 1, and then starts anew at the highest
  // level, where whatever is unlocked gets a visit.
  void VisitLevels() {
    if (!StartAtLevel(kHighestLevel)) return;
    const player::FeaturesUnlockConfig unlocks = Get<player::UnlockablesManager>().GetUnlockables();
    for (const auto* items : {&unlocks.metaFeatures, &unlocks.betTiers, &unlocks.slotGames}) {
      for (const player::UnlockableItemInfo& item : *items) {
        if (!item.IsUnlockedAt(kHighestLevel))
          Report(fmt::format("{}: {} is locked at level {}", FileOf("FeaturesUnlock"), item.key, kHighestLevel));
      }
    }
    std::set<int> levels{kHighestLevel};
    for (const player::UnlockableItemInfo& item : unlocks.slotGames)
      levels.insert(std::min(item.levelMin, kHighestLevel));
    for (const int level : levels) {
      // Rising takes a level below to start from and a slot machine from an earlier stop.
      const bool canRise = level > 1 && level < kHighestLevel && !slot_.empty();
      if (!(canRise ? RiseTo(level) : StartAtLevel(level))) continue;
      for (const player::UnlockableItemInfo& item : unlocks.GamesAndMetaFeatures()) {
        const auto listed = Get<sequencer::GameManifestModel>().GetFromGameName(item.key);
        const bool isGame = listed && listed->eventAction && listed->eventAction->system == "Game";
        // Below the highest level, only the games that open at exactly this level are visited.
        if (!isGame || (item.levelMin != level && level != kHighestLevel) || !item.IsUnlockedAt(level)) continue;
        // The last game's taps may have led to another account.
        if (ServerAccount().level >= level || StartAtLevel(level)) VisitGame(item.key, level);
      }
    }
  }

  /// By the last spin that is missing.
  bool RiseTo(int level) {
    if (!StartAtLevel(level - 1)) return false;
    // One point short of the threshold: where the level takes 500 points, the account gets 499,
    // and the next point must raise it.
    ServerAccount().balances["LevelIndexPoint"] = server.GetWorld().levels.At(level - 1).points - 1;
    game = slot_;
    if (EnterSlot() && PlaySpin() && ReachLobby() && ServerAccount().level >= level) return true;
    Report(fmt::format("A spin in {} doesn't lead to level {}. {} is open", game, level, DescribeScreen()));
    return StartAtLevel(level);
  }

  /// Pages through the lobby in both directions.
  bool TapCardOf(const std::string& game) {
    constexpr int kMostPages = 20;
    if (!IsAt(sequencer::EventActionPreset::Games)) Tap("Games", 2);
    // From page 2 of 3, this looks at 2 and 1 until there is no previous page, and then at 1, 2
    // and 3. The limit ends the search where the pages go round in a circle.
    for (const char* arrow : {"Previous", "Next"}) {
      for (int page = 0; page < kMostPages; ++page) {
        if (Tap(game, 0.2)) return true;
        if (!Tap(arrow, 0.5)) break;
        RunFor(1);
      }
    }
    return false;
  }
  /// "Belfry (documents/belfry/Belfry.json)".
  std::string NameWithFile(const std::string& game) {
    const auto listed = Get<sequencer::GameManifestModel>().GetFromGameName(game);
    const std::string file = listed && listed->eventAction ? FileOf(listed->eventAction->actionId) : "";
    return file.empty() ? game : fmt::format("{} ({})", game, file);
  }

  // Opens the game directly when its card can't be tapped, so that a problem of the lobby doesn't
  // hide those of the game. The highest level adds a tap on the controls and, for slot machines,
  // the forced outcomes. It ends in the lobby or, failing that, with a restart.
  void VisitGame(const std::string& id, int level) {
    if (!TapCardOf(id)) {
      if (IsListed(id)) Report(fmt::format("The lobby lists {}, but its card can't be tapped at level {}", id, level));
      OpenGame(id);
    }
    // With a last condition that always holds, `PlayUntil` taps only at dialogs, hints and bonus
    // games while the game opens.
    if (!PlayUntil([this] { return !IsInLobby() && IsHome(); }, kLongestOpening, [] { return true; }))
      return Report(fmt::format("{} doesn't open at level {}. {} is open", NameWithFile(id), level, DescribeScreen()));
    game = id;
    ++games_;
    visited_.insert(id);
    // Games without such rules leave `slot_` as it is, since `RiseTo` and `RunDry` need a machine
    // to spin.
    if (server.GetWorld().ReadRules("Slots/" + id)) slot_ = id;
    if (!(SlotContext() ? PlaySpin() : PlayFreely(id)))
      Report(fmt::format("Nothing can be played in {} at level {}", NameWithFile(id), level));
    if (SlotContext() && level == kHighestLevel) {
      const auto isThere = [this] { return SlotContext() != nullptr; };
      TapEverything(isThere, [this] { return WaitForSlot(0) || (ReachLobby() && EnterSlot() && WaitForSlot()); });
      PlayOutcomes();
    } else if (level == kHighestLevel) {
      const auto isThere = [this] { return !IsInLobby() && IsHome(); };
      const auto comeBack = [&] {
        if (ReachLobby()) OpenGame(id);
        return PlayUntil([&] { return isThere() && !IsInterrupted(); }, kLongestOpening, [] { return true; });
      };
      if (comeBack()) TapEverything(isThere, comeBack);
    }
    ReportErrors(id);
    if (!ReachLobby()) {
      Report(fmt::format("There is no way back from {}. {} stays open", id, DescribeScreen()));
      StartAtLevel(level);
    }
  }

  // Takes the shared outcomes without a `Fault`, then those of the machine's own rules, where the
  // names of its bonus games count as outcomes too. A section that the rules lack adds nothing.
  std::vector<std::string> OutcomesOfGame() {
    const server::World& world = server.GetWorld();
    std::vector<std::string> names;
    for (const auto& [name, outcome] : world.ReadRules("SlotOutcomes").Members()) {
      if (!outcome["Fault"]) names.emplace_back(name);
    }
    const Json rules = world.ReadRules("Slots/" + game);
    for (const Json& more : {rules["Outcomes"], rules["Mechanisms"]["BonusGames"]}) {
      if (!more) continue;
      for (const auto& [name, outcome] : more.Members()) names.emplace_back(name);
    }
    return names;
  }

  /// The end of a challenge may have led on to another one.
  bool IsAtMachine() {
    const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
    const auto open = screen ? Get<sequencer::GameManifestModel>().GetFromConfigId(*screen) : nullptr;
    return SlotContext() && open && open->id == game;
  }

  void PlayOutcomes() {
    for (const std::string& outcome : OutcomesOfGame()) {
      if (!IsAtMachine() && !(ReachLobby() && EnterSlot())) return;
      const Json body = Json::Object({{"Outcomes", Json::Array({outcome})}});
      // Goes to the server directly instead of through `Answer`, so this request isn't noted as
      // one of the player's. An outcome that the server declines for this machine is passed over.
      if (server.Answer({"POST", "control/slots/" + game, {}, {}, body.ToText()}).status != 200) continue;
      ServerChips() = kRich;
      const bool isPlayed = PlaySpin();
      ++spins_;
      ReportErrors(fmt::format("{}, {}", game, outcome));
      if (isPlayed) continue;
      Report(fmt::format("{}: the spin {}{} doesn't end within {} seconds. {} is open", NameWithFile(game), outcome,
                         FilesWith(outcome), kLongestSpin, DescribeScreen()));
      StartAtLevel(kHighestLevel);
      if (!EnterSlot()) return;
    }
  }

  /// The first in each game and the last of each zone. Those between cost time and show nothing new.
  void VisitChallenges() {
    if (!StartAtLevel(kHighestLevel) || !Get<player::UnlockablesManager>().IsMetaFeatureUnlock("Saga")) return;
    const auto saga = server.GetWorld().Rules<server::SagaRules>("Saga");
    std::set<std::string> games;
    for (const server::SagaRules::Zone& zone : saga.zones) {
      for (const server::SagaRules::Node& node : zone.nodes) {
        // In a first zone with the games A, A, B, A, the first and third stops are won because
        // their games are new, the second is only marked, and the fourth is won as the zone's
        // last. `games` covers all zones. A stop without challenges counts as new, so `easiest`
        // isn't read at the end of the list.
        const auto easiest = node.challenges.begin();
        const bool isNew = easiest == node.challenges.end() || games.insert(easiest->second.goals.game).second;
        if (!isNew && &node != &zone.nodes.back()) {
          server::Player player = Me();
          server::Journey(player).MarkCompleted({zone.id, node.id, easiest->first});
          continue;
        }
        // The way back from one challenge may lead through the next ones.
        if (!IsCompleted(zone.id, node.id) && !WinChallenge(zone.id, node.id)) return;
        ++challenges_;
      }
    }
    if (!ReachLobby()) return;
    for (const server::SagaRules::Zone& zone : saga.zones) {
      for (const server::SagaRules::Node& node : zone.nodes) {
        if (!CanTap(node.id) && !OpenMapAt(zone.id, node.id))
          Report(fmt::format("{}: the map's stop can't be tapped", node.id));
      }
    }
  }
  /// False when no finger reaches that stop.
  bool OpenMapAt(const std::string& zone, const std::string& node) {
    using enum sequencer::EventActionPreset;
    // `TargetNode` names the stop to the map. The wait ends when that stop can be tapped, not just
    // when the map is open.
    sequencer::EventAction map = Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(SagaMap);
    map.actionParams["TargetNode"] = Json::Object({{"ZoneId", zone}, {"NodeId", node}});
    Get<sequencer::IActionRouter>().StartAction(map);
    return PlayUntil([&] { return CanTap(node); }, kLongestOpening, [] { return true; });
  }
  bool WinChallenge(const std::string& zone, const std::string& node) {
    // The end of the last one may have led to this one.
    server::Player before = Me();
    server::Challenge(before).Cancel();
    if (!StartAtLevel(kHighestLevel)) return false;
    const auto isRunning = [&] {
      const auto running = server::RunningChallenge(Me());
      return running && running->nodeId == node;
    };
    // The first visit shows the start of the map, and a hint can take a tap.
    for (int tries = 0; tries < kMostTries && !isRunning(); ++tries) {
      if (OpenMapAt(zone, node) && Tap(node)) PlayUntil(isRunning, kLongestOpening, [] { return true; });
      if (!isRunning()) ReachLobby();
    }
    if (!isRunning()) return Report(fmt::format("{}: the map doesn't start its challenge", node)), false;
    server::Player player = Me();
    // The tasks are filled on the server, so the spins below only have to end the challenge, not
    // to earn its goals.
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
    return !server::Journey(player).ZoneState(zone)["CompletedNodes"][node].IsMissing();
  }
  server::Player Me() { return {server.GetWorld(), ServerAccount()}; }

  /// On a day with offers and gifts of its own.
  void VisitLobby() {
    clock.Advance(std::chrono::days(2));
    if (!StartAtLevel(kHighestLevel)) return;
    // Whatever isn't a game belongs to this stage, so the screens that the lobby's buttons open
    // are tapped through as well before the way back to Home.
    const auto isThere = [this] { return !IsInGame(); };
    const auto comeBack = [this] { return Reach([this] { return IsAt(sequencer::EventActionPreset::Home); }); };
    TapEverything(isThere, comeBack);
  }

  /// Also those that begin next March, or for somebody else: what they open must lead back to the lobby.
  void VisitCampaigns() {
    const auto rules = Read<sequencer::TessivarConfig>(Document("TessivarEvents"));
    // The actions of a campaign are started directly, whatever its triggers and dates say. After a
    // failure the program is stopped, so the next campaign begins with a new client.
    for (const auto& [id, campaign] : rules.campaigns) {
      const std::string name = fmt::format("{}: Campaigns.{}", FileOf("TessivarEvents", id), id);
      const int level = LevelFor(rules, campaign);
      if (level == 0) Report(name + ": no player has a level that its conditions accept");
      if (level == 0 || ((!program || ServerAccount().level != level) && !StartAtLevel(level))) continue;
      // Only what has occurred keeps it from beginning: it has begun, or never will.
      const auto forgetOccurrences = [](auto& set) { set.occurrenceCountConditions.clear(); };
      if (campaign.enabled && !Holds(rules, campaign, [](auto&) {}) && Holds(rules, campaign, forgetOccurrences))
        continue;
      const TaskHandle actions = Get<CoroutineRunner>().Start(CoStart(rules, campaign));
      bool hasOpened = false;
      // Notes an open dialog and then, after the comma, tells whether the actions have ended.
      // `PlayUntil` asks this before it taps, so a dialog is seen before a tap can close it.
      const auto isDone = [&] { return hasOpened |= IsInterrupted(), !actions.IsRunning(); };
      const auto isThere = [] { return true; };
      if (!PlayUntil(isDone, kLongestOpening, isThere) || !ReachLobby()) {
        Report(fmt::format("{}: there is no way back to the lobby. {} stays open", name, DescribeScreen()));
        StopProgram();
        continue;
      }
      ReportErrors(name);
      const auto isOfLobby = [](const std::string& trigger) { return trigger.ends_with("LobbyDisplayed"); };
      // Counts one more visit and asks the conditions again, without their dates. Where a
      // condition accepts every fifth visit, the call at the count 5 holds and the next at 6
      // doesn't, so the report below asks for two in a row.
      const auto comesAgain = [&] {
        for (const std::string& trigger : campaign.triggers)
          Get<sequencer::TessivarHistory>().IncreaseEventCount(trigger);
        return Holds(rules, campaign, [](auto& set) { set.dateTimeConditions.reset(); });
      };
      // One visit could be every fifth.
      if (hasOpened && std::ranges::any_of(campaign.triggers, isOfLobby) && comesAgain() && comesAgain())
        Report(name + ": it comes at each visit of the lobby");
    }
  }
  // Awaits one action before it starts the next. It holds references into the caller's `rules`,
  // which have to live until it has ended.
  Task<> CoStart(const sequencer::TessivarConfig& rules, const sequencer::TessivarCampaignConfig& campaign) {
    for (const std::string& id : campaign.actions) {
      const sequencer::EventActionConfig* action = rules.actions.Find(id);
      if (!action) continue;  // the content check names it
      co_await Get<sequencer::IActionRouter>().StartAction(
          Get<sequencer::PresetEventActionLoader>().CreateEventAction(*action));
    }
  }
  // Gives the highest level that no condition refuses, or 0. If one condition accepts 10 to 20 and
  // another up to 15, the count goes down from the highest level and stops at 15. An id without a
  // condition refuses nothing. `isRefused` sees each step because it captures `level` by
  // reference.
  static int LevelFor(const sequencer::TessivarConfig& rules, const sequencer::TessivarCampaignConfig& campaign) {
    int level = kHighestLevel;
    const auto isRefused = [&](const std::string& id) {
      const auto* set = rules.conditions.Find(id);
      return set && set->playerLevelCondition && !set->playerLevelCondition->Accepts(level);
    };
    while (level > 0 && std::ranges::any_of(campaign.conditions, isRefused)) --level;
    return level;
  }
  /// Whether its conditions hold now, without those that `forget` removes.
  bool Holds(const sequencer::TessivarConfig& rules, const sequencer::TessivarCampaignConfig& campaign,
             const std::function<void(sequencer::TessivarConditionSet&)>& forget) {
    return std::ranges::all_of(campaign.conditions, [&](const std::string& id) {
      const auto* found = rules.conditions.Find(id);
      // A copy, so `forget` doesn't change the rules that the other campaigns use. An unknown id
      // is judged as a set without conditions.
      sequencer::TessivarConditionSet set = found ? *found : sequencer::TessivarConditionSet();
      forget(set);
      return Get<sequencer::TessivarContextValidator>().IsContextValid(set);
    });
  }

  /// Notes what the player has got.
  server::HttpReply Answer(const server::HttpRequest& request) override {
    if (request.method == "POST" && request.path.starts_with("purchase/v2/")) return Sell(request);
    server::HttpReply reply = TourPlayer::Answer(request);
    // A refusal can also come with the status 200 and `NoOffer` in its body.
    const bool isRefused = reply.status != 200 || reply.body.find("\"NoOffer\"") != reply.body.npos;
    if (!isRefused) had_.insert(request.path);
    if (!isRefused && request.path.starts_with("triggeredaward/")) ++awards_;
    return reply;
  }
  /// Compares what the account gains with what the documents promise.
  server::HttpReply Sell(const server::HttpRequest& request) {
    const std::string package(Json::Parse(request.body)["PurchasePackageId"].AsText(""));
    const std::map<std::string, int> promised = PromisedBoosters(package);
    const auto count = [this](const std::string& booster) { return server::CountConsumable(Me(), booster); };
    std::map<std::string, int> before;
    // Counted before the server answers: with 2 before and 5 after, the player has got 3.
    for (const auto& [booster, amount] : promised) before[booster] = count(booster);
    server::HttpReply reply = TourPlayer::Answer(request);
    // Only the first successful purchase of a package is compared. The key has the form that
    // `ReportLost` looks up, as purchases don't get into `had_` by their address.
    if (reply.status != 200 || !had_.insert("purchase/" + package).second) return reply;
    for (const auto& [booster, amount] : promised) {
      const int got = count(booster) - before[booster];
      if (got != amount)
        Report(fmt::format("The package {} promises {} {} and gives {}", package, amount, booster, got));
    }
    return reply;
  }
  // Reads the promise from the documents, not from the server's rules, so that `Sell` can compare
  // the two. It is empty for a package without such boosters.
  std::map<std::string, int> PromisedBoosters(std::string_view package) {
    std::map<std::string, int> promised;
    const Json packs = Document("FelganDrawPackages")["FelganDrawPackages"];
    for (const auto& [id, pack] : packs.Members()) {
      if (pack["PurchasePackageId"].AsText("") != package) continue;
      for (const Json& booster : pack["SpecificBoosters"].Items())
        promised[std::string(booster["BoosterId"].AsText())] = booster["BoosterAmount"].AsInt();
    }
    return promised;
  }

  /// Whoever can't pay a spin is helped out, also with a few chips left.
  void RunDry() {
    const server::World& world = server.GetWorld();
    const std::vector<Decimal> bets = world.levels.BetMultipliersAt(1);
    if (slot_.empty() || bets.empty()) return;  // named before
    const Decimal cost = world.ReadRules("Slots/" + slot_)["CostToPlay"].AsDecimal();
    // With a first multiplier of 100 and a cost of 25, the lowest bet is 2500, and the two players
    // have 0 and 2499 chips.
    const Decimal lowest = bets.front() * cost;
    game = slot_;
    int awards = 0;  // that a player without any chips has got
    for (const Decimal& chips : {Decimal(), lowest - 1}) {
      clock.Advance(std::chrono::days(1));
      // The second start writes the balance anew, which removes whatever the first visit on this
      // new day has added.
      if (!StartAtLevel(1) || !StartAtLevel(1, chips) || !EnterSlot() || !WaitForSlot()) return;
      awards_ = 0;
      const auto isHelped = [&] { return ServerChips() >= lowest; };
      const bool isStuck = !Tap("SpinButton") || !PlayUntil(isHelped, kSecondsToHelp, [] { return true; });
      // A player with a few chips must get at least as many awards as one without any: after 2
      // awards at 0 chips, a single one at 2499 is reported even if it pays for a spin. In the
      // first round `awards` is 0, so only being stuck counts.
      if (isStuck || awards_ < awards)
        Report(fmt::format("A player with {} chips isn't helped out in {}", chips.ToText(), game));
      awards = awards_;
      ReachLobby();
    }
  }

  /// Whatever the content offers, some tap must have asked the server for.
  void ReportLost() {
    const server::World& world = server.GetWorld();
    // Pairs the file that makes an offer with the entry that `had_` must hold for it. The
    // comparison is exact, so both sides have to spell an address alike.
    std::vector<std::pair<std::string, std::string>> offers{
        {"rules/PunchCards.json", "punchcard/claim"},
        {"rules/Rewards.json", "rewards/v2/purchase"},
        {"documents/overlays/HourlyBonusWidget.json", "hourlybonus/collect"},
    };
    // Asked for only where the game has opened; otherwise the missing roll would be reported on
    // top of the game itself.
    if (visited_.contains("LuckyDice")) offers.emplace_back("rules/Dice.json", "luckydice/roll");
    if (world.ReadRules("Coupons").Size() > 0) offers.emplace_back("rules/Coupons.json", "coupon/couponCode");
    if (!world.questRules.milestones.empty()) offers.emplace_back("rules/Quests.json", "quest/v2/participate");
    for (const auto& [id, rules] : world.ReadRules("Store")["Packages"].Members())
      offers.emplace_back("rules/Store.json", fmt::format("purchase/{}", id));
    for (const auto& [id, rules] : world.ReadRules("TriggeredAwards").Members()) {
      if (!IsNamedElsewhere(id))
        offers.emplace_back("rules/TriggeredAwards.json", fmt::format("triggeredaward/{}", id));
    }
    for (const auto& [id, rules] : world.ReadRules("Boosters").Members()) {
      if (const Json& consumable = rules["Consumable"])
        offers.emplace_back("rules/Boosters.json", fmt::format("consumables/{}/trigger", consumable.AsText()));
    }
    for (const Json& machine : (visited_.contains("Gacha") ? Document("Gacha")["Drawers"] : Json()).Items()) {
      const std::string_view id = machine["Id"].AsText("");
      offers.emplace_back(fmt::format("rules/Draws/{}.json", id), fmt::format("gacha/{}/draw", id));
    }
    // They come all at once, and some editions have no inbox of this kind.
    const auto isLetter = [](const std::string& address) { return address.starts_with("inbox/trigger/"); };
    if (had_.contains("inbox") && world.ReadRules("Letters").Size() > 0 && std::ranges::none_of(had_, isLetter))
      Report("rules/Letters.json: nobody can take up what is in a letter");
    for (const auto& [file, offer] : offers) {
      if (!std::filesystem::exists(ContentFolder() / file) || had_.contains(offer)) continue;
      const bool hasId = offer.starts_with("purchase/") || offer.starts_with("triggeredaward/");
      Report(fmt::format("{}: nobody ever gets {}{}", file, offer, hasId ? FilesWith(offer) : ""));
    }
  }

  std::optional<TemporaryFolder> newProfile_;
  std::string slot_;  // the last that it has visited, of those that take chips
  std::set<std::string> visited_;
  std::set<std::string> had_;  // what the server has given, by the address that was asked for it
  int awards_ = 0, games_ = 0, spins_ = 0, challenges_ = 0;
};

}  // namespace

// Without a `content` it plays the folder that is already set. Otherwise `packed` has to be built
// before the `Tour`, whose base reads the content folder in its constructor, and has to outlive
// it, as the bundles lie in its temporary folder.
int TakeTour(const SoakOptions& options) {
  if (options.content.empty()) return Tour(options, {}).Visit();
  const PackedContent packed(options.content);
  return Tour(options, packed.Bundles()).Visit();
}

}  // namespace velkor::soak
