#pragma once

#include "sequencer/playback/common_actions.h"

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// Tells the content check about the sequence actions that binding modules add to their own contexts. A table of
/// `FeatureRegistry`; it has no effect on the running game.
struct LocalActions {
  /// A document with these actions needs one of the `modules` where it is opened. None if code sees to that.
  void Add(CommonActions::AddActions add, std::vector<std::string> modules = {}) {
    groups.push_back({add, std::move(modules)});
  }
  /// For actions that can't be added without a context. Their parameters aren't checked.
  void AddNames(std::initializer_list<std::string> actions) { names.insert(names.end(), actions); }

  struct Group {
    CommonActions::AddActions add;
    std::vector<std::string> modules;
  };
  std::vector<Group> groups;
  std::vector<std::string> names;
};

}  // namespace velkor::sequencer
