/*
 * Feeds a progressive pool JSON states and checks the credits it shows, how its counter moves with
 * time, and which wins it announces. The fixture's pool starts without settings, so tests that
 * need the counter's bounds call `Configure` first. States go in through `UpdatePoolData`, `Tick`
 * moves the counter on, and wins come out of a signal. The last test needs no pool: it reads a
 * game's config and asks which pools a bet tier qualifies for.
 */
#include "games/jackpots/pools/progressive_pool.h"

#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "framework/server_time.h"
#include "games/jackpots/game/progressive_game_config.h"

#include <gmock/gmock.h>

namespace velkor::jackpots {
namespace {

using namespace literals;
using testing::ElementsAre;

ProgressivePoolStateData State(const char* json) { return Read<ProgressivePoolStateData>(Json::Parse(json)); }

struct ProgressivePoolTest : testing::Test {
  ProgressivePoolTest() { time.SetServerTime(clock.UtcNow()); }
  // Kept out of the constructor because the first test needs a pool that has no settings yet. The
  // bounds test relies on 1.1 and 0.9, the highest and lowest share of the jackpot that the
  // counter may show.
  void Configure() { pool.InitFromConfig({"Pot", 1.1_dec, 0.9_dec, 0.95_dec, 2, {}}); }

  LogCapture log;
  ManualClock clock;
  // `time` refers to `clock` and `pool` is built with `time`, so these three must stay in this
  // order.
  ServerTime time{clock};
  ProgressivePool pool{"Pot", time, Logger::Get("OMBRANT")};
};

TEST_F(ProgressivePoolTest, TheValueFollowsTheTypeAndTheTierAlsoWithoutSettings) {
  // With the multiplier 3 passed below, PoolType 1 gives 1000 * 3 + 50 = 3050, while
  // MultiplyResetAndIncrement gives (1000 + 50) * 3 = 3150, and there the jackpot of 1000 goes
  // before the reset value of 7. Values by tier replace the jackpot: a tier that isn't listed is
  // worth 0, but an empty list falls back to the jackpot.
  struct Case {
    const char* state;
    int inLobby, atTierZero;
  };
  for (
      const auto& [json, inLobby, atTierZero] : {
          Case{R"({"Jackpot": 1000, "IncrementPool": 50, "PoolType": null})", 1000, 1000},
          Case{R"({"ResetBaseValue": 1000, "IncrementPool": 50, "PoolType": 1})", 3050, 3050},
          Case{
              R"({"Jackpot": 1000, "ResetBaseValue": 7, "IncrementPool": 50, "PoolType": "MultiplyResetAndIncrement"})",
              3150, 3150},
          Case{R"({"Jackpot": 500, "ResetBaseValueByBetTiers": {"0": 100, "1": 200}})", 200, 100},
          Case{R"({"Jackpot": 500, "ResetBaseValueByBetTiers": {"1": 200}})", 200, 0},
          Case{R"({"Jackpot": 500, "ResetBaseValueByBetTiers": {}})", 500, 500},
      }) {
    pool.UpdatePoolData(State(json), 3);
    EXPECT_EQ(pool.GetCurrentCreditsAmount(), inLobby) << json;
    EXPECT_EQ(pool.UpdateAndGetProgressivePoolValueByBetTiers(State(json), 0, 3), atTierZero) << json;
  }
  // A state without any values leaves the 500 of the last case standing.
  pool.UpdatePoolData(State("{}"), 3);
  EXPECT_EQ(pool.GetCurrentCreditsAmount(), 500);
}

TEST_F(ProgressivePoolTest, TheCounterStaysWithinItsBoundsAndFallsOnlyWithTheValue) {
  Configure();
  pool.UpdatePoolData(State(R"({"Jackpot": 100000})"), 1);
  EXPECT_EQ(pool.GetCurrentCreditsAmount(), 100'000) << "as before a restart";
  for (const char* state : {R"({"Jackpot": 100000})", R"({"Jackpot": 101000})", R"({"Jackpot": 300000})"}) {
    // Taken before the update, so the first tick is also checked against what the former state
    // showed.
    Decimal before = pool.GetCurrentCreditsAmount();
    pool.UpdatePoolData(State(state), 1);
    for (const Decimal& seconds : {0.016_dec, 0.1_dec, 0.9_dec, 0.3_dec, 5_dec}) {
      pool.Tick(seconds);
      EXPECT_GE(pool.GetCurrentCreditsAmount(), std::max(before, *State(state).jackpot * 0.9_dec));
      EXPECT_LE(pool.GetCurrentCreditsAmount(), *State(state).jackpot * 1.1_dec);
      before = pool.GetCurrentCreditsAmount();
    }
  }
  // The ticks add up to over six seconds, enough to reach the upper bound: 300,000 * 1.1. The drop
  // to 800 then takes effect without a tick, at the lower bound: 800 * 0.9 = 720.
  EXPECT_EQ(pool.GetCurrentCreditsAmount(), 330'000);
  pool.UpdatePoolData(State(R"({"Jackpot": 800})"), 1);
  EXPECT_EQ(pool.GetCurrentCreditsAmount(), 720);
}

TEST_F(ProgressivePoolTest, OnlyAGrowingCountIsAWinAndAnonymousWinnersLoseTheirNames) {
  std::vector<std::string> heard;
  const Subscription listener =
      pool.SomeoneWonSignal().AddListener([&](const std::string&, const ProgressiveWinnerData& winner, bool isSelf) {
        heard.push_back(fmt::format("{}{} {} {}", winner.firstName, winner.facebookId, winner.winAmount, isSelf));
      });
  ProgressivePoolStateData state =
      State(R"({"Jackpot": 5, "LastWinners": [{"FirstName": "Ann", "FacebookId": "7", "WinAmount": 9}]})");
  const auto report = [&](std::optional<int> count) {
    state.lifetimeWinCount = count;
    pool.UpdatePoolData(state, 1);
  };
  // The first 4 only sets the count to compare with, the second changes nothing, and 5 is a win.
  // The missing count clears the comparison, so 6 is silent again, and 7 below is the second win.
  for (const std::optional<int> count : {std::optional(4), {4}, {5}, {}, {6}}) report(count);
  Configure();
  state.lastWinners[0]->isAnonymous = state.isCurrentPlayerWinning = true;
  report(7);
  EXPECT_THAT(heard, ElementsAre("Ann7 9 false", " 9 true"));
  EXPECT_EQ(pool.RecentWinners().at(0).firstName, "");
}

TEST(ProgressiveGameConfig, KnowsWhatEachTierQualifiesFor) {
  const auto config = Read<ProgressiveGameConfig>(Json::Parse(R"({"ProgressivePools": [
      {"ProgressivePoolId": "A", "QualifyingBetTiers": [5, 9, 10], "SubSymbolPrefab": {"Bundle": "a", "Asset": "A"}},
      {"ProgressivePoolId": "B", "QualifyingBetTiers": [9], "SubSymbolPrefab": {"Bundle": "@Name", "Asset": "B"}}]})"));
  EXPECT_THAT(config.GetActivePoolIds(4), ElementsAre());
  EXPECT_THAT(config.GetActivePoolIds(9), ElementsAre("A", "B"));
  // Pool B ends at tier 9, but A goes on to 10, and the highest tier of all pools decides. Tiers
  // above it count as the highest too, unless there are no pools.
  EXPECT_FALSE(config.IsMaxTier(9));
  EXPECT_TRUE(config.IsMaxTier(11));
  EXPECT_FALSE(ProgressiveGameConfig().IsMaxTier(11));
  EXPECT_THAT(config.GetRequiredBundles(), ElementsAre("a"));
}

}  // namespace
}  // namespace velkor::jackpots
