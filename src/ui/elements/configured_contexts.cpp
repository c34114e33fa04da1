/*
 * Assembles the contexts that are built from documents. Create makes a view with a fresh child
 * context and adds the modules to it: the sequencer's first, then the module below, then those
 * that features registered for all contexts. The order matters because later modules may replace
 * bindings of earlier ones. The caller can add more modules, by name through AddNamedModules, and
 * then starts the context itself.
 */
#include "ui/elements/configured_contexts.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "framework/no_post_binder.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/init_data.h"
#include "sequencer/sequencer_bindings.h"
#include "sequencer/views/child_view_container.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/elements/cheat_system.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/initialized_signal.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/elements/views/configurable_view_builder.h"
#include "ui/elements/views/view_container.h"
#include "ui/elements/views/view_instantiator_map.h"
#include "ui/elements/views/view_placer.h"

namespace velkor::ui {
namespace {

using sequencer::EventAction;
using sequencer::InitData;

class OmbrantBindingModule final : public ContextBindingModule {
 public:
  OmbrantBindingModule(ViewPlacement placement, EventAction action)
      : placement_(placement), action_(std::move(action)) {}

 private:
  void OnBind() override {
    BindSources();
    Bind<IContextPostBinder>().To<NoPostBinder>();
    Bind<ContextConfigs>().Bind<sequencer::IReadyVerifier>().To<ContextConfigs>();
    Bind<SubConfigsLoader>().ToSelf();
    // Without this binding CheatSystem::Find gets nothing from the container and returns null.
    if (GetInstance<ConfigManager>().Config().hasCheats)
      Bind<sequencer::IActionResponder>().To<CheatSystem>().ToName(sequencer::EventActionSystem::Cheat);

    if (placement_ == ViewPlacement::Anchored) {
      // Rebind takes the place of an earlier binding, so this module has to come after
      // SequencerBindings.
      Rebind<sequencer::IViewContainer>().Bind<ViewContainer>().To<ViewContainer>();
    } else {
      Rebind<sequencer::IViewContainer>().Bind<sequencer::ChildViewContainer>().To<sequencer::ChildViewContainer>();
    }
    Bind<ViewPlacer>().ToSelf();
    Bind<ViewInstantiatorMap>().ToSelf();
    Bind<ConfigurableViewBuilder>().ToSelf();
    Bind<ContextBuilder>().ToSelf();

    Bind<ButtonActionsInitializer>().ToSelf();
    Bind<ElementEventExecutor>().ToSelf();
    Bind<sequencer::CountDownUtil>().ToSelf();
    Rebind<sequencer::ICommonEventParamsFactory>().Bind<RootEventParamsFactory>().To<RootEventParamsFactory>();
  }

  void BindSources() {
    auto initData = std::make_unique<Source<InitData>>();
    // An action without init data gets an empty one here, so users of the source can read pages
    // and externals without a null check. This must run before the move below, which empties
    // action_.
    initData->Set(action_.initData ? action_.initData : std::make_shared<const InitData>());
    Bind<ISource<InitData>>().To(std::move(initData));

    auto action = std::make_unique<Source<EventAction>>();
    action->Set(std::move(action_));
    Bind<ISource<EventAction>>().Bind<Source<EventAction>>().To(std::move(action));
  }

  ViewPlacement placement_;
  EventAction action_;
};

}  // namespace

ContextView& ConfiguredContexts::Create(std::string name, GameObject* parent, ViewPlacement placement,
                                        EventAction action) {
  ContextView& view = ContextView::Create(scene_, std::move(name), parent, Context::Create(parent_));
  Context& context = view.GetContext();
  context.AddValueBinding(view);
  context.AddValueBinding(Make<InitializedSignal>(context));
  context.AddModule<sequencer::SequencerBindings>();
  context.AddModule<OmbrantBindingModule>(placement, std::move(action));
  // Added last, so a feature can rebind what the modules above bound. The ofElements table isn't
  // applied here.
  for (const auto add : features_.Table<ContextModules>().ofAllContexts) add(context);
  return view;
}

void ConfiguredContexts::AddNamedModules(Context& context, const std::vector<std::string>& names,
                                         std::vector<std::type_index> present) {
  for (const std::string& name : names) {
    std::unique_ptr<ContextBindingModule> module = features_.Modules().Make(name, parent_);
    if (!module) throw ConfigException(fmt::format("Unknown Binding Module '{}'.", name));
    // typeid on a reference to a polymorphic class gives the concrete module class, which is what
    // `present` is compared with.
    const ContextBindingModule& named = *module;
    // Duplicates are found by class, not by name: if two names make the same class, the second
    // module is dropped. With names A, B, A and the class of B in `present`, only the first A is
    // added.
    if (Contains(present, std::type_index(typeid(named)))) continue;
    present.emplace_back(typeid(named));
    context.AddModule(std::move(module));
  }
}

}  // namespace velkor::ui
