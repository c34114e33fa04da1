/*
 * Gives the materials of all collected renderers the same alpha and leaves the rest of their
 * colour alone.
 */
#include "sequencer/actions/material_extract_module.h"

#include "engine/draw/renderer.h"

namespace velkor::sequencer {

void MaterialExtractModule::SetAlpha(float alpha) {
  alpha_ = alpha;
  // Searches again on each call until a renderer has been found.
  if (renderers_.empty()) {
    for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>(true)) renderers_.emplace_back(renderer);
  }
  for (const Ref<Renderer>& renderer : renderers_) {
    if (!renderer) continue;
    Material& material = renderer->OwnMaterial();
    Color color = material.GetColor();
    color.a = alpha;
    material.Set("_Color", color);
  }
}

}  // namespace velkor::sequencer
