#pragma once

namespace velkor::ui {

struct EventParamProviders;

/// The sign-in, the language, the player's level with its awards and unlocks, and the doober receivers.
void AddCommonParams(EventParamProviders& providers);

}  // namespace velkor::ui
