#include "server/quests/challenge.h"
#include "server/saga/saga_rules.h"
#include "server/slots/slot_machine.h"
#include "server/world.h"

#include <gmock/gmock.h>

#include <map>

namespace velkor::server {
namespace {

constexpr int kAttempts = 50, kLongAttempts = 12, kLongSpins = 100;
constexpr int kFirstBetMultiplier = 50;

struct SagaPace : testing::Test {
  struct Attempts {
    double ShareOfWins() const { return static_cast<double>(won) / played; }
    int won = 0, played = 0;
  };

  /// At the bet that a new player starts with, or the least that counts.
  void Play(const ChallengeRules& rules, int count, Attempts& attempts) {
    const std::string game = rules.game.empty() ? "LanternMoor" : rules.game;
    const SlotRules slot = world.Rules<SlotRules>("Slots/" + game);
    const Decimal multiplier = std::max<Decimal>(kFirstBetMultiplier, rules.minBet / slot.costToPlay);
    const Decimal bet = multiplier * slot.costToPlay;
    world.onChallengeEnded = [&](Player&, const EndedChallenge& ended) { attempts.won += ended.isCompleted; };
    attempts.played += count;
    for (int attempt = 0; attempt < count; ++attempt) {
      SlotMachine machine(slot, world.random);
      Challenge challenge(player);
      for (challenge.Start({}, rules); challenge.IsActive();) {
        const Round& round = machine.LastRound().tumblesAgain ? machine.Tumble() : machine.Spin(multiplier);
        const Decimal paid = round.isFree || round.isTumble ? Decimal() : bet;
        challenge.Score({game, slot, round, paid, bet, multiplier * round.TotalPay()}, world.random);
      }
    }
  }

  ManualClock clock;
  World world{.clock = ServerClock(clock), .content = "content", .random = Random(1)};
  Account account;
  Player player{world, account};
};

// Free spins that the last paid spin wins are left out here, so players do a little better. The limits are at
// least three standard errors of these small samples away from the true shares.
TEST_F(SagaPace, BronzeIsNearlyAlwaysWonAndGoldTakesAFewAttempts) {
  const OrderedMap<std::string, std::pair<double, double>> shares{
      {"d1", {0.68, 1}}, {"d2", {0.3, 1}}, {"d3", {0.15, 0.92}}};
  const auto rules = world.Rules<SagaRules>("Saga");
  std::map<std::pair<std::string, std::string>, Attempts> attempts;  // by node, those of long challenges by zone
  for (const SagaRules::Zone& zone : rules.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      for (const auto& [difficultyId, challenge] : node.challenges) {
        const bool isLong = challenge.goals.spins.value() > kLongSpins;
        Play(challenge.goals, isLong ? kLongAttempts : kAttempts, attempts[{isLong ? zone.id : node.id, difficultyId}]);
      }
    }
  }
  for (const auto& [challenge, played] : attempts) {
    const auto [least, most] = shares.At(challenge.second);
    EXPECT_THAT(played.ShareOfWins(), testing::AllOf(testing::Ge(least), testing::Le(most)))
        << challenge.first << " " << challenge.second;
  }
}

}  // namespace
}  // namespace velkor::server
