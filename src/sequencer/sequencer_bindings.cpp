#include "sequencer/sequencer_bindings.h"

#include "base/random.h"
#include "sequencer/action_map.h"
#include "sequencer/actions/actions.h"
#include "sequencer/cached_prefabs_model.h"
#include "sequencer/child_view_container.h"
#include "sequencer/coroutine_with_id_tracker.h"
#include "sequencer/element_model_variable_replacer.h"
#include "sequencer/event_params_factory.h"
#include "sequencer/event_sequence_executor.h"
#include "sequencer/event_sequence_meta.h"
#include "sequencer/event_sequencer.h"
#include "sequencer/view_container_lookup.h"
#include "sequencer/view_pools.h"

namespace velkor::sequencer {

void SharedSequencerBindings::OnBind() {
  Bind<SharedViewLookup>().ToSelf().CrossContext();
  Bind<EventSequenceMetaModel>().ToSelf().CrossContext();
}

void SequencerBindings::OnBind() {
  Bind<IViewContainer>().To<ChildViewContainer>();
  Bind<ViewLookup>().To<ViewContainerLookup>();
  Bind<ViewPools>().ToSelf();
  Bind<CachedPrefabsModel>().ToSelf();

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

void SequencerBindings::OnPostBind() {
  auto& actions = GetInstance<EventSequencerActionMap>();
  AddBasicActions(actions);
  AddExtraActions(actions);
}

}  // namespace velkor::sequencer
