#pragma once

#include "lobby/forward.h"

namespace velkor::lobby {

/// The screens of the loyalty catalogue and the wallet.
void AddRewardScreens(FeatureRegistry& features);

}  // namespace velkor::lobby
