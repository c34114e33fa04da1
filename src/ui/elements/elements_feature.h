#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

void AddElements(FeatureRegistry& features);

}  // namespace velkor::ui
