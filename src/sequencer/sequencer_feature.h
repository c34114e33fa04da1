#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::sequencer {

void AddSequencer(FeatureRegistry& features);

}  // namespace velkor::sequencer
