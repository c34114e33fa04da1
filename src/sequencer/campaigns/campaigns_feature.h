#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::sequencer {

void AddCampaigns(FeatureRegistry& features);

}  // namespace velkor::sequencer
