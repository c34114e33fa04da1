#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddLevelUp(FeatureRegistry& features);

}  // namespace velkor::meta
