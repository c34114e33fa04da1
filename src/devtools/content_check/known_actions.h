#pragma once

#include "sequencer/playback/action_map.h"
#include "sequencer/playback/sequence_check.h"

#include <string>
#include <vector>

namespace velkor {
class FeatureRegistry;
}

namespace velkor::devtools {

/// The sequence actions of all contexts together. None of them can be run from here.
class KnownActions final : private Services {
 public:
  explicit KnownActions(FeatureRegistry& features);

  std::vector<sequencer::SequenceMistake> Check(const Json& sequences) const;

 private:
  void* Find(const BindingKey&) override { return nullptr; }
  void* FindOrMake(TypeKey, detail::ManageObject) override { return nullptr; }
  std::string WhyMissing(const BindingKey&) override { return "but the content check has no services"; }

  sequencer::EventSequencerActionMap actions_{*this};
};

}  // namespace velkor::devtools
