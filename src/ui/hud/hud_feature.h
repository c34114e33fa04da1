/*
 * Declares the single call that adds the HUD to the application's features.
 */
#pragma once

#include "ui/forward.h"

namespace velkor::ui {

void AddHud(FeatureRegistry& features);

}  // namespace velkor::ui
