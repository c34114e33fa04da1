#pragma once

#include "tests/soak/robot.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::soak {

/// Finds a player who can't go on: 70 actions and 100 seconds without any effect.
class EffectCheck {
 public:
  /// The screen, a dialog or a spin is another one now.
  void NoteChange() { hasChanged_ = true; }
  /// What may repeat by itself, such as a request that asks again and again. Each counts once after a change.
  void NoteEffect(std::string_view name) { hasEffect_ |= effects_.emplace(name).second; }
  /// What the player can use now. A control that has appeared or gone is an effect.
  void NoteControls(const std::vector<Robot::Control>& controls);

  /// Once a frame, with the number of actions so far.
  void Update(int actions, double now);
  bool AreMissing() const { return areMissing_; }

 private:
  std::set<std::string, std::less<>> effects_;  // since the latest change
  std::set<std::string> controls_;
  bool hasChanged_ = false, hasEffect_ = false, areMissing_ = false;
  int actions_ = 0;  // before the latest effect
  double since_ = 0;
};

}  // namespace velkor::soak
