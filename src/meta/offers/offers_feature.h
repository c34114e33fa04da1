#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

/// Triggered offers and the purchase bonus.
void AddOffers(FeatureRegistry& features);

}  // namespace velkor::meta
