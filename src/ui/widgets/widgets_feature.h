#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

/// The widgets' components and sequence actions.
void AddWidgets(FeatureRegistry& features);

}  // namespace velkor::ui
