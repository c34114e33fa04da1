/*
 * Registers the GUI's component types under the names by which templates ask for them, so a type
 * added to the GUI needs a line here.
 */
#include "engine/gui/components.h"

#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/button.h"
#include "engine/gui/canvas.h"
#include "engine/gui/input_text.h"
#include "engine/gui/linear_layout.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/gui/toggle.h"
#include "engine/scene/components.h"

namespace velkor {

void AddGuiComponents(Components& components) {
  components.Add<Button>("Button");
  components.Add<Canvas>("Canvas");
  components.Add<InputText>("InputText");
  components.Add<LayoutElement>("LayoutElement");
  components.Add<LinearLayout>("LinearLayout");
  // Here and for "Scroll" the name is shorter than the class; templates depend on the string.
  components.Add<AnchoredRectangle>("Rectangle");
  components.Add<ScrollRectangle>("Scroll");
  components.Add<Toggle>("Toggle");
  components.Add<ToggleGroup>("ToggleGroup");
}

}  // namespace velkor
