#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddConsumables(FeatureRegistry& features);

}  // namespace velkor::meta
