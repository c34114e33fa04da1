/*
 * Runs the checks one after another on the same frame, in the tuple's order, and gathers their
 * problems in one list.
 */
#include "tests/soak/checks/all_checks.h"

namespace velkor::soak {

std::vector<Problem> AllChecks::Update(const CheckedFrame& frame) {
  std::vector<Problem> problems;
  const auto update = [&](Check& check) { std::ranges::move(check.Update(frame), std::back_inserter(problems)); };
  std::apply([&](auto&... checks) { (update(checks), ...); }, checks_);
  return problems;
}

}  // namespace velkor::soak
