/*
 * Maps the keys of element, root and model documents to the fields of their structs. A nested
 * struct is handled by its own Describe.
 */
#include "ui/elements/element_config.h"

#include "engine/templates/fields.h"

namespace velkor::ui {

void Describe(Fields& f, ProgressiveDataInfo& i) { f("ProgressiveGameId", i.progressiveGameId); }

void Describe(Fields& f, ElementDataInfo& i) {
  f("ProgressiveData", i.progressiveData)("InitParamsCreator", i.initParamsCreator);
}

void Describe(Fields& f, ElementConfig& c) {
  // The inherited fields go through the same Fields object, so they stand beside the element's own
  // keys in one flat document.
  Describe(f, static_cast<sequencer::OmbrConfig&>(c));
  f("UsesAnchors", c.usesAnchors)("ElementData", c.elementData);
  f("PurchasePackageDecorations", c.purchasePackageDecorations);
}

void Describe(Fields& f, ElementRootConfig& c) {
  f("Element", c.element)("Anchor", c.anchor)("Active", c.active)("GameObjectName", c.gameObjectName);
  f("Offset", c.offset)("Rotation", c.rotation)("Scale", c.scale);
}

void Describe(Fields& f, ElementModelConfig& c) { f("Variables", c.variables); }

}  // namespace velkor::ui
