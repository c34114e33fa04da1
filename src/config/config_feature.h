#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::config {

void AddConfig(FeatureRegistry& features);

}  // namespace velkor::config
