#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// The binding module "felganstore" and its sequence actions.
void AddFelganStore(FeatureRegistry& features);

}  // namespace velkor::meta
