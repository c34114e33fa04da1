#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

/// Binds `ui::IFelganDialogDisplayer`.
void AddAwards(FeatureRegistry& features);

}  // namespace velkor::meta
