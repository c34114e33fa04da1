#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::commerce {

void AddCoupons(FeatureRegistry& features);

}  // namespace velkor::commerce
