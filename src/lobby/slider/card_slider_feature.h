#pragma once

#include "lobby/forward.h"

namespace velkor::lobby {

/// The card-slider lobby, its cards, and the dialogs that show them.
void AddCardSlider(FeatureRegistry& features);

}  // namespace velkor::lobby
