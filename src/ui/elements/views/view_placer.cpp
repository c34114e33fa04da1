/*
 * Finds a view's parent and applies its configuration, with the container of the context deciding
 * which steps run: anchoring for one kind, sorting layers for the other.
 */
#include "ui/elements/views/view_placer.h"

#include "engine/draw/sprite_renderer.h"
#include "framework/context_view.h"
#include "sequencer/ombr_config.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/views/view_container.h"

namespace velkor::ui {

GameObject* ViewPlacer::FindParent(const sequencer::ViewConfig& config) const {
  if (config.parent.empty()) return &root_.Object();
  return lookup_.GetByIdOrPath(config.parent);
}

void ViewPlacer::PlaceView(GameObject& view, const sequencer::ViewConfig& config) {
  if (children_) children_->AddView(view);
  // Only views directly below the root are anchored. The offset is set afterwards, so it counts
  // from the parent that the view has by then.
  if (anchored_ && view.Parent() == &root_.Object()) anchored_->AnchorGameObject(view, config.anchor);
  // The first view with an id keeps it; a later one with the same id is still placed, but isn't
  // registered.
  if (!config.id.empty() && !lookup_.GetById(config.id)) lookup_.AddById(config.id, view);

  if (!config.gameObjectName.empty()) view.SetName(config.gameObjectName);
  view.SetLocalPosition(config.offset);
  view.SetLocalRotation(config.rotation);
  view.SetLocalScale(config.scale);
  view.SetActive(config.active);

  if (children_ && config.sortingLayer) {
    for (Renderer* renderer : view.GetComponentsInChildren<Renderer>(true)) {
      renderer->SetSortingLayerName(config.sortingLayer->layer);
      renderer->SetSortingOrder(config.sortingLayer->index);
    }
  }
  if (config.color) {
    for (SpriteRenderer* sprite : view.GetComponentsInChildren<SpriteRenderer>()) sprite->SetColor(*config.color);
  }
}

}  // namespace velkor::ui
