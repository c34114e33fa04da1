#include "base/files.h"
#include "base/random.h"
#include "server/slots/slot_machine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::server {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

// The return's standard error is then about 0.9 points. The seed is fixed, so only a change of rules changes the
// result.
constexpr int kPaidSpins = 150'000;

struct Pace {
  double returned, hitRate, spinsPerFeature;
};

Pace Play(const SlotRules& rules) {
  Random random(1);
  SlotMachine machine(rules, random);
  Pay won = 0;
  int paid = 0, hits = 0, features = 0;
  for (bool wasFree = false;;) {
    const Round& round = machine.Spin(1);
    const bool isFree = round.isFree;
    if (!isFree && paid++ == kPaidSpins) break;
    Pay pay = round.TotalPay();
    while (machine.LastRound().tumblesAgain) pay += machine.Tumble().TotalPay();
    won += pay;
    hits += !isFree && pay > 0;
    features += isFree && !wasFree;
    wasFree = isFree;
  }
  return {.returned = static_cast<double>(won) / rules.costToPlay / kPaidSpins,
          .hitRate = static_cast<double>(hits) / kPaidSpins,
          .spinsPerFeature = static_cast<double>(kPaidSpins) / std::max(features, 1)};
}

TEST(SlotPace, EveryMachineKeepsTheEditionsReturnHitRateAndFeatureFrequency) {
  int machines = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/rules/Slots")) {
    SCOPED_TRACE(file.path().string());
    const Pace pace = Play(SlotRules::Parse(Json::Parse(ReadFile(file.path()).value())));
    fmt::print("{}: returns {:.1f} %, {:.1f} % of spins win, a feature every {:.1f} spins\n",
               file.path().stem().string(), 100 * pace.returned, 100 * pace.hitRate, pace.spinsPerFeature);
    EXPECT_THAT(pace.returned, AllOf(Ge(0.92), Le(0.97)));
    EXPECT_THAT(pace.hitRate, AllOf(Ge(0.28), Le(0.39)));
    EXPECT_THAT(pace.spinsPerFeature, AllOf(Ge(25), Le(36)));
    ++machines;
  }
  EXPECT_GT(machines, 0);
}

}  // namespace
}  // namespace velkor::server
