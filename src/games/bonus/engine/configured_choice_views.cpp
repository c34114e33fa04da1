/*
 * Builds the scene objects for one choice in sequence, first the root and then the children below
 * it, after copying the game's view settings into the sequencer's own type.
 */
#include "games/bonus/engine/configured_choice_views.h"

#include "engine/scene/game_object.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::bonus {

namespace {

sequencer::ViewConfig ToViewConfig(const games::ChildViewConfig& child) {
  sequencer::ViewConfig view;
  view.gameObjectName = child.gameObjectName;
  view.instantiatableId = child.instantiatableId;
  view.active = child.active;
  view.offset = child.offset;
  view.rotation = child.rotation;
  view.scale = child.scale;
  view.sortingLayer = child.sortingLayer;
  view.color = child.color;
  return view;
}

}  // namespace

Task<GameObject*> CoBuildChoiceViews(ui::ConfigurableViewBuilder& builder, games::ChildViewConfig view,
                                     std::vector<games::ChildViewConfig> children, Ref<GameObject> parent) {
  const Ref<GameObject> root = co_await builder.CoBuildView(ToViewConfig(view), parent);
  for (const games::ChildViewConfig& child : children) {
    // Without a root the children are skipped. The test is repeated for each child because the
    // root could be destroyed while the previous build is awaited.
    if (root) co_await builder.CoBuildView(ToViewConfig(child), root);
  }
  co_return root.Get();
}

}  // namespace velkor::bonus
