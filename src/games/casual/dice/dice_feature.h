#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::casual {

void AddDice(FeatureRegistry& features);

}  // namespace velkor::casual
