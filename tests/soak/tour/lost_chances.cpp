/*
 * Plays the rules of a content folder with a simulated player at the highest level and returns a
 * line of text for each chance that didn't come up or can't be reached. Some checks only compare
 * numbers in the rules, while others play up to a fixed number of rounds or attempts and judge by
 * what happened. Play runs them one after the other on one world, so its random numbers, the clock
 * and the state of the machines carry over from step to step. Each step adds what it finds to a
 * shared list, and the next ones still run.
 */
#include "tests/soak/tour/lost_chances.h"

#include "base/containers/collections.h"
#include "server/loyalty_meter.h"
#include "server/quests/challenge.h"
#include "server/saga/saga_rules.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/mechanisms/jackpots.h"
#include "server/slots/slot_machine.h"
#include "server/world.h"
#include "tests/support/test_content.h"

#include <map>
#include <set>

namespace velkor::soak {
namespace {

using namespace server;

constexpr int kHighestLevel = LevelRules::kHighest;
constexpr std::chrono::seconds kSpin(4);  // with its win, as people play
constexpr int kAttempts = 200, kLeastWins = 10, kMostRounds = 2000;
constexpr int kQuestAttempts = 20;
constexpr int kSpins = 50'000, kBonusGames = 10'000, kFreeRoundsToJudge = 1'000;
constexpr int kSpinsForALevel = 5'000, kSpinsForABar = 1'000;

class LuckyPlayer {
 public:
  explicit LuckyPlayer(const std::filesystem::path& content)
      : world_{.clock = ServerClock(clock_), .content = content, .random = Random(1)} {
    account_.level = kHighestLevel;
    for (const std::filesystem::path& file : FindSlotRules(content)) {
      const std::string game = file.stem();
      // Elements of a std::map don't move when more are added, so the reference given to the
      // machine below stays valid while the other games are loaded.
      const SlotRules& rules = rules_[game] = world_.Rules<SlotRules>("Slots/" + game);
      machines_.try_emplace(game, rules, world_.random);
    }
  }

  std::vector<std::string> Play() {
    // ClimbLevels starts at level 1 and takes the last of its bets with back(), which must not be
    // called on an empty list.
    if (world_.levels.BetMultipliersAt(1).empty()) return {"rules/Levels.json: BetTiers: level 1 has no bet"};
    ClimbLevels();
    ChooseBets();
    FillMeter();
    PlayChallenges();
    PlayQuest();
    for (auto& [game, machine] : machines_) PlayMachine(game, machine);
    for (const Json& letter : world_.ReadRules("Letters").Items()) {
      if (letter["Level"].AsInt(1) > kHighestLevel)
        lost_.push_back(fmt::format("rules/Letters.json: nobody gets the letter {}", letter["Id"].AsText()));
    }
    return std::move(lost_);
  }

 private:
  /// Up to the end of a challenge or quest. Machines keep their state, as they do for players.
  template <class Goal>
  void PlayFor(const std::string& game, const Decimal& multiplier, Goal&& goal) {
    SlotMachine& machine = machines_.at(game);
    // The cap ends a run whose goal stays active. At 4 seconds for a spin and none for a tumble,
    // one run moves the clock by at most 8,000 seconds.
    for (int rounds = 0; goal.IsActive() && rounds < kMostRounds; ++rounds) {
      auto* bonus = machine.Find<BonusGames>();
      if (bonus) bonus->open.reset();
      const Round& round = machine.LastRound().tumblesAgain ? machine.Tumble() : machine.Spin(multiplier);
      if (!round.isTumble) clock_.Advance(kSpin);
      const Decimal bet = multiplier * machine.Rules().costToPlay;
      // Free rounds and tumbles cost nothing, yet the goal is still told the full bet that they
      // are played at.
      const Decimal paid = round.isFree || round.isTumble ? Decimal() : bet;
      goal.Score({game, machine.Rules(), round, paid, bet, multiplier * round.TotalPay()}, world_.random);
    }
  }

  /// In so many attempts, which end with the last win that is needed.
  int CountWins(const ChallengeRules& rules, int needed) {
    const Decimal multiplier = world_.levels.BetMultipliersAt(kHighestLevel).back();
    int wins = 0;
    // PlayFor returns nothing, so the wins are counted in this handler.
    world_.onChallengeEnded = [&wins](Player&, const EndedChallenge& ended) { wins += ended.isCompleted; };
    for (int attempt = 0; attempt < kAttempts && wins < needed; ++attempt) {
      Challenge challenge(player_);
      challenge.Start({}, rules);
      // Without a game of its own it can be won in any.
      const std::string& any = std::next(machines_.begin(), attempt % std::ssize(machines_))->first;
      // With three machines, attempts 0 to 3 play the first, the second, the third and the first
      // again.
      PlayFor(rules.game.empty() ? any : rules.game, multiplier, challenge);
      // Still active here means that PlayFor ran into its cap. The remaining attempts are given
      // up, and the wins so far are the result.
      if (challenge.IsActive()) break;  // its spins don't count
    }
    return wins;
  }

  /// At the highest bet of each.
  void ClimbLevels() {
    const LevelRules& rules = world_.levels;
    const Decimal cost = rules_.begin()->second.costToPlay;
    for (int level = 1; level < kHighestLevel; ++level) {
      const Decimal points = rules.PointsForBet(cost * rules.BetMultipliersAt(level).back());
      // At 2 points a spin, 5,000 spins make 10,000 points, so a level that asks for 10,001 is
      // reported. The first such level ends the check, as those above it can't be reached either.
      if (points * kSpinsForALevel >= rules.At(level).points) continue;
      return lost_.push_back(
          fmt::format("rules/Levels.json: Levels[{}].Points: nobody reaches level {}, with {} points for a spin",
                      level - 1, level + 1, points.ToText()));
    }
  }

  /// Levels tell of the bets that they open.
  void ChooseBets() {
    for (const LevelRules::BetTier& tier : world_.levels.betTiers) {
      const auto takes = [&](const auto& game) { return Contains(game.second.betMultipliers, tier.multiplier); };
      // One machine that takes the multiplier is enough for the tier.
      if (std::ranges::none_of(rules_, takes))
        lost_.push_back(fmt::format("rules/Levels.json: BetTiers: no machine has {} among its BetMultipliers",
                                    tier.multiplier.ToText()));
    }
  }

  void FillMeter() {
    // An account of its own keeps whatever player_ has out of the balance checked below.
    Account account;
    Player player(world_, account);
    for (int spin = 0; spin < kSpinsForABar; ++spin) FillLoyaltyMeter(world_, player);
    if (world_.ReadRules("LoyaltyMeter") && player.Balance(Currency::Loyalty) == 0)
      lost_.push_back(fmt::format("rules/LoyaltyMeter.json: SpinsPerCoin: {} spins don't fill the bar", kSpinsForABar));
  }

  /// The easiest difficulty opens the way.
  void PlayChallenges() {
    for (const SagaRules::Zone& zone : world_.Rules<SagaRules>("Saga").zones) {
      for (const SagaRules::Node& node : zone.nodes) {
        // The first difficulty has to be won 10 times within its 200 attempts, each later one just
        // once. CountWins stops as soon as that number is reached, so easy challenges take few
        // attempts.
        int needed = kLeastWins;
        for (const auto& [difficulty, challenge] : node.challenges) {
          const int wins = CountWins(challenge.goals, needed);
          if (wins < needed)
            lost_.push_back(fmt::format("rules/Saga.json: the challenge {} of {} is won in {} of {} attempts",
                                        difficulty, node.id, wins, kAttempts));
          needed = 1;
        }
      }
    }
  }

  void PlayQuest() {
    const CampaignQuest::Rules& rules = world_.questRules;
    if (rules.milestones.empty()) return;
    const std::string& game = rules.games.empty() ? machines_.begin()->first : rules.games.front();
    const Decimal multiplier = world_.levels.BetMultipliersAt(kHighestLevel).back();
    // Each attempt joins with a new quest and calls PlayFor until the quest is no longer active,
    // so here the cap on rounds doesn't end an attempt as it does in CountWins.
    for (int attempt = 0; attempt < kQuestAttempts; ++attempt) {
      CampaignQuest quest(world_, player_);
      try {
        quest.Join(rules.questId);
      } catch (const Refusal& refusal) {
        return lost_.push_back(fmt::format("rules/Quests.json: Games: nobody can join: {}", refusal.what()));
      }
      while (quest.IsActive()) PlayFor(game, multiplier, quest);
      // A single completed round in 20 attempts shows that the last milestone can be reached.
      if (quest.CompletedRounds() > 0) return;
    }
    lost_.push_back("rules/Quests.json: Milestones: nobody reaches the last within the Duration");
  }

  void PlayMachine(const std::string& game, SlotMachine& machine) {
    const std::string place = fmt::format("rules/Slots/{}.json: Mechanisms", game);
    const SlotRules& rules = machine.Rules();
    auto* bonus = machine.Find<BonusGames>();
    std::set<std::string> won;
    int freeRounds = 0;
    bool hasMoreFreeSpins = false;  // won during others
    for (int spin = 0; spin < kSpins; ++spin) {
      const Round& round = machine.LastRound().tumblesAgain ? machine.Tumble() : machine.Spin(1);
      freeRounds += round.isFree;
      const auto isAward = [](const Json& event) { return event["Type"].AsText("") == "FreeSpinBonusInstant"; };
      // Just an award within a free round counts, since one in a paid round starts free spins and
      // doesn't prolong them.
      hasMoreFreeSpins |= round.isFree && std::ranges::any_of(round.events, isAward);
      if (!bonus) continue;
      // The id has to be noted before the reset below, which drops the game unplayed. Its stages
      // are judged apart from this, in PlayBonusGames.
      if (bonus->open) won.insert(bonus->open->id);
      bonus->open.reset();
    }
    if (const Json* freeSpins = rules.mechanisms.Find("FreeSpins")) {
      const auto isAny = [](const Json& spins) { return spins.AsInt(0) > 0; };
      if (freeRounds == 0) lost_.push_back(place + ".FreeSpins.Spins: free spins are never won");
      // With fewer than 1,000 free rounds, a missing award may be mere bad luck, so nothing is
      // reported. Rules in which each number of RetriggerSpins is 0 don't promise more spins and
      // are left out too.
      if (freeRounds >= kFreeRoundsToJudge && !hasMoreFreeSpins &&
          std::ranges::any_of((*freeSpins)["RetriggerSpins"].Items(), isAny))
        lost_.push_back(place + ".FreeSpins.RetriggerSpins: free spins never win more of them");
    }
    if (bonus) PlayBonusGames(place, *rules.mechanisms.Find("BonusGames"), won);
    if (const auto* jackpots = machine.Find<Jackpots>()) {
      for (const auto& [id, pool] : jackpots->Pools()) {
        if (pool.leastBetMultiplier > HighestBet(rules))
          lost_.push_back(fmt::format("{}.Jackpots.{}.LeastBetMultiplier: no bet is that high", place, id));
      }
    }
  }

  /// That somebody can choose on this machine.
  Decimal HighestBet(const SlotRules& rules) const {
    // The last of each list is taken for its highest, so both have to be in ascending order. If
    // the machine goes up to 50 and the level up to 20, the result is 20, and a jackpot that asks
    // for 25 is reported.
    return std::min(rules.betMultipliers.back(), world_.levels.BetMultipliersAt(kHighestLevel).back());
  }

  void PlayBonusGames(const std::string& mechanisms, const Json& games, const std::set<std::string>& won) {
    for (const auto& [id, rules] : Read<OrderedMap<std::string, BonusRules>>(games)) {
      const std::string place = fmt::format("{}.BonusGames.{}", mechanisms, id);
      if (!won.contains(id)) lost_.push_back(place + ": the bonus game is never won");
      // Holds the most stages that a drawn game has reached, and drawing stops once one gets
      // through them all. If the best of 10,000 games reaches 2 of 4 stages, the report names
      // Stages[2], which is the third, as the index starts at 0.
      size_t stages = 0;
      for (int i = 0; i < kBonusGames && stages < rules.stages.size(); ++i)
        stages = std::max(stages, BonusGame::Draw(rules, world_.random).stages.size());
      if (stages < rules.stages.size())
        lost_.push_back(fmt::format("{}.Stages[{}]: the game never gets so far", place, stages));
    }
  }

  // Members are built in this order: the world needs the clock, and the player needs both the
  // world and the account.
  ManualClock clock_;
  World world_;
  Account account_;
  Player player_{world_, account_};
  std::map<std::string, SlotRules> rules_;
  std::map<std::string, SlotMachine> machines_;
  // Play moves this list out at its end, so a LuckyPlayer is good for one call of Play.
  std::vector<std::string> lost_;
};

}  // namespace

std::vector<std::string> FindLostChances(const std::filesystem::path& content) { return LuckyPlayer(content).Play(); }

}  // namespace velkor::soak
