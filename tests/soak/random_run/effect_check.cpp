/*
 * Names of effects are collected in a set, and `Update` restarts both limits when a new one has
 * come.
 */
#include "tests/soak/random_run/effect_check.h"

#include <utility>

namespace velkor::soak {

void EffectCheck::NoteControls(const std::vector<Robot::Control>& controls) {
  const std::set<std::string> before = std::exchange(controls_, {});
  for (const Robot::Control& control : controls) {
    NoteEffect(control.path);
    controls_.insert(control.path);
  }
  for (const std::string& path : before) {
    // Going has a name of its own, so a blinking control counts twice at most between changes.
    if (!controls_.contains(path)) NoteEffect("without " + path);
  }
}

void EffectCheck::Update(int actions, double now) {
  constexpr int kMostActions = 70;
  constexpr double kLongestWait = 100;
  // A change forgets old effects, so they may count again.
  if (std::exchange(hasChanged_, false)) {
    effects_.clear();
    hasEffect_ = true;
  }
  if (std::exchange(hasEffect_, false)) {
    actions_ = actions;
    since_ = now;
  }
  areMissing_ = actions >= actions_ + kMostActions && now >= since_ + kLongestWait;
}

}  // namespace velkor::soak
