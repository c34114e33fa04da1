/*
 * Registers all that documents need to become elements: services, event names, loadables, actions,
 * event parameters and document types. AddElements only fills the tables of the FeatureRegistry;
 * the functions and modules it hands over do their work when those tables are used.
 */
#include "ui/elements/elements_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "sequencer/actions/actions.h"
#include "sequencer/lua/lua_bindings.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "ui/client_config_loader.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/doober_controller.h"
#include "ui/elements/element.h"
#include "ui/elements/element_actions.h"
#include "ui/elements/element_config.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/ombrant_meta.h"
#include "ui/elements/params/common_params.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::ui {
namespace {

class ElementsBindings final : public ContextBindingModule {
  void OnBind() override {
    // These three are shared across contexts. For doobers this is essential, as the receiver and
    // the sender usually live in different contexts and must meet in the same map.
    Bind<ClientConfigLoader>().ToSelf().CrossContext();
    Bind<OmbrantMeta>().ToSelf().CrossContext();
    Bind<DooberController>().ToSelf().CrossContext();
    // These work on behalf of one context, so each context gets its own; a shared ElementFactory
    // would tie its elements to the wrong owner.
    Bind<ConfiguredContexts>().ToSelf().PerContext();
    Bind<ElementFactory>().ToSelf().PerContext();
    Bind<RootEventParamsFactory>().ToSelf().PerContext();
  }
};

void AddDocuments(config::DocumentTypes& documents) {
  documents.Add<config::ClientMetaConfig>("ClientMeta");
  documents.Add<sequencer::DialogMetaConfig>("DialogMeta");
  documents.Add<sequencer::OmbrantMetaConfig>("OmbrantMeta");
  // A reference gives the type by the field that holds the id, whatever the document is called: an
  // id under "ModelId" is read as an ElementModelConfig.
  documents.AddReference<sequencer::OmbrantConfig>("Configs.ConfigIds");
  documents.AddReference<ElementConfig>("Elements.ConfigId");
  documents.AddReference<ElementModelConfig>("ModelId");
  documents.Add<ElementConfig>("*Page");
  documents.Add<ElementConfig>("SequenceSamples");
  documents.Add<ElementConfig>("SampleElement*");
  documents.Add<ElementModelConfig>("SampleModel*");
}

}  // namespace

void AddElements(FeatureRegistry& features) {
  features.AddRootModule<ElementsBindings>();
  // The names come from the enums' ENUM_NAMES lists, so a new enumerator has to be added there as
  // well.
  features.Table<sequencer::EventNames>().Add<ContextEventEnums>();
  features.Table<sequencer::EventNames>().Add<BuildableEventEnums>();
  features.Table<sequencer::EventNames>().Add(  // of the document "SequenceSamples", which velkor-scenes plays
      {"Move", "Colour", "Write", "Make", "Order", "Animate", "Linger", "Branch"});
  // Both loadables are bound across contexts above, so what they load is seen by every context.
  features.AddLoadable<ClientConfigLoader>();
  features.AddLoadable<OmbrantMeta>();
  features.Table<ContextModules>().AddToAllContexts<sequencer::LuaBindings>();

  auto& actions = features.Table<sequencer::CommonActions>();
  actions.Add(&AddElementActions);
  actions.Add(&AddDooberActions);
  actions.Add(&sequencer::AddCountDownAction);

  AddCommonParams(features.Table<EventParamProviders>());
  AddDocuments(features.Table<config::DocumentTypes>());
}

}  // namespace velkor::ui
