#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

/// The action router with its presets, the responders of "None", "Previous" and "GameActions", and the sequence action
/// "ActionRouter".
void AddRouting(FeatureRegistry& features);

}  // namespace velkor::sequencer
