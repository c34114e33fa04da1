#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddDraws(FeatureRegistry& features);

}  // namespace velkor::meta
