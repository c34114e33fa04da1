#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// The widgets' components and sequence actions.
void AddWidgets(FeatureRegistry& features);

}  // namespace velkor::ui
