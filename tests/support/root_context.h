/*
 * Puts together a started root context on a scene that the caller already has, for tests that need
 * the framework's services but not the whole program. The values are bound first, then the modules
 * that bring further services, and the start comes last. The scene, the resources, the audio and
 * the optional feature registry are the caller's own, while the other values are created here and
 * handed to the context.
 */
#pragma once

#include "base/log/log.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "engine/audio/audio.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "framework/context_view.h"
#include "framework/feature_registry.h"
#include "framework/framework_bindings.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/test_context.h"
#include "ui/ui_bindings.h"

#include <filesystem>
#include <memory>
#include <utility>

namespace velkor {

/// Gives the scene an object "RootContext" with the services of the framework and the user interface.
inline Context& StartRootContext(Scene& scene, Resources& resources, Audio& audio,
                                 FeatureRegistry* features = nullptr) {
  TaskLoop& tasks = scene.Frames().Tasks();
  Context& context = ContextView::Create(scene, "RootContext", nullptr, Context::Create(tasks)).GetContext();
  context.AddCrossContextValue(scene);
  context.AddCrossContextValue(resources);
  context.AddCrossContextValue(audio);
  // Without a registry, neither it nor its modules are bound here.
  if (features) {
    context.AddCrossContextValue(*features);
    context.AddCrossContextValue(features->Modules());
  }
  context.AddValueBinding<config::IAssetBundleLoader>(
      std::make_unique<config::LocalAssetBundleLoader>(resources, Logger::Get("ASSETBUNDLES")));
  context.AddValueBinding(std::make_unique<Device>(scene.Frames(), std::filesystem::temp_directory_path()));
  // `ConfigManager` is given a reference to the preferences, so they are created first. Moving the
  // pointer into the context afterwards leaves the object where it is, and the reference stays
  // valid.
  auto prefs = std::make_unique<PlayerPrefs>(tasks);
  context.AddValueBinding(std::make_unique<ConfigManager>("", *prefs));
  context.AddValueBinding(std::move(prefs));
  context.AddModule<FrameworkBindings>();
  context.AddModule<ui::UiBindings>();
  Start(context);
  return context;
}

}  // namespace velkor
