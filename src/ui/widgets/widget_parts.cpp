/*
 * Small null-tolerant operations on the child objects of a widget, so that callers needn't check
 * whether a template has the part.
 */
#include "ui/widgets/widget_parts.h"

#include "config/texts/localized_text.h"
#include "engine/text/text.h"

namespace velkor::ui {

void FindPart(Ref<GameObject>& part, const GameObject& widget, std::string_view path) {
  if (!part) part = widget.Find(path);
}

void ShowPart(const Ref<GameObject>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}

void SetLocalX(GameObject* part, float x) {
  // Reads back the other two coordinates, so only x moves.
  if (part) part->SetLocalPosition({x, part->LocalPosition().y, part->LocalPosition().z});
}

void SetLocalY(GameObject* part, float y) {
  if (part) part->SetLocalPosition({part->LocalPosition().x, y, part->LocalPosition().z});
}

void SetLabelKey(GameObject* label, std::string_view key, std::vector<FormatArgument> arguments) {
  if (label) label->GetOrAddComponent<config::LocalizedText>().SetKey(std::string(key), std::move(arguments));
}

void SetLabelText(GameObject* label, std::string text) {
  if (!label) return;
  // The localized component is detached from its key before the text is written; otherwise it
  // could later put its own text over the fixed one.
  if (auto* localized = label->GetComponent<config::LocalizedText>()) localized->SetKey("", {});
  if (auto* shown = label->GetComponent<Text>()) shown->SetText(std::move(text));
}

}  // namespace velkor::ui
