#pragma once

namespace velkor::ui {

struct EventParamProviders;

/// The sign-in, the language, the player's level with its awards and unlocks, the doober receivers and the current
/// screen.
void AddCommonParams(EventParamProviders& providers);

}  // namespace velkor::ui
