/*
 * Fills in the parts of a slider that aren't set yet from its named children, and logs those that
 * are missing.
 */
#include "ui/widgets/scrolling/slider_parts.h"

#include "base/log/static_logger.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void SliderParts::Find(const Component& slider) {
  FindPart(anchor, slider.Object(), "anchor");
  // The content is searched for below the anchor, so without an anchor only the anchor's error is
  // logged.
  if (anchor) FindPart(content, *anchor, "ui");
  if (!anchor) {
    QvLog::LogError(&slider, "Anchor child missing!");
  } else if (!content) {
    QvLog::LogError(&slider, "UI child of Anchor missing!");
  }
  // A collider that is already set needs no "collider" child.
  if (collider) return;
  const GameObject* child = slider.Object().Find("collider");
  if (!child) return QvLog::LogError(&slider, "Collider child missing!");
  collider = child->GetComponent<BoxCollider>();
  if (!collider) QvLog::LogError(&slider, "Collider child is missing BoxCollider component");
}

void Describe(Fields& f, SliderParts& parts) {
  f("SliderAnchor", parts.anchor)("SliderUI", parts.content)("SliderCollider", parts.collider);
}

}  // namespace velkor::ui
