#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// What builds cards, dialogs, widgets and pages from documents.
void AddElements(FeatureRegistry& features);

}  // namespace velkor::ui
