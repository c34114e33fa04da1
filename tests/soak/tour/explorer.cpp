/*
 * Walks through the controls of a place tap by tap and keeps, for each one, a list of taps that
 * leads to it. Choose first files the controls in view, then picks the next: a step of a way being
 * retraced, or else one still untapped. When it returns nothing, the caller goes back to the start
 * and calls StartAgain, which lays out the way to a new goal for the following calls of Choose.
 */
#include "tests/soak/tour/explorer.h"

#include <algorithm>
#include <utility>

namespace velkor::soak {
namespace {

constexpr size_t kMostControls = 400;  // a place may make new ones for ever

const Robot::Control* Find(const std::vector<Robot::Control>& controls, const std::string& path) {
  const auto found = std::ranges::find(controls, path, &Robot::Control::path);
  return found == controls.end() ? nullptr : &*found;
}

}  // namespace

std::optional<Robot::Control> Explorer::Choose(const std::vector<Robot::Control>& controls) {
  const std::vector<Robot::Control> before = std::exchange(inView_, controls);
  NoteNew(controls);
  std::optional<Robot::Control> next = FindNext(controls);
  // Whoever cancels a purchase, for example, has to ask for it again.
  if (next && !last_.empty() && !Find(before, next->path) && answered_.insert(last_).second) leading_.insert(last_);
  last_ = next ? next->path : "";
  untapped_.erase(last_);
  tapped_.insert(last_);
  return next;
}

std::optional<Robot::Control> Explorer::FindNext(const std::vector<Robot::Control>& controls) {
  while (!toGoal_.empty()) {
    const std::string step = std::move(toGoal_.back());
    toGoal_.pop_back();
    // A step that isn't in view is dropped and the one after it tried.
    if (const Robot::Control* control = Find(controls, step)) return *control;
  }
  const Robot::Control* close = nullptr;  // comes last
  for (const Robot::Control& control : controls) {
    if (!untapped_.contains(control.path)) continue;
    if (!control.path.ends_with("/NP-closeButton")) return control;
    close = &control;
  }
  return close ? std::optional(*close) : std::nullopt;
}

bool Explorer::StartAgain() {
  last_.clear();
  std::set<std::string>& open = untapped_.empty() ? leading_ : untapped_;
  if (open.empty()) return false;
  const std::string goal = open.extract(open.begin()).value();
  toGoal_ = {goal};
  // Steps are taken from the back, so for the way A, B to the goal C this holds C, B, A.
  toGoal_.insert(toGoal_.end(), ways_[goal].rbegin(), ways_[goal].rend());
  return true;
}

/// The way to them leads over the last control. A further page needs that once more.
void Explorer::NoteNew(const std::vector<Robot::Control>& controls) {
  Way way;
  if (!last_.empty()) {
    way = ways_[last_];
    way.push_back(last_);
  }
  for (const Robot::Control& control : controls) {
    if (ways_.size() >= kMostControls || !ways_.try_emplace(control.path, way).second) continue;
    const bool isOfGame = control.path.find("/GameContext/") != control.path.npos;
    if (!isOfGame && tapped_.contains(control.path)) continue;
    untapped_.insert(control.path);
    // Once an arrow has shown page 2, its own way becomes [arrow], so having it as the goal means
    // two taps and reaches page 3.
    if (!last_.empty() && leading_.insert(last_).second) ways_[last_] = way;
  }
}

}  // namespace velkor::soak
