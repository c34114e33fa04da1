#pragma once

namespace velkor {

class Components;

/// Templates then know "Button", "Canvas", "InputText", "LayoutElement", "LinearLayout", "Rectangle", "Scroll",
/// "Toggle" and "ToggleGroup".
void AddGuiComponents(Components& components);

}  // namespace velkor
