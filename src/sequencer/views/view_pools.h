#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "engine/scene/ref.h"
#include "sequencer/forward.h"

#include <memory>
#include <vector>

namespace velkor::sequencer {

/// Instances of templates for reuse. The context's own pools are asked first, then the global ones. Instances that were
/// destroyed instead of returned are forgotten.
class ViewPools {
 public:
  using Dependencies = Uses<ContextView*>;

  /// The instances get these services, and are destroyed when the context closes.
  INJECT(ViewPools(Scene& scene, config::IAssetBundleLoader& bundles, Dependencies services,
                   ContextDestroyedSignal& closing, GlobalViewPools* global));
  ~ViewPools();

  /// With `size` instances; `autoExpand` makes more when they are used up. When the template can't be loaded there is
  /// no pool afterwards.
  Task<> CoCreatePool(config::AssetData prefab, int size, bool autoExpand);
  bool HasPool(const config::AssetData& prefab) const { return Find(prefab); }

  /// An active instance, still below the pool's object. Throws when there is no pool, or when it is used up.
  GameObject& GetPooledView(const config::AssetData& prefab);
  /// Whether a pool has handed it out.
  bool IsPooledView(const GameObject& view) const { return FindTaken(view); }
  void ReturnPooledView(GameObject& view);

 private:
  struct Pool;
  Pool* FindOwn(const config::AssetData& prefab) const;
  Pool* Find(const config::AssetData& prefab) const;
  Pool* FindTaken(const GameObject& view) const;
  GameObject& MakeView(Pool& pool);

  Scene& scene_;
  config::IAssetBundleLoader& bundles_;
  Dependencies services_;
  const ViewPools* global_;
  std::vector<std::unique_ptr<Pool>> pools_;
  Subscription closing_;
};

/// The pools that all contexts share; they last as long as the program.
class GlobalViewPools final : public ViewPools {
 public:
  INJECT(GlobalViewPools(Scene& scene, config::IAssetBundleLoader& bundles, Dependencies services,
                         ContextDestroyedSignal& closing))
      : ViewPools(scene, bundles, services, closing, nullptr) {}
};

}  // namespace velkor::sequencer
