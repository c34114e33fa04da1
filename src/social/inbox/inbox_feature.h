#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::social {

void AddInbox(FeatureRegistry& features);

}  // namespace velkor::social
