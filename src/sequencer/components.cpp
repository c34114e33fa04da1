/*
 * Registers MaterialExtractModule as a component under a string equal to its class name.
 */
#include "sequencer/components.h"

#include "engine/components.h"
#include "sequencer/actions/material_extract_module.h"

namespace velkor::sequencer {

void AddComponents(Components& components) { components.Add<MaterialExtractModule>("MaterialExtractModule"); }

}  // namespace velkor::sequencer
