#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddCollections(FeatureRegistry& features);

}  // namespace velkor::meta
