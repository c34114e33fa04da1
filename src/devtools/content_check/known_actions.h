#pragma once

#include "devtools/forward.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/sequence_check.h"

#include <vector>

namespace velkor::devtools {

/// The sequence actions of all contexts together. None of them can be run from here.
class KnownActions {
 public:
  explicit KnownActions(FeatureRegistry& features);

  std::vector<sequencer::SequenceMistake> Check(const Json& sequences) const;

 private:
  sequencer::EventSequencerActionMap actions_;
};

}  // namespace velkor::devtools
