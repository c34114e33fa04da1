#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddBoosters(FeatureRegistry& features);

}  // namespace velkor::meta
