/*
 * Declares the entry point that registers the UI with the feature registry.
 */
#pragma once

#include "ui/forward.h"

namespace velkor::ui {

void AddUi(FeatureRegistry& features);

}  // namespace velkor::ui
