/*
 * Makes the overlays known to the application: their bindings, loadable controller, element
 * modules, actions, event name and document types. The root module binds one controller for the
 * whole application and builds it early, while the named modules apply to the elements whose
 * documents list them. The picture actions belong to "elementprofile" and the other overlay
 * actions are common to all.
 */
#include "meta/overlays/overlays_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "meta/overlays/overlay_actions.h"
#include "meta/overlays/root_elements_controller.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

namespace {

class OverlaysBindings final : public ContextBindingModule {
  void OnBind() override {
    // The plain class gives no widget for any screen, so the controller can be built even when no
    // quest supplies one.
    Bind<IQuestRootElement>().ToSelf().CrossContext();
    Rebind<ui::IRootElements>().Bind<LunetRootElementsController>().To<LunetRootElementsController>().CrossContext();
  }
  // The controller's constructor subscribes to timers and quests, so it has to exist before their
  // signals matter rather than when something first asks for it.
  void OnInit() override { GetInstance<LunetRootElementsController>(); }
};

class ElementProfileBindingModule final : public ContextBindingModule {
  void OnBind() override {}
  // Runs after the binding step, because it needs an instance of the action map and not just its
  // binding.
  void OnPostBind() override { AddProfileActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

/// The element's events have only the values of the whole application.
class TesterLunetBindingModule final : public ContextBindingModule {
  void OnBind() override { Rebind<sequencer::ICommonEventParamsFactory>().To<ui::RootEventParamsFactory>(); }
};

/// For names in documents whose bindings every element has anyway.
class BuiltInBindingModule final : public ContextBindingModule {
  void OnBind() override {}
};

}  // namespace

void AddOverlays(FeatureRegistry& features) {
  features.AddRootModule<OverlaysBindings>();
  // The event that the "GetUserProfile" action raises for each user it finds.
  features.Table<sequencer::EventNames>().Add({"OnUserProfileReturn"});
  features.AddLoadable<LunetRootElementsController>();
  features.AddModule<ElementProfileBindingModule>("elementprofile");
  features.AddModule<TesterLunetBindingModule>("testerlunet");
  for (const char* name : {"lunet", "inapppurchase", "triggeredoffer", "purchasebonus", "inbox"})
    features.AddModule<BuiltInBindingModule>(name);
  features.Table<sequencer::CommonActions>().Add(&AddOverlayActions);
  // Listed under the same name as the module above, which adds these actions to the element's own
  // action map; the two names have to stay equal.
  features.Table<sequencer::LocalActions>().Add(&AddProfileActions, {"elementprofile"});
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<RootElementsConfig>("RootElementsMeta");
  documents.AddReference<ui::ElementRootConfig>("ElementConfigId");
  documents.AddReference<ui::ElementModelConfig>("ModelConfigId");
}

}  // namespace velkor::meta
