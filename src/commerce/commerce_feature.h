#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::commerce {

void AddCommerce(FeatureRegistry& features);

}  // namespace velkor::commerce
