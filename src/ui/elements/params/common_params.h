#pragma once

namespace velkor::ui {

struct EventParamProviders;

/// The language, the player's level and its awards, the doober receivers and the current screen.
void AddCommonParams(EventParamProviders& providers);

}  // namespace velkor::ui
