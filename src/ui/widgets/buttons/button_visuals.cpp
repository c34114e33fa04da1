/*
 * Completes a button's set of state visuals from its children and shows the one that the caller
 * picks.
 */
#include "ui/widgets/buttons/button_visuals.h"

#include "base/log/static_logger.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

bool ButtonVisuals::Find(const GameObject& button) {
  FindPart(up, button, "Up");
  FindPart(down, button, "Down");
  FindPart(disabled, button, "Disabled");
  // A disabled visual alone isn't enough, since it shows neither rest nor press.
  if (IsUsable()) return true;
  QvLog::LogError("Button named \"{}\" is lacking both a down and up state and isn't going to function correctly!",
                  button.Name());
  return false;
}

// Null hides the visuals, so callers choose a fallback themselves.
void ButtonVisuals::ShowOnly(const Ref<GameObject>& visual) const {
  for (const Ref<GameObject>& part : {up, down, disabled}) ShowPart(part, part == visual);
}

void Describe(Fields& f, ButtonVisuals& visuals) {
  f("UpVisual", visuals.up)("DownVisual", visuals.down)("DisabledVisual", visuals.disabled);
}

}  // namespace velkor::ui
