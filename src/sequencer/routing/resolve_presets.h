#pragma once

#include "base/async/task.h"
#include "sequencer/forward.h"

#include <vector>

namespace velkor::sequencer {

/// Spells out actions that name a preset, for a document that loads side by side with the presets, or whose readers
/// want more than a finished `EventAction`. One that can't be resolved is logged and does nothing.
Task<> CoResolvePresets(config::ConfigsMap& configs, std::vector<EventActionConfig*> actions);

}  // namespace velkor::sequencer
