#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// Binds `ui::IFelganDialogDisplayer`.
void AddAwards(FeatureRegistry& features);

}  // namespace velkor::meta
