/*
 * Registers actions that set the layer of objects and the sorting layer and order of renderers or
 * canvases. SetSortingLayer is a template that exists once for canvases and once for all other
 * renderers, and it leaves each matching component to Sort. The recursive variants go through
 * ForEachActive, so inactive objects below a target keep what they had.
 */
#include "engine/gui/canvas.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/active_tree.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

struct SetLayerParams : TargetsParams {
  RenderLayer layer = RenderLayer::Default;
};
void Describe(Fields& f, SetLayerParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Layer", p.layer);
}

void SetLayer(const SetLayerParams& p) {
  for (const TargetGameObject& target : p.targets) target.Get().SetLayer(p.layer);
}

struct SetSortingLayerParams : TargetsParams {
  std::string sortingLayer;
  // If left out, each renderer keeps its present order.
  std::optional<int> sortingOrder;
  bool isRecursive = false;
};
void Describe(Fields& f, SetSortingLayerParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("SortingLayer", p.sortingLayer)("SortingOrder", p.sortingOrder)("IsRecursive", p.isRecursive);
}

void Sort(Renderer& renderer, const SetSortingLayerParams& p) {
  renderer.SetSortingLayerName(p.sortingLayer);
  // Reading the name back shows whether the renderer accepted it. If not, this throws before the
  // order is changed, while components sorted earlier keep their new layer.
  if (renderer.SortingLayerName() != p.sortingLayer) {
    throw InvalidMethodParamsException(
        fmt::format("Could not execute SetSortingLayer because '{}' is not a Sorting Layer.", p.sortingLayer));
  }
  if (p.sortingOrder) renderer.SetSortingOrder(*p.sortingOrder);
}

/// Canvases have actions of their own.
template <bool kOfCanvases>
void SetSortingLayer(const SetSortingLayerParams& p) {
  for (const TargetGameObject& target : p.targets) {
    bool isFound = false;
    const auto sort = [&](const GameObject& object) {
      for (const auto& component : object.Components()) {
        auto* renderer = ComponentAs<Renderer>(*component);
        // Of the components that are renderers, this keeps just one kind. With kOfCanvases false,
        // a canvas gives true != false and is skipped, while another renderer gives false != false
        // and is sorted.
        if (!renderer || (ComponentAs<Canvas>(*component) != nullptr) != kOfCanvases) continue;
        isFound = true;
        Sort(*renderer, p);
      }
    };
    p.isRecursive ? ForEachActive(target.Get(), sort) : sort(target.Get());
    // One object without a match is an error, but a recursive search may find nothing.
    if (!isFound && !p.isRecursive) {
      throw InvalidMethodParamsException(
          fmt::format("'{}' has no {}.", target.Path(), kOfCanvases ? "canvas" : "renderer"));
    }
  }
}

template <bool kOfCanvases>
void SetSortingLayerRecursively(SetSortingLayerParams p) {
  // The parameters are taken by value, so the flag is set on a copy and overrides whatever the
  // data said.
  p.isRecursive = true;
  SetSortingLayer<kOfCanvases>(p);
}

}  // namespace

void AddLayerActions(EventSequencerActionMap& actions) {
  actions.AddInstant("SetLayer", &SetLayer);
  actions.AddInstant("SetLayerRecursively", [](const SetLayerParams& p) {
    const auto set = [&p](GameObject& object) { object.SetLayer(p.layer); };
    for (const TargetGameObject& target : p.targets) ForEachActive(target.Get(), set);
  });
  actions.AddInstant("SetSortingLayer", &SetSortingLayer<false>);
  actions.AddInstant("SetSortingLayerRecursively", &SetSortingLayerRecursively<false>);
  actions.AddInstant("SetCanvasSortingLayer", &SetSortingLayer<true>);
  actions.AddInstant("SetCanvasSortingLayerRecursively", &SetSortingLayerRecursively<true>);
}

}  // namespace velkor::sequencer
