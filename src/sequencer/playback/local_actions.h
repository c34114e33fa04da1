#pragma once

#include "sequencer/playback/common_actions.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace velkor::sequencer {

/// Tells the content check about the sequence actions that binding modules add to their own contexts. A table of
/// `FeatureRegistry`; it has no effect on the running game.
struct LocalActions {
  void Add(CommonActions::AddActions add) { groups.push_back(add); }
  /// For actions that can't be added without a context. Their parameters aren't checked.
  void AddNames(std::initializer_list<std::string> actions) { names.insert(names.end(), actions); }

  std::vector<CommonActions::AddActions> groups;
  std::vector<std::string> names;
};

}  // namespace velkor::sequencer
