/*
 * Builds a mini map by placing one or two zone pages in a container and shifting it so that the
 * chosen point of the zone is centred. A sequence runs one of the build actions first and the wait
 * action after it; they share the pages and `destination_`. A static build sets no node states, so
 * its wait ends once the pages are ready. An animated build gives them the states of nodes A and
 * B, which the wait then compares with the journey's present ones to tell the walk's sequence what
 * has changed.
 */
#include "meta/saga/map/element_lunet_saga_map_decorator.h"

#include "base/exceptions.h"
#include "engine/scene/scene.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/map/saga_map_page_controller.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"

#include <algorithm>
#include <utility>

namespace velkor::meta {
namespace {

using sequencer::ArgsParams;
using sequencer::EventParams;
using sequencer::ListParam;
using sequencer::RaiseEvent;
using Decorator = ElementLunetSagaMapDecorator;

constexpr Vector3 kOutOfSight{-5000, -5000, 0};

/// The path of the container comes first, and the window's width and height last.
std::pair<GameObject&, Vector2> ReadWindow(const ArgsParams& p, size_t count, const sequencer::ViewLookup& views) {
  // Arguments beyond `count` are ignored. With 5 expected, the width is at index 3 and the height
  // at index 4, so this check has to come before any indexing.
  if (p.args.size() < count) throw sequencer::InvalidMethodParamsException(fmt::format("Expected {} Args.", count));
  const auto number = [&p](size_t index) {
    const std::optional<Decimal> value = Decimal::Parse(p.args[index]);
    if (!value) throw sequencer::InvalidMethodParamsException(fmt::format("'{}' is no number.", p.args[index]));
    return static_cast<float>(value->ToDouble());
  };
  return {sequencer::TargetGameObject(views, p.args[0]).Get(), {number(count - 2), number(count - 1)}};
}

Task<> CoWaitForBuild(Decorator& map) { co_await map.CoWaitLunetSagaMapBuild(); }

}  // namespace

// `free` is how far the window's centre can be from the zone's before it crosses an edge. In a
// zone 2000 wide, a window of 800 has 600 to each side. A node at 700 with its destination at 750
// gives 600 - 50 = 550, so the walk ends with the window at the edge. A destination at 500 gives
// 600, since a walk inwards needs no room.
Vector2 GetMiniMapCentre(Vector2 zoneSize, Vector2 windowSize, Vector2 node, float destinationX) {
  const Vector2 free = (zoneSize - windowSize) / 2;
  const float walk = destinationX - node.x;
  Vector2 centre = node;
  if (node.x > 0 && node.x > free.x) centre.x = free.x - std::max(walk, 0.0f);
  if (node.x < 0 && node.x < -free.x) centre.x = -free.x - std::min(walk, 0.0f);
  // The upper edge has no such limit, because BuildPages looks for a zone to put above when the
  // window reaches past it.
  if (node.y < 0 && node.y < -free.y) centre.y = -free.y;
  return centre;
}

void Decorator::BuildStaticLunetSagaMap(GameObject& container, Vector2 windowSize) {
  const SagaNode target = journey_.TargetLocation();
  const SagaMapZoneConfig& zone = journey_.Map().GetZoneConfig(target.zoneId);
  const Vector2 node = journey_.Map().GetNodeTransform(target).offset.XY();
  BuildPages(container, zone, SagaMapPageContextPosition::ElementStatic, node.y, windowSize);
  container.SetLocalPosition(-GetMiniMapCentre({zone.zoneWidth, zone.zoneHeight}, windowSize, node, node.x));
}

void Decorator::BuildLunetSagaMap(GameObject& container, std::string animationRoot, std::string zoneRoot,
                                  Vector2 windowSize) {
  if (!journey_.nodeStateA || !journey_.nodeStateB) {
    throw std::invalid_argument("nodeStateA or nodeStateB is null in mini-map animation!");
  }
  const SagaMapNodeClientState &a = *journey_.nodeStateA, &b = *journey_.nodeStateB;
  const SagaMapZoneConfig& zone = journey_.Map().GetZoneConfig(a.location.zoneId);
  const Vector2 start = a.transform.offset.XY();
  destination_ = b.transform.offset;
  // A node B in another zone is taken to be in the one above, whose centre is half of both heights
  // away. With heights of 1000 and 1400, a B at y -600 in its own zone is at 600 here.
  if (b.location.zoneId != zone.zoneId) {
    destination_.y += (zone.zoneHeight + journey_.Map().GetZoneConfig(b.location.zoneId).zoneHeight) / 2;
  }

  GameObject& outer = container.GetScene().Create(std::move(animationRoot), &container);
  outer.SetLocalPosition(kOutOfSight);
  BuildPages(container.GetScene().Create(std::move(zoneRoot), &outer), zone,
             SagaMapPageContextPosition::ElementAnimation, std::max(start.y, destination_.y), windowSize);
  // Node B may be on either page, so both get both states. The page decorator then places these
  // nodes as they were before and leaves their changes to the walk's event.
  for (const auto& page : {page_, extraPage_}) {
    if (!page) continue;
    page->nodeStateA = a;
    page->nodeStateB = b;
  }
  container.SetLocalPosition(-GetMiniMapCentre({zone.zoneWidth, zone.zoneHeight}, windowSize, start, destination_.x));
}

void Decorator::BuildPages(GameObject& parent, const SagaMapZoneConfig& zone, SagaMapPageContextPosition position,
                           float highest, Vector2 windowSize) {
  page_ = SagaMapPageController::Create(element_, parent, zone, position);
  // Drops the page of an earlier build, which the wait would otherwise still look at.
  extraPage_ = nullptr;
  // With a zone 1000 high and a window of 400, a centre up to 300 stays within the zone, while one
  // at 350 needs the page above.
  if (highest + windowSize.y / 2 <= zone.zoneHeight / 2) return;
  const SagaMap& map = journey_.Map();
  const SagaMapZoneConfig* above = map.FindZone(map.GetNextZoneId(zone.zoneId).value_or(map.Config().topDummyZoneId));
  if (!above) return;
  extraPage_ = SagaMapPageController::Create(element_, parent, *above, SagaMapPageContextPosition::ElementAnimation);
  // The same distance between centres as in `destination_`; if the two differed, the avatar's
  // target would miss node B on the upper page.
  extraPage_->Object().SetLocalPosition({0, (zone.zoneHeight + above->zoneHeight) / 2, 0});
}

Task<> Decorator::CoWaitLunetSagaMapBuild() {
  co_await Until([this] { return (!page_ || page_->InitComplete()) && (!extraPage_ || extraPage_->InitComplete()); });
  if (!page_ || !page_->nodeStateB) co_return;
  const SagaMapNodeClientState a = *page_->nodeStateA, b = *page_->nodeStateB;
  RaiseEvent(element_, "SagaAvatarAnimationStart", [&](EventParams& params) { AddAnimationParams(params, a, b); });
  // Neither the walk nor the panel is awaited, so a sequence that waits for the map can go on
  // meanwhile.
  tasks_.Start(CoSetupChallengePage(b));
}

void Decorator::AddAnimationParams(EventParams& params, const SagaMapNodeClientState& a,
                                   const SagaMapNodeClientState& b) {
  const SagaMap& map = journey_.Map();
  const SagaMapNodeClientState nowA = journey_.GetNodeClientState(a.location);
  const SagaMapNodeClientState nowB = journey_.GetNodeClientState(b.location);
  // Taking the debug override also clears it, so it serves one walk. Without it, a B that has been
  // unlocked but not completed is changed, with "d0" as its difficulty. The comparison uses the
  // raw ids, so that fallback alone doesn't count as a change.
  const SagaAnimationDebug change =
      std::exchange(journey_.animationDebug, {})
          .value_or(SagaAnimationDebug{
              .difficultyIdA = nowA.maxCompletedDifficultyId,
              .difficultyIdB = nowB.maxCompletedDifficultyId.empty() ? "d0" : nowB.maxCompletedDifficultyId,
              .nodeAChanged = nowA.maxCompletedDifficultyId != a.maxCompletedDifficultyId,
              .nodeBChanged =
                  nowB.maxCompletedDifficultyId != b.maxCompletedDifficultyId || nowB.isLocked != b.isLocked});
  params.difficultyIdA = change.difficultyIdA;
  params.difficultyIdB = change.difficultyIdB;
  params.nodeAChanged = change.nodeAChanged;
  params.nodeBChanged = change.nodeBChanged;
  params.nextPlayableDifficultyId = nowB.maxPlayableDifficultyId;
  params.difficultyId = journey_.difficultyForAnimation;

  params.zoneId = a.location.zoneId;
  params.nodeAId = a.location.nodeId;
  params.nodeBId = b.location.nodeId;
  params.args = std::make_shared<ListParam>(
      std::vector{map.GetNodeDisplayString(a.location), map.GetNodeDisplayString(b.location)});
  params.isLastNode = a.location.nodeId == page_->Zone().lastNodeId;
  params.nodeAHasBoosters = nowA.hasBoosters;
  params.nodeBHasBoosters = nowB.hasBoosters;
  params.startLocalPosition = a.transform.offset;
  params.targetLocalPosition = destination_;
  // Points from the target back to the start: for a walk from (100, 200) to (300, 500) it is
  // (-200, -300), the shift of the map that would keep the avatar in place.
  params.moveVector3 = a.transform.offset - destination_;

  const auto& signIn = element_.Get<social::ISocialAuthFlowController>();
  if (const auto* user = signIn.IsLoggedIn() ? signIn.GetCurrentUser() : nullptr) params.url = user->avatarUrl;
}

// Without a challenge for the difficulty, none of the panel's events is raised. Otherwise each is
// awaited before the next, so the panel, the number of tasks, the tasks in their order and the end
// follow one another.
Task<> Decorator::CoSetupChallengePage(SagaMapNodeClientState node) {
  const auto* challenge = journey_.GetChallengeDifficultyConfig(node.location, node.maxPlayableDifficultyId);
  if (!challenge) co_return;
  const auto addNode = [&](EventParams& params) {
    params.zoneId = node.location.zoneId;
    params.nodeId = node.location.nodeId;
    params.difficultyId = node.maxPlayableDifficultyId;
  };
  const auto addCount = [&](EventParams& params) {
    addNode(params);
    params.count = static_cast<int>(challenge->tasks.size());
  };
  co_await RaiseEvent(element_, "StartSetupChallengePanel", addNode);
  co_await RaiseEvent(element_, "StartSetupChallengeTask", addCount);
  for (const SagaChallengeDiffcultyTaskConfig& task : challenge->tasks) {
    const SagaTaskTypeConfig* type = journey_.Map().Config().taskTypes.Find(task.type);
    co_await RaiseEvent(element_, "SetupChallengeTask", [&](EventParams& params) {
      addCount(params);
      AddTaskParams(params, task, type ? type->iconPrefab : config::AssetData(),
                    element_.Get<SagaQuestModel>().GetSagaTaskCurrentPoint(task.taskId));
    });
  }
  co_await RaiseEvent(element_, "EndSetupChallengeTask", addNode);
}

void AddSagaMiniMapActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("BuildStaticLunetSagaMap", [](const ArgsParams& p, sequencer::ViewLookup& views, Decorator& map) {
    const auto [container, size] = ReadWindow(p, 3, views);
    map.BuildStaticLunetSagaMap(container, size);
  });
  actions.AddInstant("BuildLunetSagaMap", [](const ArgsParams& p, sequencer::ViewLookup& views, Decorator& map) {
    const auto [container, size] = ReadWindow(p, 5, views);
    map.BuildLunetSagaMap(container, p.args[1], p.args[2], size);
  });
  actions.AddCoroutine("WaitLunetSagaMapBuild", &CoWaitForBuild);
}

}  // namespace velkor::meta
