#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::ui {

void AddHud(FeatureRegistry& features);

}  // namespace velkor::ui
