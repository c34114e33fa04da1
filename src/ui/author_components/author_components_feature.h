#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// Components for authors of content that no game needs yet.
void AddAuthorComponents(FeatureRegistry& features);

}  // namespace velkor::ui
