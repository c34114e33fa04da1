#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "engine/scene/game_object.h"
#include "framework/i_loadable.h"
#include "ui/forward.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::ui {

struct EffectsMetaConfig;

/// One use of a pooled effect. Destroying this returns the object to its pool.
struct PooledEffect {
  Ref<GameObject> object;
  double lifeTime = 0;  // in seconds, as the document gives it
  Subscription use;
};

/// Shows the pooled effects that the document "EffectsMeta" lists. A missing effect is logged and skipped.
class SmallEffectsController final : public ILoadable {
 public:
  INJECT(SmallEffectsController(CoroutineRunner& runner, EventManager& events, Scene& scene,
                                config::ConfigsMap& configs, config::IAssetBundleLoader& bundles,
                                sequencer::GlobalViewPools& pools, CameraManager& cameras, Named<Logger, "VIEW"> log));

  Task<> CoLoad() override;
  /// Starts creating the pools. Each new screen tries again with those that couldn't be loaded.
  void PostLoad() override;

  std::optional<PooledEffect> Spawn(std::string_view effectKey, Vector3 position);
  /// For `seconds` of game time, or else for the effect's lifetime.
  void Play(std::string_view effectKey, Vector3 position, std::optional<double> seconds = {});

  /// A sparkle under the finger, unless there are several fingers.
  void CreateTapEffects();
  void CreateTapEffectAtPosition(Vector3 position, RenderLayer layer);
  /// Not pooled: the instance lasts as long as its parent.
  TaskHandle CreateAndAttachEffects(config::AssetData effect, GameObject& parent, Vector3 offset = {});

 private:
  Task<> CoAttach(config::AssetData effect, Ref<GameObject> parent, Vector3 offset);

  Scene& scene_;
  config::ConfigsMap& configs_;
  config::IAssetBundleLoader& bundles_;
  sequencer::GlobalViewPools& pools_;
  CameraManager& cameras_;
  Logger& log_;
  std::shared_ptr<const EffectsMetaConfig> effects_;
  TaskScope tasks_;
  Subscription newScreens_;
};

}  // namespace velkor::ui
