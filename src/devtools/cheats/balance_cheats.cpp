/*
 * Queues changes of the player's balances. Each one is a task that awaits the one started before
 * it and reads the balances only then, so changes in quick succession add up instead of
 * overwriting each other.
 */
#include "devtools/cheats/balance_cheats.h"

#include "devtools/cheats/cheat_api_controllers.h"
#include "player/player_progress_manager.h"

namespace velkor::devtools {
namespace {

constexpr int64_t kLargestLipStep = 10'000;

}  // namespace

void BalanceCheats::ChangeBalance(BalanceEnum type, int factor) {
  // The step is read now, so doubling it later doesn't affect a waiting change. With a step of
  // 1'000, the factor -1 turns 400 into 0.
  const Decimal delta(factor * Step(type));
  last_ = tasks_.Start(
      CoChange(last_, type, [delta](const Decimal& balance) { return std::max(Decimal(), balance + delta); }));
}

void BalanceCheats::SetBalance(BalanceEnum type, Decimal value) {
  last_ = tasks_.Start(CoChange(last_, type, [value](const Decimal&) { return value; }));
}

void BalanceCheats::DoubleSteps() {
  // The step for Lip stops earlier than the others: 1'000, 2'000, 4'000, 8'000, then 10'000.
  for (int64_t& step : steps_) step = std::min(step * 2, kLargestValue);
  int64_t& lip = steps_[static_cast<size_t>(BalanceEnum::Lip)];
  lip = std::min(lip, kLargestLipStep);
}

void BalanceCheats::HalveSteps() {
  for (int64_t& step : steps_) step = std::max<int64_t>(step / 2, 1);
}

Task<> BalanceCheats::CoChange(TaskHandle previous, BalanceEnum type, Change change) {
  using network::Balances;
  // Indexed by BalanceEnum, so the order must be the same; Chips are the credits.
  static constexpr std::array kMembers{&Balances::levelIndexPoint, &Balances::premium, &Balances::loyalty,
                                       &Balances::credits};

  co_await previous;
  Balances balances = player_.GetBalances();
  balances.level = player_.ActualLevel();
  Decimal& balance = balances.*kMembers[static_cast<size_t>(type)];
  balance = change(balance);
  co_await api_.SetBalances(std::move(balances));
}

}  // namespace velkor::devtools
