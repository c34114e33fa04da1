#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"
#include "sequencer/playback/raise_event.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::meta {

struct SagaMapNodeClientState;
struct SagaMapZoneConfig;
enum class SagaMapPageContextPosition : uint8_t;

/// The point of a zone that a mini map's window is centred on: `node`, as far as the zone's sides and its lower edge
/// allow. A window that will follow the avatar to `destinationX` leaves room for that.
Vector2 GetMiniMapCentre(Vector2 zoneSize, Vector2 windowSize, Vector2 node, float destinationX);

/// Builds a window onto the map inside another element, from the same pages as the map screen.
class ElementLunetSagaMapDecorator {
 public:
  using Dependencies =
      Uses<ui::ElementFactory, sequencer::EventServices, social::ISocialAuthFlowController, SagaMap, SagaQuestModel>;

  INJECT(ElementLunetSagaMapDecorator(Dependencies element, CoroutineRunner& runner, SagaMapMetaModel& journey))
      : element_(element), journey_(journey), tasks_(runner) {}

  /// Centred on the player's node.
  void BuildStaticLunetSagaMap(GameObject& container, Vector2 windowSize);
  /// For the avatar's walk from the journey's node A to its node B. The pages are below two new objects of these names;
  /// the outer one is far outside the window until a sequence moves it.
  void BuildLunetSagaMap(GameObject& container, std::string animationRoot, std::string zoneRoot, Vector2 windowSize);
  /// Waits for the pages. For an animated map it then starts the walk and the panel of the next challenge.
  Task<> CoWaitLunetSagaMapBuild();

 private:
  /// `highest` is the furthest up that the window's centre will be.
  void BuildPages(GameObject& parent, const SagaMapZoneConfig& zone, SagaMapPageContextPosition position, float highest,
                  Vector2 windowSize);
  void AddAnimationParams(sequencer::EventParams& params, const SagaMapNodeClientState& a,
                          const SagaMapNodeClientState& b);
  Task<> CoSetupChallengePage(SagaMapNodeClientState node);

  Dependencies element_;
  SagaMapMetaModel& journey_;
  Ref<SagaMapPageController> page_;
  Ref<SagaMapPageController> extraPage_;  // the zone above, if the window reaches it
  Vector3 destination_;                   // node B, seen from the centre of node A's zone
  TaskScope tasks_;
};

/// "BuildStaticLunetSagaMap", "BuildLunetSagaMap" and "WaitLunetSagaMapBuild"
void AddSagaMiniMapActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
