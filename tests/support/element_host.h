#pragma once

#include "base/log/log.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "framework/context.h"
#include "startup/engine.h"
#include "startup/program.h"
#include "tests/support/given_configs.h"
#include "tests/support/recorded_events.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"
#include "ui/elements/element.h"
#include "ui/elements/element_config.h"

#include <memory>
#include <string>
#include <utility>

namespace velkor {

/// The client's root context without a boot and without a server, for building elements in tests, scenes and
/// benchmarks. Documents come from `configs`, assets from the engine's resources.
class ElementHost {
 public:
  /// `bind` may add and replace services of the root context.
  ElementHost(
      startup::Engine& engine, Workers& workers, TestModule::Bindings bind = [](TestModule&) {})
      : bundles_(engine.resources, Logger::Get("ASSETBUNDLES")),
        program_(engine, workers, {.profile = profile_.Path()}) {
    Root().AddModule<TestModule>([this](TestModule& module) {
      module.Rebind<config::IYendraConfigLoader>().To(configs).CrossContext();
      module.Rebind<config::IAssetBundleLoader>().To(bundles_).CrossContext();
      module.Rebind<analytics::IEventTracker>().To(events).CrossContext();
    });
    Root().AddModule<TestModule>(std::move(bind));
    program_.StartServices();
  }

  Context& Root() { return program_.Root(); }
  template <class T>
  T& Get() {
    return Root().Get<T>();
  }

  /// The element of the action's documents, not started. They must be in `configs`.
  ui::Element& Create(sequencer::EventAction action, GameObject* parent = nullptr) {
    const auto read = [this]<class T>(const std::string& id, std::shared_ptr<const T>& record) {
      if (!id.empty()) record = std::make_shared<T>(Read<T>(configs.documents.at(id)));
    };
    ui::ElementBindingInfo info{.config = nullptr, .action = action};
    read(action.actionId, info.config);
    read(action.modelId, info.model);
    return Get<ui::ElementFactory>().Create(std::move(info), action.actionId, parent);
  }

  config::GivenConfigs configs;
  analytics::RecordedEvents events;

 private:
  TemporaryFolder profile_;
  config::LocalAssetBundleLoader bundles_;
  startup::Program program_;
};

}  // namespace velkor
