#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddSettings(FeatureRegistry& features);

}  // namespace velkor::meta
