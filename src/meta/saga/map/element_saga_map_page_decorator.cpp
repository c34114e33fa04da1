/*
 * Fills a saga map page: places the zone's background, then its nodes, and raises the events that
 * tell the page's sequences about them. The "SetupNodes" action starts it with a container, and
 * the page is marked as setting up until the build has ended. Nodes are kept by id in `nodes_`,
 * from which the setup and click events get their view paths. Beside the build, a task watches
 * whether the page is on screen, and stops once the container is gone.
 */
#include "meta/saga/map/element_saga_map_page_decorator.h"

#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/drawing.h"
#include "engine/gui/button.h"
#include "engine/templates/templates.h"
#include "meta/saga/map/saga_map_page_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "ui/widgets/buttons/base_button.h"

#include <cmath>

namespace velkor::meta {
namespace {

using sequencer::EventParams;
using sequencer::RaiseEvent;

constexpr double kViewCheckSeconds = 0.5;

struct SetupNodeParams {
  sequencer::TargetGameObject target;
};
void Describe(Fields& f, SetupNodeParams& p) { f("Target", p.target); }

Task<> CoSetupNodes(SetupNodeParams params, ElementSagaMapPageDecorator& page) {
  co_await page.CoSetupNodes(params.target.Get());
}

/// The node's state before the challenge, if the page animates it.
const SagaMapNodeClientState* FindAnimatedState(const SagaMapPageController& page, const SagaNode& location) {
  if (page.nodeStateA && page.nodeStateA->location == location) return &*page.nodeStateA;
  return page.nodeStateB && page.nodeStateB->location == location ? &*page.nodeStateB : nullptr;
}

}  // namespace

Task<> ElementSagaMapPageDecorator::CoSetupNodes(Ref<GameObject> container) {
  container_ = container;
  page_.SetSettingUp(true);
  tasks_.Start(CoLogViews());
  co_await tasks_.Start(CoBuild());  // as a task of its own, so that the page completes even if that fails
  page_.SetSettingUp(false);
}

Task<> ElementSagaMapPageDecorator::CoBuild() {
  const SagaMapZoneConfig& zone = page_.Zone();
  const BackgroundData &background = zone.background, &loading = zone.loadingBackground;
  // Has to be asked before the background is loaded, since loading may put the bundle in the
  // cache.
  const bool isFirstDownload = !element_.Get<config::IAssetBundleLoader>().IsBundleCached(background.prefab.bundle);
  Ref<GameObject> loadingBackground;
  if (isFirstDownload) {
    loadingBackground = co_await CoPlace(loading.prefab, "LoadingBackground", {loading.offset, loading.scale});
    co_await RaiseEvent(element_, "OnMapBgWillStartDownloading");
    co_await Seconds(journey_.Map().Config().downloadWaitTime);
  }
  // A background that can't be placed goes without its event, but the nodes are built all the
  // same.
  if (GameObject* placed = co_await CoPlace(background.prefab, "Background", {background.offset, background.scale})) {
    RaiseEvent(element_, "OnSagaMapBgLoaded", [&](EventParams& params) {
      params.target = PathOf(placed);
      params.type = EnumName(page_.CurrentContextPosition());
    });
  }

  // Two passes, so that all nodes that could be placed exist before the first setup event. Those
  // that couldn't be placed get no event.
  for (const SagaMapNodeConfig& node : zone.nodes) co_await CoBuildNode({zone.zoneId, node.nodeId});
  for (const SagaMapNodeConfig& node : zone.nodes) {
    if (nodes_.Contains(node.nodeId)) co_await RaiseNodeSetup({zone.zoneId, node.nodeId});
  }
  // The sequence learns here whether there was a download and which object covered the wait, so
  // that it can take that object away.
  co_await RaiseEvent(element_, "OnMapInitComplete", [&](EventParams& params) {
    params.boolValue = isFirstDownload;
    if (loadingBackground) params.target = PathOf(loadingBackground);
  });
}

Task<GameObject*> ElementSagaMapPageDecorator::CoPlace(config::AssetData prefab, std::string name,
                                                       NodeTransformData place) {
  if (prefab.asset.empty()) co_return nullptr;
  const auto original = co_await element_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(prefab);
  // The container may have gone while the template was loading.
  if (!original || !container_) co_return nullptr;
  GameObject& object = container_->GetScene().Instantiate(*original, container_.Get());
  object.SetName(std::move(name));
  object.SetLocalPosition(place.offset);
  object.SetLocalScale(place.scale);
  co_return &object;
}

Task<> ElementSagaMapPageDecorator::CoBuildNode(SagaNode location) {
  const SagaMapNodeClientState* before = FindAnimatedState(page_, location);
  // An animated node is placed with the prefab and transform it had before, so that the walk can
  // still show the change; others use the journey's present state.
  const SagaMapNodeClientState state = before ? *before : journey_.GetNodeClientState(location);
  GameObject* node = co_await CoPlace(state.currentPrefab, location.nodeId, state.transform);
  if (!node) co_return;
  nodes_[location.nodeId] = node;
  const auto onClick = [this, location] { tasks_.Start(CoOnNodeClicked(location)); };
  auto* button = node->GetComponent<Button>();
  clicks_ += (button ? button->Clicked() : ui::GetOrAddButton(*node).ButtonPressedEvent()).AddListener(onClick);
  co_await NextFrame();
}

TaskHandle ElementSagaMapPageDecorator::RaiseNodeSetup(const SagaNode& location) {
  return RaiseEvent(element_, "OnSagaMapPageNodeSetup", [&](EventParams& params) {
    params.target = GetNodePath(location.nodeId);
    params.stringValue = journey_.Map().GetNodeDisplayString(location);
    params.type = EnumName(page_.CurrentContextPosition());
    // The walk's event carries the changes of nodes A and B, so their flags keep their defaults
    // here and don't give the result away early.
    if (FindAnimatedState(page_, location)) return;

    const SagaMapNodeClientState state = journey_.GetNodeClientState(location);
    // Ids are compared without their zone, so they have to differ across zones.
    params.isProfileNode = location.nodeId == journey_.TargetLocation().nodeId;
    params.isCurrentNode = location.nodeId == element_.Get<SagaQuestModel>().CurrentNodeId();
    params.isFurthestPlayableNode = location.nodeId == journey_.GetFurthestPlayableLocation().nodeId;
    params.isLocked = state.isLocked;
    params.nodeAHasBoosters = state.hasBoosters;
    params.starRatting =
        element_.Get<SagaMetaModel>().GetNodeStarRatting(location.nodeId, state.maxCompletedDifficultyId);
  });
}

Task<> ElementSagaMapPageDecorator::CoOnNodeClicked(SagaNode location) {
  // Read at the click, not at the build, as the node may have been unlocked since.
  const SagaMapNodeClientState state = journey_.GetNodeClientState(location);
  co_await RaiseEvent(element_, "OnNodeClicked", [&](EventParams& params) {
    params.target = GetNodePath(location.nodeId);
    params.isLocked = state.isLocked;
    params.nodeAHasBoosters = state.hasBoosters;
    params.difficultyId = state.maxCompletedDifficultyId.empty() ? "d0" : state.maxCompletedDifficultyId;
  });
  Logger::Get("SAGA").Debug("ElementSagaMapPageDecorator:OnNodeClicked: {}", location.nodeId);
  // A click on a locked node still raises the event, but isn't passed on to the page's callback.
  // For other nodes the callback runs after the event has been awaited.
  if (page_.onNodeClicked && !state.isLocked) page_.onNodeClicked(location);
}

std::string ElementSagaMapPageDecorator::GetNodePath(std::string_view nodeId) const {
  const Ref<GameObject>* node = nodes_.Find(nodeId);
  return node ? PathOf(*node) : std::string();
}

Task<> ElementSagaMapPageDecorator::CoLogViews() {
  for (bool wasInView = false; container_;) {
    const float screenHeight = container_->GetScene().System<Drawing>().GetScreen().Size().y;
    // With a screen 1000 high, a page at y 1200 is out of view and one at 900 is in view. Logging
    // needs the change from one to the other, so a page that stays is logged once, one that
    // returns is logged again, and a visit between two checks can be missed.
    const bool isInView = std::abs(container_->Position().y) < screenHeight;
    if (isInView && !wasInView) element_.Get<SagaBILogger>().LogViewZone(page_.Zone().zoneId);
    wasInView = isInView;
    co_await Seconds(kViewCheckSeconds);
  }
}

std::string ElementSagaMapPageDecorator::PathOf(const Ref<GameObject>& object) const {
  return object ? element_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*object) : std::string();
}

void AddSagaPageActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("SetupNodes", &CoSetupNodes);
}

// The page exists already and is bound as it is; the decorator is created by injection and gets
// this same page.
void SagaMapPageBindingModule::OnBind() {
  Bind<SagaMapPageController>().To(page_);
  Bind<ElementSagaMapPageDecorator>().ToSelf();
}

void SagaMapPageBindingModule::OnPostBind() { AddSagaPageActions(GetInstance<sequencer::EventSequencerActionMap>()); }

}  // namespace velkor::meta
