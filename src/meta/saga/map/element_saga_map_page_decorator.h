#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/containers/ordered_map.h"
#include "config/asset_data.h"
#include "engine/scene/ref.h"
#include "framework/context_binding_module.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_configs.h"
#include "sequencer/playback/raise_event.h"

#include <string>
#include <string_view>

namespace velkor::meta {

/// Puts a zone's background and nodes on its page, and tells the page's sequences about them.
class ElementSagaMapPageDecorator {
 public:
  using Dependencies = Uses<sequencer::EventServices, config::IAssetBundleLoader, SagaBILogger, SagaMetaModel,
                            SagaQuestModel, sequencer::ViewLookup>;

  INJECT(ElementSagaMapPageDecorator(Dependencies element, CoroutineRunner& runner, SagaMapPageController& page,
                                     const SagaMapMetaModel& journey))
      : element_(element), page_(page), journey_(journey), tasks_(runner) {}

  /// Builds them below `container`, one node a frame. What can't be loaded is left out.
  Task<> CoSetupNodes(Ref<GameObject> container);
  /// The view path of a node that has been built; empty for others.
  std::string GetNodePath(std::string_view nodeId) const;

 private:
  Task<> CoBuild();
  Task<> CoBuildNode(SagaNode location);
  /// Null when the template can't be loaded.
  Task<GameObject*> CoPlace(config::AssetData prefab, std::string name, NodeTransformData place);
  TaskHandle RaiseNodeSetup(const SagaNode& location);
  Task<> CoOnNodeClicked(SagaNode location);
  Task<> CoLogViews();
  std::string PathOf(const Ref<GameObject>& object) const;

  Dependencies element_;
  SagaMapPageController& page_;
  const SagaMapMetaModel& journey_;
  Ref<GameObject> container_;
  OrderedMap<std::string, Ref<GameObject>> nodes_;  // by node id
  Subscriptions clicks_;
  TaskScope tasks_;
};

/// "SetupNodes"
void AddSagaPageActions(sequencer::EventSequencerActionMap& actions);

class SagaMapPageBindingModule final : public ContextBindingModule {
 public:
  explicit SagaMapPageBindingModule(SagaMapPageController& page) : page_(page) {}

 private:
  void OnBind() override;
  void OnPostBind() override;

  SagaMapPageController& page_;
};

}  // namespace velkor::meta
