#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/draw/screen.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The map screen's scroll view: a page for each zone, the first at the bottom. The pages are scaled so that the
/// design's width fills the screen.
class SagaMapController {
 public:
  using Dependencies = Uses<ui::ElementFactory, ISource<sequencer::EventAction>, EventManager, sequencer::IActionRouter,
                            config::IAssetBundleLoader, analytics::IEventTracker, PlayerPrefs, SagaBILogger,
                            SagaEventActionFactory, SagaLeaderboards, SagaMap, ui::IDialogQueueManager>;

  INJECT(SagaMapController(Dependencies services, CoroutineRunner& runner, Scene& scene,
                           const SagaMapMetaModel& journey))
      : services_(services), scene_(scene), journey_(journey), tasks_(runner) {}

  /// Builds it below `root`, a page a frame, and centres it on the player's node. The first visit on a device begins at
  /// the start of the journey and moves there. Throws without the frame's template.
  Task<> CoOpenSagaMap(Ref<GameObject> root);

  /// From now on `OnFocusZoneChanged` tells when another zone is the most visible one.
  void StartUpdateMapWidget() { isFollowingZones_ = true; }
  ReadOnlySignal<std::string>& OnFocusZoneChanged() { return focusZoneChanged_; }
  /// Never one of the two filler zones at the ends. Empty when there are no others.
  std::string_view GetMostVisibleZoneId() const;

 private:
  void BuildFrame(const GameObject& original, GameObject& root);
  Task<> CoWaitForPages();
  bool IsFirstVisit();
  SagaNode ChooseTarget() const;
  /// The distance from the map's upper edge; that of the lower edge for a node that isn't on the map.
  float GetDepthOf(const SagaNode& location) const;
  /// Fits the map to the screen, with that depth in the middle.
  void CentreOn(float depth);
  Task<> CoMove(float from, float to);
  void OnNodeClicked(const SagaNode& location);
  Task<> CoFollowScreen();

  Dependencies services_;
  Scene& scene_;
  const SagaMapMetaModel& journey_;

  Ref<ScrollRectangle> scrollView_;
  Ref<AnchoredRectangle> content_;
  std::vector<Ref<SagaMapPageController>> pages_;  // from the top down
  float contentHeight_ = 0;
  Screen screen_;  // that the map is fitted to
  bool isFollowingZones_ = false;
  std::string visibleZoneId_;
  Signal<std::string> focusZoneChanged_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
  TaskHandle moving_;
};

}  // namespace velkor::meta
