/*
 * Lends out pooled effect objects for a limited time. `CoLoad` fetches the list of effects,
 * `PostLoad` creates a pool for each listed prefab that has none, and `Spawn` takes an object from
 * its pool. The resulting `PooledEffect` is moved into a waiting task, and the object goes back
 * when that task lets go of it. Until the list has loaded, `PostLoad` does nothing and `Spawn`
 * yields nothing. Attached effects bypass the pools.
 */
#include "ui/effects/small_effects_controller.h"

#include "base/log/log.h"
#include "config/configs_map.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/animation/particle_system.h"
#include "engine/input/input.h"
#include "engine/templates/templates.h"
#include "framework/event_manager.h"
#include "sequencer/views/view_pools.h"
#include "ui/effects/effects_meta_config.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {
namespace {

constexpr std::string_view kTapEffect = "UnderFingerSparkle";
constexpr int kTapSparks = 20;

// The unnamed parameter is the point: the task owns the effect while it waits, and its end
// destroys the effect and so returns the object.
Task<> CoKeep(PooledEffect, double seconds) { co_await Seconds(seconds); }

Task<> CoKeepInRealTime(PooledEffect effect) { co_await RealSeconds(effect.lifeTime); }

}  // namespace

// `newScreens_` is declared after `tasks_` and therefore destroyed before it, so the listener
// can't start a task in a scope that is gone.
SmallEffectsController::SmallEffectsController(CoroutineRunner& runner, EventManager& events, Scene& scene,
                                               config::ConfigsMap& configs, config::IAssetBundleLoader& bundles,
                                               sequencer::GlobalViewPools& pools, CameraManager& cameras,
                                               Named<Logger, "VIEW"> log)
    : scene_(scene),
      configs_(configs),
      bundles_(bundles),
      pools_(pools),
      cameras_(cameras),
      log_(log),
      tasks_(runner),
      newScreens_(events.subViewLoadSignal.AddListener([this] { PostLoad(); })) {}

Task<> SmallEffectsController::CoLoad() {
  effects_ = co_await configs_.GetYendraConfig<EffectsMetaConfig>(config::ConfigKeys::EffectsMeta);
}

void SmallEffectsController::PostLoad() {
  if (!effects_) return;
  for (const auto& [key, item] : effects_->effectItemConfigs) {
    // Runs again for each new screen, so prefabs that already have a pool are passed over.
    if (!pools_.HasPool(item.prefab)) tasks_.Start(pools_.CoCreatePool(item.prefab, item.poolSize, true));
  }
}

std::optional<PooledEffect> SmallEffectsController::Spawn(std::string_view effectKey, Vector3 position) {
  // Null both for an unknown key and while the list hasn't loaded.
  const EffectItemConfig* item = effects_ ? effects_->effectItemConfigs.Find(effectKey) : nullptr;
  if (!item || !pools_.HasPool(item->prefab)) {
    log_.Warn("The effect '{}' {}.", effectKey, item ? "has no pool yet" : "is not in the document \"EffectsMeta\"");
    return std::nullopt;
  }
  const Ref<GameObject> object = pools_.GetPooledView(item->prefab);
  object->SetPosition(position);
  // The document counts in milliseconds: 1500 becomes 1.5 seconds. The object is checked again on
  // return because it may have been destroyed while on loan.
  return PooledEffect{object, item->lifeTime / 1000.0, Subscription([this, object] {
                        if (object) pools_.ReturnPooledView(*object);
                      })};
}

void SmallEffectsController::Play(std::string_view effectKey, Vector3 position, std::optional<double> seconds) {
  std::optional<PooledEffect> effect = Spawn(effectKey, position);
  if (!effect) return;
  // Read before the effect moves into the task. An explicit 0 counts as a duration and doesn't
  // fall back to the lifetime.
  const double duration = seconds.value_or(effect->lifeTime);
  tasks_.Start(CoKeep(*std::move(effect), duration));
}

void SmallEffectsController::CreateTapEffects() {
  const std::span<const Touch> touches = scene_.System<Input>().Touches();
  // Also leaves when there is no touch, which `front` below relies on.
  if (touches.size() != 1) return;
  const Vector3 point =
      cameras_.MainCamera().ScreenToWorld({touches.front().position.x, touches.front().position.y, 0});
  // Drops the depth that the camera gives, so that the sparkle lies in the plane at 0.
  CreateTapEffectAtPosition({point.x, point.y, 0}, RenderLayer::DialogEffects);
}

void SmallEffectsController::CreateTapEffectAtPosition(Vector3 position, RenderLayer layer) {
  if (!effects_) return log_.Info("_effectsMetaConfig is null in coCreateTouchEffect.");
  // Catches just the missing pool, with a message of its own. An effect that isn't listed passes
  // through to `Spawn`, which logs it.
  if (const EffectItemConfig* item = effects_->effectItemConfigs.Find(kTapEffect);
      item && !pools_.HasPool(item->prefab)) {
    return log_.Warn("Calling not existing pool in coCreateTouchEffect : UnderFingerSparkle prefab.");
  }
  std::optional<PooledEffect> effect = Spawn(kTapEffect, position);
  if (!effect) return;
  GameObject& object = *effect->object;
  object.SetLayerRecursively(layer);
  if (auto* flash = object.GetComponent<ParticleSystem>()) {
    // Emits by hand: one flash from the object itself and the sparks from its first child. Without
    // a particle system on the object, the child isn't asked either.
    flash->Emit(1);
    auto* sparks = object.Children().empty() ? nullptr : object.Children().front()->GetComponent<ParticleSystem>();
    if (sparks) sparks->Emit(kTapSparks);
  }
  // Waits in real time, so the sparkle goes back to its pool even while game time is stopped.
  tasks_.Start(CoKeepInRealTime(*std::move(effect)));
}

TaskHandle SmallEffectsController::CreateAndAttachEffects(config::AssetData effect, GameObject& parent,
                                                          Vector3 offset) {
  // The parent is passed on as a `Ref`, since it may be destroyed while the asset loads.
  return tasks_.Start(CoAttach(std::move(effect), parent, offset));
}

Task<> SmallEffectsController::CoAttach(config::AssetData effect, Ref<GameObject> parent, Vector3 offset) {
  const Shared<Template> original = co_await bundles_.GetAssetFromBundle<Template>(effect);
  // Without an asset or a parent the task ends with no instance and no message. `original` holds
  // the template until the copy is made.
  if (original && parent) scene_.Instantiate(*original, parent.Get()).SetLocalPosition(offset);
}

}  // namespace velkor::ui
