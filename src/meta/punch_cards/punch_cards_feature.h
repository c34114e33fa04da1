#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

void AddPunchCards(FeatureRegistry& features);

}  // namespace velkor::meta
