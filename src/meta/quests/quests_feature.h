#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddQuests(FeatureRegistry& features);

}  // namespace velkor::meta
