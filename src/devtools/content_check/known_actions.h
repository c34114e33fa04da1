#pragma once

#include "base/containers/ordered_map.h"
#include "devtools/forward.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/sequence_check.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// The sequence actions of all contexts together. None of them can be run from here.
class KnownActions {
 public:
  explicit KnownActions(FeatureRegistry& features);

  std::vector<sequencer::SequenceMistake> Check(const Json& sequences) const;
  bool HasParam(std::string_view action, std::string_view key) const;
  /// The binding modules one of which brings the action; empty for an action that needs none.
  const std::vector<std::string>& ModulesOf(std::string_view action) const;

 private:
  sequencer::EventSequencerActionMap actions_;
  OrderedMap<std::string, std::vector<std::string>> modules_;  // by action
};

}  // namespace velkor::devtools
