#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// The saga: its models, the map screen, and the challenges' widget and dialogs. Needs the quests.
void AddSaga(FeatureRegistry& features);

}  // namespace velkor::meta
