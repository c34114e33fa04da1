#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// Changes of screen, their loading screens and the back stack.
void AddTransitions(FeatureRegistry& features);

}  // namespace velkor::ui
