#pragma once

namespace velkor {

class Components;

/// Templates then know "Button", "Canvas", "InputText", "LayoutElement", "LinearLayout", "Rectangle", "Scroll",
/// "Toggle" and "ToggleGroup".
void AddInterfaceComponents(Components& components);

}  // namespace velkor
