#pragma once

#include "tests/soak/checks/bet_check.h"
#include "tests/soak/checks/interruption_check.h"
#include "tests/soak/checks/layout_check.h"
#include "tests/soak/checks/reel_check.h"
#include "tests/soak/checks/standstill_check.h"
#include "tests/soak/checks/sum_check.h"
#include "tests/soak/checks/tap_check.h"
#include "tests/soak/checks/text_check.h"

#include <tuple>
#include <vector>

namespace velkor::soak {

class AllChecks {
 public:
  std::vector<Problem> Update(const CheckedFrame& frame);

  /// For what only one of them has to know.
  template <class T>
  T& Get() {
    return std::get<T>(checks_);
  }

 private:
  /// A new check is one more name here.
  std::tuple<BetCheck, SumCheck, InterruptionCheck, StandstillCheck, ReelCheck, TapCheck, LayoutCheck, TextCheck>
      checks_;
};

}  // namespace velkor::soak
