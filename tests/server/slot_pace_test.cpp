#include "base/files.h"
#include "base/random.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/slot_machine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace velkor::server {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

constexpr double kLeastReturn = 0.92, kMostReturn = 0.97;
constexpr int kFewestSpins = 100'000, kMostSpins = 2'000'000;  // paid ones

/// Sums over paid spins, each with the tumbles, free spins and bonus games that it led to.
struct Pace {
  double Return() const { return won / spins; }
  double StandardError() const { return std::sqrt((wonSquared / spins - Return() * Return()) / spins); }
  /// Only a return well inside the limits ends the sample early. One near a limit or beyond it is measured until the
  /// standard error is about a quarter of a point, so an unlucky seed or another library's draws cost time, but don't
  /// fail the test.
  bool IsConclusive() const {
    if (spins < kFewestSpins) return false;
    return spins >= kMostSpins || std::min(Return() - kLeastReturn, kMostReturn - Return()) > 1.5 * StandardError();
  }

  int spins = 0, hits = 0, features = 0;
  double won = 0, wonSquared = 0;  // in bets
};

Pace Play(const SlotRules& rules) {
  Random random(1);
  SlotMachine machine(rules, random);
  Pace pace;
  auto* bonus = machine.Find<BonusGames>();
  const auto finishSpin = [&] {
    Pay pay = machine.LastRound().TotalPay();
    while (machine.LastRound().tumblesAgain) pay += machine.Tumble().TotalPay();
    if (bonus && bonus->open) {
      while (!bonus->open->IsFinished()) bonus->open->AdvanceByItself();
      pay += bonus->open->Won().chips;
      bonus->open.reset();
      ++pace.features;
    }
    return static_cast<double>(pay) / rules.costToPlay;
  };
  for (machine.Spin(1); !pace.IsConclusive(); ++pace.spins) {
    double won = finishSpin();
    pace.hits += won > 0;
    pace.features += machine.Spin(1).isFree;
    for (; machine.LastRound().isFree; machine.Spin(1)) won += finishSpin();
    pace.won += won;
    pace.wonSquared += won * won;
  }
  return pace;
}

TEST(SlotPace, EveryMachineKeepsTheEditionsReturnHitRateAndFeatureFrequency) {
  int machines = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/rules/Slots")) {
    SCOPED_TRACE(file.path().string());
    const Pace pace = Play(SlotRules::Parse(Json::Parse(ReadFile(file.path()).value())));
    const double hitRate = static_cast<double>(pace.hits) / pace.spins;
    const double spinsPerFeature = static_cast<double>(pace.spins) / std::max(pace.features, 1);
    fmt::print("{}, {} spins: returns {:.1f} ± {:.1f} %, {:.1f} % of spins win, a feature every {:.1f} spins\n",
               file.path().stem().string(), pace.spins, 100 * pace.Return(), 100 * pace.StandardError(), 100 * hitRate,
               spinsPerFeature);
    EXPECT_THAT(pace.Return(), AllOf(Ge(kLeastReturn), Le(kMostReturn)));
    EXPECT_THAT(hitRate, AllOf(Ge(0.28), Le(0.39)));
    EXPECT_THAT(spinsPerFeature, AllOf(Ge(25), Le(36)));
    ++machines;
  }
  EXPECT_GT(machines, 0);
}

}  // namespace
}  // namespace velkor::server
