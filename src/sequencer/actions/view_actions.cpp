#include "config/asset_bundle_loader.h"
#include "engine/fields.h"
#include "engine/templates.h"
#include "sequencer/action_map.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/i_view_container.h"
#include "sequencer/param_values.h"
#include "sequencer/view_pools.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::sequencer {

namespace {

struct CreateViewParams {
  std::string gameObjectName;
  std::optional<config::AssetData> prefab;
  TargetGameObject parent;
  Vector3 offset, scale{1, 1, 1}, rotation;
  std::optional<float> alpha;
  bool ignoreActionIfExists = false;
};
void Describe(Fields& f, CreateViewParams& p) {
  f("GameObjectName", p.gameObjectName)("Prefab", p.prefab)("Parent", p.parent);
  f("Offset", p.offset)("Scale", p.scale)("Rotation", p.rotation)("Alpha", p.alpha);
  f("IgnoreActionIfExists", p.ignoreActionIfExists);
}

/// Whether there is such a view already, and that is fine.
bool Exists(const CreateViewParams& p) {
  const auto children = p.parent.Get().Children();
  if (std::ranges::find(children, p.gameObjectName, &GameObject::Name) == children.end()) return false;
  if (p.ignoreActionIfExists) return true;
  throw InvalidMethodParamsException(fmt::format("ViewObject already exists with name '{}'", p.gameObjectName));
}

void Place(GameObject& view, const CreateViewParams& p) {
  view.SetName(p.gameObjectName);
  view.SetParent(&p.parent.Get());
  view.SetLocalPosition(p.offset);
  view.SetLocalScale(p.scale);
  view.SetLocalRotation(p.rotation);
  if (p.alpha) SetOpacity(view, *p.alpha);
}

// Both are done at once when the device has the bundle.

Task<> CoCreateView(IViewContainer& views, config::IAssetBundleLoader& bundles, CreateViewParams p) {
  if (Exists(p)) co_return;
  if (!p.prefab) co_return Place(views.InstantiateEmptyWithName(p.gameObjectName, p.parent.Get()), p);
  const Shared<Template> prefab = co_await bundles.GetAssetFromBundle<Template>(*p.prefab);
  if (!prefab) {
    throw InvalidMethodParamsException(
        fmt::format("Could not load Bundle {} with Asset {}.", p.prefab->bundle, p.prefab->asset));
  }
  if (!Exists(p)) Place(views.InstantiatePrefab(*prefab, p.parent.Get()), p);
}

Task<> CoCreatePooledView(ViewPools& pools, CreateViewParams p) {
  if (Exists(p)) co_return;
  if (!p.prefab) throw InvalidMethodParamsException("Cannot create pooled view with null prefab.");
  if (!pools.HasPool(*p.prefab)) {
    co_await pools.CoCreatePool(*p.prefab, 0, true);
    if (Exists(p)) co_return;
  }
  Place(pools.GetPooledView(*p.prefab), p);
}

struct CloneViewParams : TargetsParams {
  std::string gameObjectName;
  TargetGameObject parent;
};
void Describe(Fields& f, CloneViewParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("GameObjectName", p.gameObjectName)("Parent", p.parent);
}

/// Each copy stands where its original does.
void CloneView(IViewContainer& views, const CloneViewParams& p) {
  for (const TargetGameObject& target : p.targets) {
    const GameObject& original = target.Get();
    GameObject& copy = views.InstantiatePrefab(original, p.parent.Get());
    copy.SetName(p.gameObjectName);
    copy.SetLocalScale(original.WorldScale());
    copy.SetPosition(original.Position());
    copy.SetTurn(original.Turn());
  }
}

std::vector<GameObject*> ChildrenOf(const GameObject& object) {
  return {object.Children().begin(), object.Children().end()};
}

void RemoveView(IViewContainer& views, ViewPools& pools, const TargetsParams& p) {
  for (const TargetGameObject& target : p.targets) {
    GameObject& view = target.Get();
    for (GameObject* child : ChildrenOf(view)) {
      if (pools.IsPooledView(*child)) pools.ReturnPooledView(*child);
    }
    pools.IsPooledView(view) ? pools.ReturnPooledView(view) : views.RemoveView(view);
  }
}

void RemoveChildren(const TargetsParams& p) {
  for (const TargetGameObject& target : p.targets) {
    for (GameObject* child : ChildrenOf(target.Get())) child->Destroy();
  }
}

struct SetActiveParams : TargetsParams {
  bool active = false;
};
void Describe(Fields& f, SetActiveParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Active", p.active);
}

struct SetParentParams : TargetsParams {
  TargetGameObject parent;
};
void Describe(Fields& f, SetParentParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Parent", p.parent);
}

}  // namespace

void AddViewActions(EventSequencerActionMap& actions) {
  actions.AddCoroutine("CreateView", &CoCreateView);
  actions.AddCoroutine("CreatePooledView", &CoCreatePooledView);
  actions.AddInstant("CloneView", &CloneView);
  actions.AddInstant("RemoveView", &RemoveView);
  actions.AddInstant("RemoveChildren", &RemoveChildren);
  actions.AddInstant("SetActive", [](const SetActiveParams& p) {
    for (const TargetGameObject& target : p.targets) target.Get().SetActive(p.active);
  });
  actions.AddInstant("SetParent", [](const SetParentParams& p) {
    for (const TargetGameObject& target : p.targets) target.Get().SetParent(&p.parent.Get());
  });
}

}  // namespace velkor::sequencer
