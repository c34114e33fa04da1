#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::social {

/// Signing in, friends, and all that the edition's provider brings.
void AddSocial(FeatureRegistry& features);

}  // namespace velkor::social
