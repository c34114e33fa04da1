#include "base/files.h"
#include "base/random.h"
#include "server/jackpot_pools.h"
#include "server/slots/jackpot_payments.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/mechanisms/jackpots.h"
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
constexpr int kBetMultiplier = 50;                             // enough for every jackpot
constexpr std::chrono::seconds kSpinTime{3};

/// What paid spins have won, in bets, each with the tumbles, free spins, bonus games and jackpots that it led to.
struct Sample {
  void Add(double win) {
    ++spins;
    won += win;
    wonSquared += win * win;
  }
  double Return() const { return won / spins; }
  double StandardError() const { return std::sqrt((wonSquared / spins - Return() * Return()) / spins); }
  /// Only a return well inside the limits ends the sample early. One near a limit or beyond it is measured until the
  /// standard error is about a quarter of a point, so an unlucky seed or another library's draws cost time, but don't
  /// fail the test.
  bool IsConclusive() const {
    if (spins < kFewestSpins) return false;
    return spins >= kMostSpins || std::min(Return() - kLeastReturn, kMostReturn - Return()) > 1.5 * StandardError();
  }

  int spins = 0;
  double won = 0, wonSquared = 0;
};

/// Two players get the same spins. The beginner bets too little for some jackpots, and takes the first prize where the
/// prize is the player's doing, which is the lowest in a game of skill. The expert takes the highest.
struct Pace {
  Sample beginner, expert;
  int hits = 0, features = 0;
};

Pay PlayToEnd(BonusGame game, bool choosesBest) {
  for (BonusGame::Stage& stage : game.stages) {
    for (BonusGame::Round& round : stage.rounds) {
      if (round.selected || !choosesBest) continue;
      round.selected = std::ranges::max_element(round.choices, {}, &BonusPrize::chips) - round.choices.begin();
    }
  }
  while (!game.IsFinished()) game.AdvanceByItself();
  return game.Won().chips + game.Won().jackpotChips;
}

class PaceMeter {
 public:
  explicit PaceMeter(const SlotRules& rules) : rules_(rules) {}

  Pace Play() {
    for (machine_.Spin(kBetMultiplier); !pace_.beginner.IsConclusive() || !pace_.expert.IsConclusive();) {
      beginner_ = expert_ = 0;
      FeedPools();
      FinishSpin();
      pace_.hits += beginner_ > 0;
      pace_.features += machine_.Spin(kBetMultiplier).isFree;
      for (; machine_.LastRound().isFree; machine_.Spin(kBetMultiplier)) FinishSpin();
      pace_.beginner.Add(static_cast<double>(beginner_) / rules_.costToPlay);
      pace_.expert.Add(static_cast<double>(expert_) / rules_.costToPlay);
    }
    return pace_;
  }

 private:
  void FeedPools() {
    if (!jackpots_) return;
    clock_.Advance(kSpinTime);
    for (const auto& [id, pool] : jackpots_->Pools()) pools_.AddSpin(id);
  }

  void FinishSpin() {
    if (jackpots_) WinJackpots();
    Pay pay = machine_.LastRound().TotalPay();
    while (machine_.LastRound().tumblesAgain) pay += machine_.Tumble().TotalPay();
    beginner_ += pay;
    expert_ += pay;
    if (bonus_ && bonus_->open) PlayBonusGame(*std::exchange(bonus_->open, std::nullopt));
  }

  void WinJackpots() {
    for (const Jackpots::Symbols& symbols : jackpots_->LastSymbols()) {
      if (!symbols.isWon) continue;
      const Pay pay = pools_.Value(symbols.poolId).ToInteger<int>();
      pools_.RecordWin(symbols.poolId, "", "", pay);
      expert_ += pay;
      if (jackpots_->Pools().At(symbols.poolId).leastBetMultiplier <= 1) beginner_ += pay;
    }
  }

  void PlayBonusGame(BonusGame game) {
    PriceJackpots(game, pools_);
    beginner_ += PlayToEnd(game, false);
    expert_ += PlayToEnd(game, true);
    ++pace_.features;
  }

  const SlotRules& rules_;
  Random random_{1};
  ManualClock clock_;
  JackpotPools pools_{clock_, Read<OrderedMap<std::string, JackpotRules>>(
                                  Json::Parse(ReadFile("content/rules/Jackpots.json").value()))};
  SlotMachine machine_{rules_, random_};
  BonusGames* bonus_ = machine_.Find<BonusGames>();
  const Jackpots* jackpots_ = machine_.Find<Jackpots>();
  Pace pace_;
  Pay beginner_ = 0, expert_ = 0;  // of the present paid spin
};

TEST(SlotPace, EveryMachineKeepsTheEditionsReturnHitRateAndFeatureFrequency) {
  int machines = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/rules/Slots")) {
    SCOPED_TRACE(file.path().string());
    const SlotRules rules = SlotRules::Parse(Json::Parse(ReadFile(file.path()).value()));
    const Pace pace = PaceMeter(rules).Play();
    const int spins = pace.expert.spins;
    const double hitRate = static_cast<double>(pace.hits) / spins;
    const double spinsPerFeature = static_cast<double>(spins) / std::max(pace.features, 1);
    fmt::print("{}, {} spins: returns {:.1f} to {:.1f} ± {:.1f} %, {:.1f} % of spins win, a feature every {:.1f}\n",
               file.path().stem().string(), spins, 100 * pace.beginner.Return(), 100 * pace.expert.Return(),
               100 * pace.expert.StandardError(), 100 * hitRate, spinsPerFeature);
    EXPECT_GE(pace.beginner.Return(), kLeastReturn);
    EXPECT_LE(pace.expert.Return(), kMostReturn);
    EXPECT_THAT(hitRate, AllOf(Ge(0.28), Le(0.39)));
    EXPECT_THAT(spinsPerFeature, AllOf(Ge(25), Le(36)));
    ++machines;
  }
  EXPECT_GT(machines, 0);
}

}  // namespace
}  // namespace velkor::server
