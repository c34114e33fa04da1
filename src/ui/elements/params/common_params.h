#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// The sign-in, the language, the player's level with its awards and unlocks, and the doober receivers.
void AddCommonParams(EventParamProviders& providers);

}  // namespace velkor::ui
