#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

/// The dialog queue, alerts, and the dialogs for network failures.
void AddDialogs(FeatureRegistry& features);

}  // namespace velkor::ui
