#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// The dialog queue, alerts, and the dialogs for network failures.
void AddDialogs(FeatureRegistry& features);

}  // namespace velkor::ui
