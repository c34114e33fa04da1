#pragma once

#include "config/i_asset_bundle_loader.h"
#include "engine/scene/component.h"
#include "framework/context.h"
#include "sequencer/routing/event_action.h"
#include "ui/forward.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::ui {

struct ElementModelConfig;

/// What an element is built from.
struct ElementBindingInfo {
  std::shared_ptr<const ElementConfig> config;
  std::shared_ptr<const ElementModelConfig> model = {};
  /// What opened the element. Its `actionId` is the id of the document; it carries the init data and the names of
  /// further binding modules.
  sequencer::EventAction action = {};
  config::AssetBundleLoadPriority priority = config::AssetBundleLoadPriority::AdHoc;
};

/// A piece of screen built from an `ElementConfig`, with a context of its own that ends with the object:
///
///   Ref<Element> card = elements.Create({config, model, action}, "Card", &cell);
///   card->GetContext().AddModule<CardBindings>();
///   if (!co_await card->CoBuild()) co_return;
///   if (card) co_await card->Intro();
///
/// An element whose build fails destroys itself after the report. Besides what `ConfiguredContexts` lists, its context
/// binds `ISource<ElementConfig>`, `ISource<ElementModelConfig>` and a `PageableController`.
class Element final : public Component {
 public:
  /// Takes modules and value bindings until the start. What "Init" sequences need must be there by then: with
  /// everything cached, the whole build runs within `Start`.
  Context& GetContext() const { return *context_; }
  const ElementBindingInfo& Info() const { return info_; }

  /// Starts the context and the build, once. Never throws.
  void Start();
  /// Starts it if need be, and waits. False when the build failed or the element was closed meanwhile.
  Task<bool> CoBuild();
  InitializedSignal& Initialized() const { return *initialized_; }
  /// Whether it has been built with success.
  bool IsReady() const;

  // See `ElementEventExecutor`. They do nothing before the start.
  TaskHandle Intro();
  TaskHandle Outro();
  TaskHandle Resume();

  /// Of this element and the active elements inside it.
  std::vector<std::string> GetBundleDependencies() const;

 private:
  friend class ElementFactory;
  Task<> CoRun();

  ElementBindingInfo info_;
  Context* context_ = nullptr;
  ConfiguredContexts* contexts_ = nullptr;
  InitializedSignal* initialized_ = nullptr;
  bool isStarted_ = false;
};

/// Each context has its own; the elements that it creates close with that context.
class ElementFactory {
 public:
  INJECT(ElementFactory(ConfiguredContexts& contexts, FeatureRegistry& features, config::IYendraConfigLoader& loader))
      : contexts_(contexts), features_(features), loader_(loader) {}

  /// Loads the documents that the action's `actionId` and `modelId` name. `config` is null when that fails.
  Task<ElementBindingInfo> CoLoad(sequencer::EventAction action);
  /// Active and not started. Throws without a document.
  Element& Create(ElementBindingInfo info, std::string name, GameObject* parent);

 private:
  ConfiguredContexts& contexts_;
  FeatureRegistry& features_;
  config::IYendraConfigLoader& loader_;
};

}  // namespace velkor::ui
