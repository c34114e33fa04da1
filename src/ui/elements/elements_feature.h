#pragma once

#include "ui/forward.h"

namespace velkor::ui {

void AddElements(FeatureRegistry& features);

}  // namespace velkor::ui
