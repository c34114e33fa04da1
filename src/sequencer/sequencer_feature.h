/*
 * Declares the entry point that registers the sequencer's root bindings and components.
 */
#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

void AddSequencer(FeatureRegistry& features);

}  // namespace velkor::sequencer
