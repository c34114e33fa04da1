/*
 * Simulates a slot machine and adds up what two players win from the same spins. The constructor
 * draws the first spin; each PlaySpin finishes the spin drawn before it, plays any free spins that
 * follow, and leaves the next paid one drawn. FinishSpin gathers tumbles, jackpots and bonus games
 * into beginner_ and expert_, which PlaySpin clears at its start and books in balance_ at its end.
 */
#include "server/slots/balance.h"

#include "base/exceptions.h"
#include "server/slots/forced_outcome.h"
#include "server/slots/jackpot_payments.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/mechanisms/jackpots.h"

namespace velkor::server {

namespace {

constexpr int kBetMultiplier = 50;  // enough for every jackpot
constexpr std::chrono::seconds kSpinTime{3};
constexpr int kMostFreeSpins = 2'000;  // that one paid spin may lead to

Pay PlayToEnd(BonusGame game, bool choosesBest) {
  for (BonusGame::Stage& stage : game.stages) {
    for (BonusGame::Round& round : stage.rounds) {
      if (round.selected || !choosesBest) continue;
      // Ties go to the first of the highest prizes, and a round that already has a selection keeps
      // it.
      round.selected = std::ranges::max_element(round.choices, {}, &BonusPrize::chips) - round.choices.begin();
    }
  }
  while (!game.IsFinished()) game.AdvanceByItself();
  return game.Won().chips + game.Won().jackpotChips;
}

}  // namespace

void Balance::Add(const Balance& other) {
  beginner.Add(other.beginner);
  expert.Add(other.expert);
  hits += other.hits;
  features += other.features;
  fromFreeSpins += other.fromFreeSpins;
  fromBonusGames += other.fromBonusGames;
  fromJackpots += other.fromJackpots;
  // A fresh total has no tiers yet and takes its size from the sample. Samples that are added
  // together need the same limits, or counts would be cut off or mixed.
  tiers.resize(other.tiers.size());
  for (size_t i = 0; i < tiers.size(); ++i) tiers[i] += other.tiers[i];
}

BalanceMeter::BalanceMeter(const SlotRules& rules, const OrderedMap<std::string, JackpotRules>& jackpots, uint32_t seed,
                           std::vector<double> tiers)
    : rules_(rules),
      tiers_(std::move(tiers)),
      random_(seed),
      pools_(clock_, jackpots),
      machine_(rules_, random_),
      bonus_(machine_.Find<BonusGames>()),
      jackpots_(machine_.Find<Jackpots>()) {
  balance_.tiers.resize(tiers_.size());
  machine_.Spin(kBetMultiplier);
}

void BalanceMeter::PlaySpin() {
  // The next paid spin has been made already: only then is it known that no free spins come before it.
  beginner_ = expert_ = 0;
  FeedPools();
  const double win = InBets(FinishSpin());
  const auto above = std::ranges::lower_bound(tiers_, win);
  // A win equal to a limit stays below it: with limits 5, 10 and 20, a win of 12 counts in the
  // second tier, 10 in the first and 5 in none.
  if (above != tiers_.begin()) ++balance_.tiers[above - tiers_.begin() - 1];
  balance_.hits += beginner_ > 0;

  SpinForPlayer(machine_, random_, kBetMultiplier);
  balance_.features += machine_.LastRound().isFree;
  for (int played = 0; machine_.LastRound().isFree; SpinForPlayer(machine_, random_, kBetMultiplier)) {
    balance_.fromFreeSpins += InBets(FinishSpin());
    if (++played == kMostFreeSpins)
      throw ConfigException("the free spins never end, because they win more free spins than are played");
  }
  balance_.beginner.Add(InBets(beginner_));
  balance_.expert.Add(InBets(expert_));
}

void BalanceMeter::FeedPools() {
  if (!jackpots_) return;
  clock_.Advance(kSpinTime);
  for (const auto& [id, pool] : jackpots_->Pools()) pools_.AddSpin(id);
}

Pay BalanceMeter::FinishSpin() {
  if (jackpots_) WinJackpots();
  Pay pay = machine_.LastRound().TotalPay();
  for (int tumbles = 0; machine_.LastRound().tumblesAgain; pay += machine_.Tumble().TotalPay()) {
    if (++tumbles == kMostTumbles)
      throw ConfigException("the tumbles never end, because what falls in wins again and again");
  }
  beginner_ += pay;
  expert_ += pay;
  // The game is taken out of the mechanism before it is played, or the next spin would find it
  // open and count it again.
  if (bonus_ && bonus_->open) PlayBonusGame(*std::exchange(bonus_->open, std::nullopt));
  return pay;
}

void BalanceMeter::WinJackpots() {
  for (const Jackpots::Symbols& symbols : jackpots_->LastSymbols()) {
    if (!symbols.isWon) continue;
    // Read before the win is recorded, which resets the pool. The bet multiplier is left out,
    // since InBets divides by costToPlay alone.
    const Pay pay = pools_.Value(symbols.poolId).ToInteger<int>();
    pools_.RecordWin(symbols.poolId, "", "", pay);
    expert_ += pay;
    balance_.fromJackpots += InBets(pay);
    if (jackpots_->Pools().At(symbols.poolId).leastBetMultiplier <= 1) beginner_ += pay;
  }
}

void BalanceMeter::PlayBonusGame(BonusGame game) {
  PriceJackpots(game, pools_, "");
  // Plays a copy, made after pricing, so both players get the same game at the same prices.
  const Pay best = PlayToEnd(game, true);
  beginner_ += PlayToEnd(std::move(game), false);
  expert_ += best;
  balance_.fromBonusGames += InBets(best);
  ++balance_.features;
}

}  // namespace velkor::server
