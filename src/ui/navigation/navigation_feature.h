#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

/// Changes of screen, their loading screens and the back stack.
void AddNavigation(FeatureRegistry& features);

}  // namespace velkor::ui
