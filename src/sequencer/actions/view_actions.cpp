/*
 * Creates, clones, removes and rearranges views in the scene. The two creating actions share their
 * parameters, the check for an existing name and the placing; they run at once if the prefab or
 * its pool is there and otherwise wait for it first. Removal has to tell pooled views from others,
 * since pooled ones go back to their pool.
 */
#include "config/i_asset_bundle_loader.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/cached_prefabs_model.h"
#include "sequencer/views/i_view_container.h"
#include "sequencer/views/view_pools.h"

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

/// Whether there is such a view already. Throws unless that is allowed.
bool Exists(const CreateViewParams& p) {
  const auto children = p.parent.Get().Children();
  // Compares only the direct children of the parent, so the same name may be used deeper down or
  // under another parent.
  if (std::ranges::find(children, p.gameObjectName, &GameObject::Name) == children.end()) return false;
  if (p.ignoreActionIfExists) return true;
  throw InvalidMethodParamsException(fmt::format("ViewObject already exists with name '{}'", p.gameObjectName));
}

void Place(GameObject& view, const CreateViewParams& p) {
  view.SetName(p.gameObjectName);
  // The parent comes first because the offset, scale and rotation that follow are relative to it.
  view.SetParent(&p.parent.Get());
  view.SetLocalPosition(p.offset);
  view.SetLocalScale(p.scale);
  view.SetLocalRotation(p.rotation);
  // Without an alpha the view keeps its own. With one, only what the view itself shows changes,
  // not its children.
  if (p.alpha) SetOpacity(view, *p.alpha);
}

class CreateViewAction final : public SequenceAction {
 public:
  INJECT(CreateViewAction(CreateViewParams params, IViewContainer& views, const CachedPrefabsModel& prefabs,
                          config::IAssetBundleLoader& bundles))
      : params_(std::move(params)), views_(views), prefabs_(prefabs), bundles_(bundles) {}

  // False only if a prefab is given that isn't cached yet. CoExecute relies on that when it reads
  // the prefab unchecked.
  bool IsInstant() const override { return !params_.prefab || prefabs_.GetPrefab(*params_.prefab); }
  void ExecuteInstant() override { Create(params_.prefab ? prefabs_.GetPrefab(*params_.prefab) : Shared<Template>()); }
  Task<> CoExecute() override {
    // Saves the loading if the view is there already. Create checks again, because another action
    // may have made a view of that name during the wait.
    if (Exists(params_)) co_return;
    const config::AssetData& asset = *params_.prefab;
    const Shared<Template> prefab = co_await bundles_.GetAssetFromBundle<Template>(asset);
    if (!prefab) {
      throw InvalidMethodParamsException(
          fmt::format("Could not load Bundle {} with Asset {}.", asset.bundle, asset.asset));
    }
    Create(prefab);
  }

 private:
  void Create(const Shared<Template>& prefab) {
    if (Exists(params_)) return;
    GameObject& parent = params_.parent.Get();
    // No prefab means an empty object with the name. This is why CoExecute throws on a failed load
    // instead of passing null on, which would leave an empty view behind.
    Place(prefab ? views_.InstantiatePrefab(*prefab, parent)
                 : views_.InstantiateEmptyWithName(params_.gameObjectName, parent),
          params_);
  }

  const CreateViewParams params_;
  IViewContainer& views_;
  const CachedPrefabsModel& prefabs_;
  config::IAssetBundleLoader& bundles_;
};

class CreatePooledViewAction final : public SequenceAction {
 public:
  INJECT(CreatePooledViewAction(CreateViewParams params, ViewPools& pools))
      : params_(std::move(params)), pools_(pools) {}

  // A missing prefab counts as instant, too, so it reaches the exception in ExecuteInstant and not
  // the dereference in CoExecute.
  bool IsInstant() const override { return !params_.prefab || pools_.HasPool(*params_.prefab); }
  void ExecuteInstant() override {
    if (Exists(params_)) return;
    if (!params_.prefab) throw InvalidMethodParamsException("Cannot create pooled view with null prefab.");
    Place(pools_.GetPooledView(*params_.prefab), params_);
  }
  Task<> CoExecute() override {
    if (Exists(params_)) co_return;
    co_await pools_.CoCreatePool(*params_.prefab, 0, true);
    // The pool exists by now, so this takes the same path as an instant run, including a second
    // check for the name after the wait.
    ExecuteInstant();
  }

 private:
  const CreateViewParams params_;
  ViewPools& pools_;
};

struct CloneViewParams : TargetsParams {
  std::string gameObjectName;
  TargetGameObject parent;
};
void Describe(Fields& f, CloneViewParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("GameObjectName", p.gameObjectName)("Parent", p.parent);
}

// Counts the object itself, so one without children gives 1.
int CountObjects(const GameObject& object) {
  int count = 1;
  for (const GameObject* child : object.Children()) count += CountObjects(*child);
  return count;
}

/// Each copy is where its original is.
void CloneView(IViewContainer& views, const CloneViewParams& p) {
  for (const TargetGameObject& target : p.targets) {
    const GameObject& original = target.Get();
    // A view that is cloned into itself doubles each time.
    constexpr int kMostObjects = 1000;
    // The limit applies to the original before it is copied. A single object cloned into itself
    // has 1024 objects after ten times, and the eleventh throws. Copies of earlier targets in the
    // list stay when a later one throws.
    if (CountObjects(original) > kMostObjects) throw InvalidMethodParamsException("The view is too large to clone.");
    GameObject& copy = views.InstantiatePrefab(original, p.parent.Get());
    copy.SetName(p.gameObjectName);
    copy.SetLocalScale(original.WorldScale());
    // Position and turn are set in world space, so the copy matches its original even under a
    // different parent.
    copy.SetPosition(original.Position());
    copy.SetTurn(original.Turn());
  }
}

std::vector<GameObject*> ChildrenOf(const GameObject& object) {
  // A copy of the list, so that callers can take children away from the object while they loop
  // over them.
  return {object.Children().begin(), object.Children().end()};
}

void RemoveView(IViewContainer& views, ViewPools& pools, const TargetsParams& p) {
  for (const TargetGameObject& target : p.targets) {
    GameObject& view = target.Get();
    // Pooled children go back before the view does, or they would be removed along with it. Only
    // direct children are looked at, not those further down.
    for (GameObject* child : ChildrenOf(view)) {
      if (pools.IsPooledView(*child)) pools.ReturnPooledView(*child);
    }
    // The view itself may be pooled as well, and then it is returned instead of removed.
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
  actions.Add<CreateViewAction>("CreateView");
  actions.Add<CreatePooledViewAction>("CreatePooledView");
  actions.AddInstant("CloneView", &CloneView);
  actions.AddInstant("RemoveView", &RemoveView);
  actions.AddInstant("RemoveChildren", &RemoveChildren);
  actions.AddInstant("SetActive", [](const SetActiveParams& p) {
    for (const TargetGameObject& target : p.targets) target.Get().SetActive(p.active);
  });
  // Changes nothing but the parent, unlike the placing of a new view, which also sets the offset,
  // scale and rotation.
  actions.AddInstant("SetParent", [](const SetParentParams& p) {
    for (const TargetGameObject& target : p.targets) target.Get().SetParent(&p.parent.Get());
  });
}

}  // namespace velkor::sequencer
