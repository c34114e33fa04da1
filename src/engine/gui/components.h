#pragma once

#include "engine/forward.h"

namespace velkor {

/// Templates then know "Button", "Canvas", "InputText", "LayoutElement", "LinearLayout", "Rectangle", "Scroll",
/// "Toggle" and "ToggleGroup".
void AddGuiComponents(Components& components);

}  // namespace velkor
