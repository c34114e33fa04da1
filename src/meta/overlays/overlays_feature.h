#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddOverlays(FeatureRegistry& features);

}  // namespace velkor::meta
