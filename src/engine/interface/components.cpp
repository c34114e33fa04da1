/*
 * Ties the classes of the interface to string names, in one call on the registry passed in.
 */
#include "engine/interface/components.h"

#include "engine/components.h"
#include "engine/interface/anchored_rectangle.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/input_text.h"
#include "engine/interface/linear_layout.h"
#include "engine/interface/scroll_rectangle.h"
#include "engine/interface/toggle.h"

namespace velkor {

void AddInterfaceComponents(Components& components) {
  components.Add<Button>("Button");
  components.Add<Canvas>("Canvas");
  components.Add<InputText>("InputText");
  components.Add<LayoutElement>("LayoutElement");
  components.Add<LinearLayout>("LinearLayout");
  // The name needn't match the class, here or for Scroll: renaming a class leaves templates valid,
  // changing its string doesn't.
  components.Add<AnchoredRectangle>("Rectangle");
  components.Add<ScrollRectangle>("Scroll");
  components.Add<Toggle>("Toggle");
  components.Add<ToggleGroup>("ToggleGroup");
}

}  // namespace velkor
