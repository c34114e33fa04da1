#pragma once

#include "devtools/forward.h"

namespace velkor::devtools {

/// The cheat panel and the overlays; nothing of them is bound without "hasCheats". This module comes after `startup`,
/// so each program calls this itself, before it creates its `Program`.
void AddDevTools(FeatureRegistry& features);

}  // namespace velkor::devtools
