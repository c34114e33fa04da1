#pragma once

#include "base/text/format.h"
#include "engine/scene/game_object.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

// Helpers for the child objects that widgets are made of. All accept a part that is missing.

/// Falls back to the child with that path when the template has set no part.
void FindPart(Ref<GameObject>& part, const GameObject& widget, std::string_view path);
void ShowPart(const Ref<GameObject>& part, bool isShown);
template <class T>
T* ComponentOf(const GameObject* part) {
  return part ? part->GetComponent<T>() : nullptr;
}
/// The component of the child with that path, or null.
template <class T>
T* FindComponent(const GameObject& widget, std::string_view path) {
  return ComponentOf<T>(widget.Find(path));
}

void SetLocalX(GameObject* part, float x);
void SetLocalY(GameObject* part, float y);

/// Shows a localized text, which follows changes of the language.
void SetLabelKey(GameObject* label, std::string_view key, std::vector<FormatArgument> arguments = {});
/// Shows a fixed text, replacing a localized one.
void SetLabelText(GameObject* label, std::string text);

}  // namespace velkor::ui
