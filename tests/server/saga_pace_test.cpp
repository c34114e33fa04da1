#include "server/areas.h"
#include "server/quests/challenge.h"
#include "server/saga/saga_rules.h"
#include "server/slots/slot_machine.h"

#include <gtest/gtest.h>

namespace velkor::server {
namespace {

constexpr int kAttempts = 40;
constexpr int kFirstBetMultiplier = 50;

struct SagaPace : testing::Test {
  /// At the bet that a new player starts with, or the least that counts.
  double ShareOfWins(const ChallengeRules& rules) {
    const std::string game = rules.game.empty() ? "LanternMoor" : rules.game;
    const SlotRules slot = world.Rules<SlotRules>("Slots/" + game);
    const Decimal multiplier = std::max<Decimal>(kFirstBetMultiplier, rules.minBet / slot.costToPlay);
    const Decimal bet = multiplier * slot.costToPlay;
    int wins = 0;
    world.onChallengeEnded = [&wins](Player&, const EndedChallenge& ended) { wins += ended.isCompleted; };
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      SlotMachine machine(slot, world.random);
      Challenge challenge(player);
      for (challenge.Start({}, rules); challenge.IsActive();) {
        const Round& round = machine.LastRound().tumblesAgain ? machine.Tumble() : machine.Spin(multiplier);
        const Decimal paid = round.isFree || round.isTumble ? Decimal() : bet;
        challenge.Score({game, slot, round, paid, bet, multiplier * round.TotalPay()}, world.random);
      }
    }
    return static_cast<double>(wins) / kAttempts;
  }

  ManualClock clock;
  World world{.clock = ServerClock(clock), .content = "content", .random = Random(1)};
  Account account;
  Player player{world, account};
};

// Free spins that the last paid spin wins are left out here, so players do a little better. The limits leave room
// for the small sample.
TEST_F(SagaPace, BronzeIsNearlyAlwaysWonAndGoldTakesAFewAttempts) {
  const OrderedMap<std::string, std::pair<double, double>> shares{
      {"d1", {0.8, 1}}, {"d2", {0.3, 1}}, {"d3", {0.15, 0.87}}};
  const auto rules = world.Rules<SagaRules>("Saga");
  for (const SagaRules::Zone& zone : rules.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      for (const auto& [difficultyId, challenge] : node.challenges) {
        const double share = ShareOfWins(challenge.goals);
        const auto [least, most] = shares.At(difficultyId);
        EXPECT_TRUE(least <= share && share <= most) << node.id << " " << difficultyId << ": " << share;
      }
    }
  }
}

}  // namespace
}  // namespace velkor::server
