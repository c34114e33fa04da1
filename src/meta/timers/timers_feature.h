#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddTimers(FeatureRegistry& features);

}  // namespace velkor::meta
