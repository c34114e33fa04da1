#pragma once

#include "social/forward.h"

namespace velkor::social {

/// Signing in, friends, and all that the edition's provider brings.
void AddSocial(FeatureRegistry& features);

}  // namespace velkor::social
