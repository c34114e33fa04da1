/*
 * Binds the services that sequences run on, in two layers. The shared layer holds one set of
 * pools, view lookup, sequence metadata and actions across contexts, and fills the action map once
 * its bindings exist. The other layer gives a context its own views, parameter handling, action
 * map and executor.
 */
#include "sequencer/sequencer_bindings.h"

#include "base/random.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "sequencer/actions/actions.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/cached_prefabs_model.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/views/child_view_container.h"
#include "sequencer/views/view_container_lookup.h"
#include "sequencer/views/view_pools.h"

namespace velkor::sequencer {

void SharedSequencerBindings::OnBind() {
  Bind<GlobalViewPools>().ToSelf().CrossContext();
  Bind<SharedViewLookup>().ToSelf().CrossContext();
  Bind<EventSequenceMetaModel>().ToSelf().CrossContext();
  Bind<SharedActions>().ToSelf().CrossContext();
}

// Has to come after `OnBind`, because it fetches the `SharedActions` bound there.
void SharedSequencerBindings::OnPostBind() {
  EventSequencerActionMap& actions = GetInstance<SharedActions>().map;
  AddBasicActions(actions);
  AddExtraActions(actions);
  // The registry is optional: without one the map holds just the basic and extra actions. With
  // one, it also gets what features put into `CommonActions`, such as "ActionRouter".
  if (auto* features = GetContext().TryGet<FeatureRegistry>()) features->Table<CommonActions>().AddTo(actions);
}

void SequencerBindings::OnBind() {
  Bind<IViewContainer>().To<ChildViewContainer>();
  Bind<ViewLookup>().To<ViewContainerLookup>();
  Bind<ViewPools>().ToSelf();
  Bind<CachedPrefabsModel>().ToSelf();

  // One binding for two types, so code can ask for the interface or for the concrete replacer.
  Bind<IConfigVariableReplacer>().Bind<ElementModelVariableReplacer>().To<ElementModelVariableReplacer>();
  Bind<PassthroughParamsReplacer>().ToSelf();
  Bind<RequirementPassChecker>().ToSelf();
  Bind<ICommonEventParamsFactory>().To<EmptyCommonEventParamsFactory>();

  Bind<Random>().ToSelf();
  Bind<CoroutineWithIdTracker>().ToSelf();
  Bind<EventSequencerActionMap>().ToSelf();
  Bind<ItemActions>().ToSelf();
  Bind<EventCounter>().ToSelf();
  Bind<EventSequenceSignals>().ToSelf();
  Bind<EventSequencer>().ToSelf();
  Bind<EventSequenceLibraries>().ToSelf();
  Bind<IEventExecutor>().To<EventSequenceExecutor>();
}

}  // namespace velkor::sequencer
