#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::slots {

void AddSlotQuests(FeatureRegistry& features);

}  // namespace velkor::slots
