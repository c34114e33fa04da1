/*
 * Lays a list of named values over the materials of renderers by way of overrides, without
 * changing the materials. OnUpdate collects the renderers again when the object's children have
 * changed; otherwise it refreshes only in the EveryFrame mode. SetAlpha and SetColor change just
 * the stored list, so their effect shows after the next Refresh.
 */
#include "sequencer/actions/material_override_controller.h"

#include "base/log/log.h"
#include "engine/draw/renderer.h"
#include "engine/templates/fields.h"

namespace velkor::sequencer {

void Describe(Fields& f, MaterialOverrideProperty& p) {
  f("Name", p.name)("Type", p.type)("FloatValue", p.floatValue)("ColorValue", p.colorValue);
}

void Describe(Fields& f, MaterialOverrideController& c) {
  f("Properties", c.properties_)("RefreshMode", c.refreshMode_);
  f("DefaultColorPropertyName", c.defaultColorPropertyName_)("HasChildren", c.hasChildren_);
  f.Message("Refresh", &MaterialOverrideController::Refresh);
}

// Goes by the name alone and takes the first match. The pointer leads into properties_ and holds
// only until that list changes.
const MaterialOverrideProperty* MaterialOverrideController::FindColor() const {
  const auto found = std::ranges::find(properties_, defaultColorPropertyName_, &MaterialOverrideProperty::name);
  return found == properties_.end() ? nullptr : &*found;
}

float MaterialOverrideController::Alpha() const { return FindColor() ? FindColor()->colorValue.a : 0; }
Color MaterialOverrideController::GetColor() const { return FindColor() ? FindColor()->colorValue : Color(); }

// Changes all properties with the default name, while Alpha reads the first. Without such a
// property, nothing happens and Alpha stays 0.
void MaterialOverrideController::SetAlpha(float alpha) {
  for (MaterialOverrideProperty& property : properties_) {
    if (property.name == defaultColorPropertyName_) property.colorValue.a = alpha;
  }
}

void MaterialOverrideController::SetColor(Color color) {
  for (MaterialOverrideProperty& property : properties_) {
    if (property.name == defaultColorPropertyName_) property.colorValue = color;
  }
}

void MaterialOverrideController::OnUpdate() {
  // Compares the direct children in order, so a mere change of order also collects anew.
  if (!std::ranges::equal(children_, Object().Children())) {
    CollectAndRefresh();
  } else if (refreshMode_ == MaterialOverrideRefreshMode::EveryFrame) {
    Refresh();
  }
}

void MaterialOverrideController::OnDisabled() {
  for (const Ref<Renderer>& renderer : renderers_) {
    if (renderer) renderer->SetOverrides({});
  }
}

void MaterialOverrideController::CollectAndRefresh() {
  CollectRenderers();
  Refresh();
}

void MaterialOverrideController::CollectRenderers() {
  constexpr size_t kManyRenderers = 10;
  // Must precede the early return below, or OnUpdate would see a difference and collect again on
  // each frame.
  children_.assign(Object().Children().begin(), Object().Children().end());
  renderers_.clear();
  if (!hasChildren_) {
    // The object may have no renderer; the entry is then empty, and the loops over renderers_ pass
    // over it.
    renderers_.emplace_back(GetComponent<Renderer>());
    return;
  }
  for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>()) renderers_.emplace_back(renderer);
  // Ten renderers still pass without a warning; eleven cause one.
  if (renderers_.size() > kManyRenderers && refreshMode_ == MaterialOverrideRefreshMode::EveryFrame) {
    Logger::Get("ENGINE").Warn("Update material for too many Renderers everyframe may be slow!");
  }
}

void MaterialOverrideController::Refresh() {
  if (properties_.empty()) return;
  for (const Ref<Renderer>& renderer : renderers_) {
    if (renderer) Override(*renderer);
  }
}

void MaterialOverrideController::Override(Renderer& renderer) const {
  // Used for a renderer without a shared material, so that the test for property names below has
  // something to ask.
  static const Material plain;
  const Material& material = renderer.SharedMaterial() ? *renderer.SharedMaterial() : plain;
  // Starts from the overrides already in place, so values under names that the list lacks are
  // kept.
  MaterialValues values = renderer.Overrides() ? *renderer.Overrides() : MaterialValues();
  for (const MaterialOverrideProperty& property : properties_) {
    // Names unknown to the material are skipped, so one list can serve renderers with different
    // materials.
    if (!material.Has(property.name)) continue;
    if (property.type == PropType::Color) {
      values.Set(property.name, property.colorValue);
    } else if (property.type == PropType::Float || property.type == PropType::Range) {
      values.Set(property.name, property.floatValue);
    } else {
      Logger::Get("ENGINE").Warn("Material property type {} not support yet.", EnumName(property.type));
    }
  }
  renderer.SetOverrides(std::move(values));
}

}  // namespace velkor::sequencer
