#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

void AddUi(FeatureRegistry& features);

}  // namespace velkor::ui
