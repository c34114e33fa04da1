/*
 * Registers the sequencer with the program: its shared bindings for the root context, and two
 * material components under the names by which they can be looked up.
 */
#include "sequencer/sequencer_feature.h"

#include "framework/feature_registry.h"
#include "sequencer/actions/material_extract_module.h"
#include "sequencer/actions/material_override_controller.h"
#include "sequencer/sequencer_bindings.h"

namespace velkor::sequencer {

void AddSequencer(FeatureRegistry& features) {
  features.AddRootModule<SharedSequencerBindings>();
  features.AddComponent<MaterialExtractModule>("MaterialExtractModule");
  features.AddComponent<MaterialOverrideController>("MaterialOverrideController");
}

}  // namespace velkor::sequencer
