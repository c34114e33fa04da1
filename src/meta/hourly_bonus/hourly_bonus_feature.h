#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddHourlyBonus(FeatureRegistry& features);

}  // namespace velkor::meta
