#pragma once

#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "devtools/forward.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>

namespace velkor::devtools {

class BalancesCheatApiController;

enum class BalanceEnum { Lip, Premium, Loyalty, Chips };

/// Changes one balance at a time. The call replaces all balances, so each change waits for the reply to the one before.
class BalanceCheats {
 public:
  static constexpr int64_t kLargestValue = 1'000'000'000'000'000;

  INJECT(BalanceCheats(CoroutineRunner& runner, const player::PlayerProgressManager& player,
                       BalancesCheatApiController& api))
      : player_(player), api_(api), tasks_(runner) {}

  /// By so many steps, but not below zero.
  void ChangeBalance(BalanceEnum type, int factor);
  void SetBalance(BalanceEnum type, Decimal value);

  int64_t Step(BalanceEnum type) const { return steps_[static_cast<size_t>(type)]; }
  void DoubleSteps();
  void HalveSteps();

 private:
  using Change = std::function<Decimal(const Decimal& balance)>;
  Task<> CoChange(TaskHandle previous, BalanceEnum type, Change change);

  const player::PlayerProgressManager& player_;
  BalancesCheatApiController& api_;
  std::array<int64_t, 4> steps_{1'000, 10'000, 10'000, 100'000'000};
  TaskHandle last_;
  TaskScope tasks_;
};

}  // namespace velkor::devtools
