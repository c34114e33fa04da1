/*
 * Loads an element's documents, creates its view and context, and runs its build.
 * ElementFactory::CoLoad fills an ElementBindingInfo, Create turns that into an Element that isn't
 * started, and Start or CoBuild sets the build going. The outcome travels through the context's
 * InitializedSignal, on which CoBuild waits and from which IsReady reads. All failures in CoRun
 * end the same way, with a report of false and the destruction of the object.
 */
#include "ui/elements/element.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "framework/feature_registry.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element_config.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/initialized_signal.h"
#include "ui/elements/pageable_controller.h"
#include "ui/elements/params/lunet_event_params_factory.h"

namespace velkor::ui {
namespace {

class ElementBindingModule final : public ContextBindingModule {
 public:
  explicit ElementBindingModule(const ElementBindingInfo& info) : config_(info.config), model_(info.model) {}

 private:
  void OnBind() override {
    BindSource(config_);
    BindSource(model_);
    Bind<PageableController>().ToSelf();
    // Replaces the factory bound so far, so that whatever asks for common event parameters in this
    // context gets the Lunet ones.
    Rebind<sequencer::ICommonEventParamsFactory>().To<LunetEventParamsFactory>();
  }

  void OnPostBind() override {
    if (model_ && model_->variables) {
      GetInstance<sequencer::ElementModelVariableReplacer>().SetVariables({model_, &*model_->variables});
    }
    GetInstance<ContextConfigs>().SetConfig(config_);
  }

  template <class T>
  void BindSource(const std::shared_ptr<const T>& value) {
    // The source is bound even when there is no value, so an element without a model still
    // resolves ISource and finds it unset.
    auto source = std::make_unique<Source<T>>();
    if (value) source->Set(value);
    Bind<ISource<T>>().To(std::move(source));
  }

  std::shared_ptr<const ElementConfig> config_;
  std::shared_ptr<const ElementModelConfig> model_;
};

}  // namespace

void Element::Start() {
  // The flag is set before the build begins, because the build can run within this call and may
  // come back here.
  if (std::exchange(isStarted_, true)) return;
  context_->Runner().Start(CoRun());
}

Task<> Element::CoRun() {
  bool success = false;
  try {
    // These modules have to be in place before the context starts, as it takes no more afterwards.
    contexts_->AddNamedModules(*context_, info_.action.bindingModules);
    context_->Start();
    // Starting the context or loading the scripts can close the element, so it is checked again
    // before each further step.
    if (IsAlive()) co_await sequencer::CoLoadLuaScripts(*context_, info_.action.actionId, info_.config->luaScriptIds);
    success = IsAlive() && co_await context_->Get<ContextBuilder>().CoBuild(info_.priority);
  } catch (...) {
    Logger::Get("LUNET").Error(std::current_exception(), "Could not start the element '{}'.", info_.action.actionId);
  }
  if (success) co_return;
  initialized_->Report(false);
  Object().Destroy();
}

Task<bool> Element::CoBuild() {
  Start();
  co_return co_await initialized_->CoWait();
}

// False both before the report and after a failed build.
bool Element::IsReady() const { return initialized_->Outcome().value_or(false); }

TaskHandle Element::Intro() { return isStarted_ ? context_->Get<ElementEventExecutor>().Intro() : TaskHandle(); }
TaskHandle Element::Outro() { return isStarted_ ? context_->Get<ElementEventExecutor>().Outro() : TaskHandle(); }
TaskHandle Element::Resume() { return isStarted_ ? context_->Get<ElementEventExecutor>().Resume() : TaskHandle(); }

std::vector<std::string> Element::GetBundleDependencies() const {
  std::vector<std::string> bundles;
  for (const Element* element : Object().GetComponentsInChildren<Element>()) {
    // Elements that haven't started are left out, and a bundle that several elements need is
    // listed once.
    if (element->isStarted_) AddRangeDistinct(bundles, element->context_->Get<ContextConfigs>().GetRequiredBundles());
  }
  return bundles;
}

Task<ElementBindingInfo> ElementFactory::CoLoad(sequencer::EventAction action) {
  ElementBindingInfo info{co_await loader_.GetYendraConfig<ElementConfig>(action.actionId)};
  if (info.config && !action.modelId.empty()) {
    info.model = co_await loader_.GetYendraConfig<ElementModelConfig>(action.modelId);
  }
  // Moved only now, since both loads above read its ids.
  info.action = std::move(action);
  co_return info;
}

Element& ElementFactory::Create(ElementBindingInfo info, std::string name, GameObject* parent) {
  if (!info.config) throw std::invalid_argument(fmt::format("The element '{}' has no document.", name));
  const ViewPlacement placement = info.config->usesAnchors ? ViewPlacement::Anchored : ViewPlacement::Child;
  ContextView& view = contexts_.Create(std::move(name), parent, placement, info.action);
  Context& context = view.GetContext();
  // The module copies the two document pointers, so info must still be whole here; it is moved
  // into the element further down.
  context.AddModule<ElementBindingModule>(info);
  for (const auto add : features_.Table<ContextModules>().ofElements) add(context);

  auto& element = view.Object().AddComponent<Element>();
  element.info_ = std::move(info);
  element.context_ = &context;
  element.contexts_ = &contexts_;
  // Fetched before the start, so that callers can listen before anything is built.
  element.initialized_ = &context.Get<InitializedSignal>();
  return element;
}

}  // namespace velkor::ui
