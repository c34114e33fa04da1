/*
 * Plays the slot machines' real rules long enough to judge their return, their hit rate and how
 * often a feature comes. IsConclusive ends a sample by its distance from the limits in standard
 * errors, and the test then compares the figures with the limits themselves. The other tests load
 * a chosen state or alter the rules, to check promises that averages would hide.
 */
#include "base/exceptions.h"
#include "base/files.h"
#include "server/slots/balance.h"
#include "tests/support/test_content.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::server {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

constexpr int kFewestSpins = 100'000, kMostSpins = 2'000'000;

auto IsWithin(const TargetRange& target) { return AllOf(Ge(target.least), Le(target.most)); }

// The nearer limit decides. With limits of 90 and 96, a value of 95 and an error of 1, the
// distance of 1 is less than 1.5, so this is false. Outside the limits the distance is negative,
// and no error is small enough.
bool IsWellWithin(const TargetRange& target, double value, double standardError) {
  return std::min(value - target.least, target.most - value) > 1.5 * standardError;
}

/// Only figures well inside their limits end the sample early. One near a limit or beyond it is measured until the
/// return's standard error is about a quarter of a point, so an unlucky seed or another library's draws cost time, but
/// don't fail the test.
bool IsConclusive(const Balance& balance) {
  if (balance.Spins() < kFewestSpins) return false;
  if (balance.Spins() >= kMostSpins) return true;
  const auto returnIsClear = [](const WinSample& sample) {
    return IsWellWithin(kReturn, sample.Return(), sample.StandardError());
  };
  const double spins = static_cast<double>(balance.Spins()), hitRate = balance.HitRate();
  const double spinsPerFeature = balance.SpinsPerFeature();
  // A rate p over n spins has an error of sqrt(p * (1 - p) / n). Features are counted, and k of
  // them have a relative error of 1 / sqrt(k): one in 200 spins makes 500 in 100,000, and 200 *
  // sqrt(0.002) is about 9 spins.
  return returnIsClear(balance.beginner) && returnIsClear(balance.expert) &&
         IsWellWithin(kHitRate, hitRate, std::sqrt(hitRate * (1 - hitRate) / spins)) &&
         IsWellWithin(kSpinsPerFeature, spinsPerFeature, spinsPerFeature * std::sqrt(spinsPerFeature / spins));
}

TEST(SlotPace, EveryMachineKeepsTheEditionsReturnHitRateAndFeatureFrequency) {
  const auto read = [](const std::filesystem::path& file) { return Json::Parse(ReadFile(file).value()); };
  const auto jackpots = Read<OrderedMap<std::string, JackpotRules>>(read("content/rules/Jackpots.json"));
  int machines = 0;
  for (const std::filesystem::path& file : FindSlotRules()) {
    SCOPED_TRACE(file.string());
    const SlotRules rules = SlotRules::Parse(read(file));
    BalanceMeter meter(rules, jackpots, 1);
    // This has to stay a reference: the loop reads through it what each PlaySpin adds, and a copy
    // would never become conclusive.
    const Balance& balance = meter.Measured();
    while (!IsConclusive(balance)) meter.PlaySpin();
    fmt::print("{}, {} spins: returns {:.1f} to {:.1f} ± {:.1f} %, {:.1f} % of spins win, a feature every {:.1f}\n",
               file.stem().string(), balance.Spins(), 100 * balance.beginner.Return(), 100 * balance.expert.Return(),
               100 * balance.expert.StandardError(), 100 * balance.HitRate(), balance.SpinsPerFeature());
    EXPECT_GE(balance.beginner.Return(), kReturn.least);
    EXPECT_LE(balance.expert.Return(), kReturn.most);
    EXPECT_THAT(balance.HitRate(), IsWithin(kHitRate));
    EXPECT_THAT(balance.SpinsPerFeature(), IsWithin(kSpinsPerFeature));
    ++machines;
  }
  // Without this, the test would pass if no rules were found.
  EXPECT_GT(machines, 0);
}

// Each spin starts from the same loaded state while the generator runs on, so the results are 1000
// different draws from one situation.
TEST(SlotPace, AFullClockIsFollowedByAWinThatWasWorthTheWait) {
  const SlotRules rules = SlotRules::Parse(Json::Parse(ReadFile("content/rules/Slots/OwlHours.json").value()));
  const Json midnight = Write(rules.outcomes.At("Midnight").states);
  Random random(1);
  int great = 0;
  for (int spin = 0; spin < 1000; ++spin) {
    SlotMachine machine(rules, random);
    machine.Load(midnight);
    const Pay pay = machine.Spin(1).TotalPay();
    ASSERT_GT(pay, 0) << spin;
    great += pay >= 3 * rules.costToPlay;
  }
  EXPECT_GT(great, 500);
}

TEST(SlotPace, FreeSpinsNeverEndWithoutAnyWin) {
  Random random(1);
  for (const std::filesystem::path& file : FindSlotRules()) {
    const SlotRules rules = SlotRules::Parse(Json::Parse(ReadFile(file).value()));
    SlotMachine machine(rules, random);
    for (const int won : {0, 10}) {
      const Json batch = Json::Object({{"Total", 6}, {"Remaining", 1}, {"BetMultiplier", 1}, {"Won", won}});
      int wins = 0;
      for (int spin = 0; spin < 30; ++spin) {
        machine.Load(Json::Object({{"FreeSpins", batch}}));
        SpinForPlayer(machine, random, 1);
        ASSERT_TRUE(machine.LastRound().isFree) << file;
        wins += machine.LastRound().TotalPay() > 0;
      }
      // This checks both directions: the last spin of a batch without a win has to win all 30
      // times, but after an earlier win of 10, at least one of the 30 has to lose.
      EXPECT_EQ(wins == 30, won == 0) << file << ": " << wins;
    }
  }
}

TEST(SlotPace, FreeSpinsThatNeverEndAreNamed) {
  Json rules = Json::Parse(ReadFile("content/rules/Slots/OwlHours.json").value());
  Json mechanisms = rules["Mechanisms"], freeSpins = mechanisms["FreeSpins"];
  // A single scatter now gives 5 more free spins, so they may never run out, and PlaySpin has to
  // throw instead of playing on forever.
  mechanisms.Set("FreeSpins", freeSpins.Set("RetriggerSpins", Write(std::vector{5})));
  const SlotRules endless = SlotRules::Parse(rules.Set("Mechanisms", mechanisms));
  BalanceMeter meter(
      endless,
      Read<OrderedMap<std::string, JackpotRules>>(Json::Parse(ReadFile("content/rules/Jackpots.json").value())), 1);
  const auto play = [&] {
    for (int spin = 0; spin < 1000; ++spin) meter.PlaySpin();
  };
  EXPECT_THROW(play(), ConfigException);
}

}  // namespace
}  // namespace velkor::server
