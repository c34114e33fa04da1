/*
 * Declares the function that adds the inbox to a feature registry.
 */
#pragma once

#include "social/forward.h"

namespace velkor::social {

void AddInbox(FeatureRegistry& features);

}  // namespace velkor::social
