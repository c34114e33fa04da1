#pragma once

#include "tests/soak/robot.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::soak {

/// Finds the way to each control of a place once, also on further pages and in dialogs.
class Explorer {
 public:
  /// What doesn't belong to a game, such as the HUD, is tapped only where it isn't among `tapped` yet.
  explicit Explorer(std::set<std::string>& tapped) : tapped_(tapped) {}

  /// What to tap next, of the controls in view. Nothing means that it has to go back to where it began.
  std::optional<Robot::Control> Choose(const std::vector<Robot::Control>& controls);
  /// Call it there. False when all controls have been tapped.
  bool StartAgain();

 private:
  using Way = std::vector<std::string>;  // the controls to tap one after the other, by path

  void NoteNew(const std::vector<Robot::Control>& controls);
  std::optional<Robot::Control> FindNext(const std::vector<Robot::Control>& controls);

  std::set<std::string>& tapped_;
  std::map<std::string, Way> ways_;  // to each control that it has seen
  std::set<std::string> untapped_;
  std::set<std::string> leading_;   // worth another tap, as arrows are that have brought new controls into view
  std::set<std::string> answered_;  // what they have opened was answered with the next tap
  std::vector<Robot::Control> inView_;
  std::string last_;
  Way toGoal_;  // what is left of the way to the next one, reversed
};

}  // namespace velkor::soak
