#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// Makes the effect components known to templates.
void AddEffects(FeatureRegistry& features);

}  // namespace velkor::ui
