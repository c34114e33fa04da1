#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::casual {

void AddGacha(FeatureRegistry& features);

}  // namespace velkor::casual
