#pragma once

#include "ui/forward.h"

namespace velkor::ui {

// Small components that only templates use. Each function registers those of the source file of its name.

void AddAnimatorBehaviours(Components& components);
void AddGridHighlight(Components& components);
void AddLayoutBehaviours(Components& components);
void AddPickerBehaviours(Components& components);
void AddRenderBehaviours(Components& components);
void AddScrollBehaviours(Components& components);
void AddSecretButton(Components& components);

}  // namespace velkor::ui
