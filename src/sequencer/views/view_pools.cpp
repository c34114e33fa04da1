/*
 * Keeps ready-made instances of templates and lends them out. Each pool has a home object in the
 * scene, under which its instances are created inactive, and two lists that a view moves between
 * as it is taken and returned. A pool must have been created by `CoCreatePool` before views are
 * requested. Searches that miss in a context's own pools go on to the global ones, so a view may
 * come from, and go back to, a pool of another `ViewPools`.
 */
#include "sequencer/views/view_pools.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/templates/templates.h"
#include "framework/context_view.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::sequencer {

using config::AssetData;

struct ViewPools::Pool {
  AssetData prefab;
  Shared<Template> original;
  bool autoExpand;
  Ref<GameObject> home;
  std::vector<Ref<GameObject>> free, taken;  // the next free one last
};

ViewPools::ViewPools(Scene& scene, config::IAssetBundleLoader& bundles, Dependencies services,
                     ContextDestroyedSignal& closing, GlobalViewPools* global)
    : scene_(scene), bundles_(bundles), services_(services), global_(global), closing_(closing.AddListener([this] {
        // The home may already have been destroyed along with the scene objects above it, hence
        // the check.
        for (const auto& pool : pools_) {
          if (pool->home) pool->home->Destroy();
        }
      })) {}
// Defined here, where `Pool` is complete, because the vector's unique pointers must be able to
// delete it.
ViewPools::~ViewPools() = default;

Task<> ViewPools::CoCreatePool(AssetData prefab, int size, bool autoExpand) {
  Shared<Template> original = co_await bundles_.GetAssetFromBundle<Template>(prefab);
  // Checked after the wait, since another call may have created the same pool in the meantime.
  // Only the own pools count: a global pool for the same prefab doesn't prevent one here.
  if (!original || FindOwn(prefab)) co_return;
  const ContextView* root = services_.TryGet<ContextView>();
  // Made before the pool, as its name is built from `prefab`, which is moved away below. Without a
  // `ContextView` it gets no parent.
  GameObject& home = scene_.Create(fmt::format("Pool: {}/{}", prefab.bundle, prefab.asset),
                                   root ? &root->Object() : nullptr, &services_.Container());
  Pool& pool = *pools_.emplace_back(new Pool{std::move(prefab), std::move(original), autoExpand, home, {}, {}});
  for (int i = 0; i < size; ++i) pool.free.emplace_back(MakeView(pool));
}

GameObject& ViewPools::MakeView(Pool& pool) {
  GameObject& view = scene_.InstantiateInactive(*pool.original, pool.home.Get(), &services_.Container());
  view.SetActive(false);
  return view;
}

ViewPools::Pool* ViewPools::FindOwn(const AssetData& prefab) const {
  const auto found = std::ranges::find(pools_, prefab, [](const auto& pool) { return pool->prefab; });
  return found == pools_.end() ? nullptr : found->get();
}

ViewPools::Pool* ViewPools::Find(const AssetData& prefab) const {
  Pool* own = FindOwn(prefab);
  return own || !global_ ? own : global_->Find(prefab);
}

// Looks at taken views only, so returning the same view twice fails the second time.
ViewPools::Pool* ViewPools::FindTaken(const GameObject& view) const {
  const auto found = std::ranges::find_if(pools_, [&view](const auto& pool) {
    return std::ranges::find(pool->taken, &view, &Ref<GameObject>::Get) != pool->taken.end();
  });
  if (found != pools_.end()) return found->get();
  return global_ ? global_->FindTaken(view) : nullptr;
}

GameObject& ViewPools::GetPooledView(const AssetData& prefab) {
  Pool* pool = Find(prefab);
  if (!pool) {
    throw std::invalid_argument(
        fmt::format("Could not find pooled view with bundle '{}' and path '{}'.", prefab.bundle, prefab.asset));
  }
  const auto isGone = [](const Ref<GameObject>& view) { return !view; };
  // Must come before the check for an empty list: a destroyed instance would otherwise count as
  // free and be dereferenced below.
  std::erase_if(pool->free, isGone);
  std::erase_if(pool->taken, isGone);
  if (pool->free.empty()) {
    // A fixed pool is exhausted once all its views are out. Having been created with size 2, it
    // throws at the third request unless one was returned or `autoExpand` is set.
    if (!pool->autoExpand) throw std::logic_error("Cannot get pooled object if pool is empty.");
    pool->free.emplace_back(MakeView(*pool));
  }
  GameObject& view = *pool->free.back();
  pool->free.pop_back();
  pool->taken.emplace_back(view);
  view.SetActive(true);
  return view;
}

void ViewPools::ReturnPooledView(GameObject& view) {
  Pool* pool = FindTaken(view);
  if (!pool) {
    throw std::invalid_argument(
        fmt::format("Could not return GameObject '{}' because it is not a pooled view.", view.Name()));
  }
  std::erase(pool->taken, Ref(view));
  view.SetActive(false);
  // The borrower may have moved the view elsewhere, so it is put back under its home.
  view.SetParent(pool->home.Get());
  // Added at the end, where `GetPooledView` takes from, so the view returned last is handed out
  // first.
  pool->free.emplace_back(view);
}

}  // namespace velkor::sequencer
