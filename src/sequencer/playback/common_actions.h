#pragma once

#include "sequencer/forward.h"

#include <vector>

namespace velkor::sequencer {

/// The sequence actions that features offer to every context with `SequencerBindings`. A table of `FeatureRegistry`.
class CommonActions {
 public:
  using AddActions = void (*)(EventSequencerActionMap& actions);

  void Add(AddActions add) { groups_.push_back(add); }
  void AddTo(EventSequencerActionMap& actions) const {
    for (AddActions add : groups_) add(actions);
  }

 private:
  std::vector<AddActions> groups_;
};

}  // namespace velkor::sequencer
