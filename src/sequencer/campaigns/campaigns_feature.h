/*
 * Declares the one call that installs campaigns in the feature registry.
 */
#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

void AddCampaigns(FeatureRegistry& features);

}  // namespace velkor::sequencer
