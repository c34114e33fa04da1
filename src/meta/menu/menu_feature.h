#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddMenu(FeatureRegistry& features);

}  // namespace velkor::meta
