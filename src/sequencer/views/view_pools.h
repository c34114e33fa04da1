#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "engine/scene/ref.h"

#include <memory>
#include <vector>

namespace velkor {
class ContextDestroyedSignal;
class GameObject;
class Scene;
class Template;
}  // namespace velkor
namespace velkor::config {
class IAssetBundleLoader;
}

namespace velkor::sequencer {

/// Copies of templates that are used again and again. Those that were destroyed instead of returned are forgotten.
class ViewPools {
 public:
  /// The copies get these services, and go when the context closes.
  INJECT(ViewPools(Scene& scene, config::IAssetBundleLoader& bundles, Services& services,
                   ContextDestroyedSignal& closing));
  ~ViewPools();

  /// With so many copies to begin with; `autoExpand` makes more when they are used up. Without the template there is no
  /// pool afterwards.
  Task<> CoCreatePool(config::AssetData prefab, int size, bool autoExpand);
  bool HasPool(const config::AssetData& prefab) const { return Find(prefab); }
  /// An active one, which stands where it was left. Throws when there is no pool, or when it is used up.
  GameObject& GetPooledView(const config::AssetData& prefab);
  bool IsPooledView(const GameObject& view) const { return FindTaken(view); }
  void ReturnPooledView(GameObject& view);

 private:
  struct Pool;
  const Pool* Find(const config::AssetData& prefab) const;
  Pool* FindTaken(const GameObject& view) const;
  GameObject& MakeView(Pool& pool);

  Scene& scene_;
  config::IAssetBundleLoader& bundles_;
  Services& services_;
  std::vector<std::unique_ptr<Pool>> pools_;
  Subscription closing_;
};

}  // namespace velkor::sequencer
