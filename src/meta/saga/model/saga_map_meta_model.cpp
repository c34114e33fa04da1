/*
 * Combines the static map, the player's reported progress and the active saga quest to decide how
 * far the player may go, what is locked and which challenge to offer. The answers aren't cached:
 * the furthest playable location is worked out on request, and the lock test, the node state and
 * the search for an unfinished node build on it. Replies raise the zone flags and store the zone's
 * award, and the reset signal clears these three. Locations that come from progress or the quest
 * are checked against the map before they are compared, since the map may not list them.
 */
#include "meta/saga/model/saga_map_meta_model.h"

#include "base/containers/collections.h"
#include "framework/event_manager.h"
#include "meta/quests/quest_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "network/controllers/common_response_processor.h"
#include "network/models/common_response.h"

namespace velkor::meta {

SagaMapMetaModel::SagaMapMetaModel(const SagaMap& map, const SagaMetaModel& progress, const SagaQuestModel& challenge,
                                   network::CommonResponseProcessor& common, EventManager& events)
    : map_(map), progress_(progress), challenge_(challenge) {
  replies_ =
      common.At(network::CommonStep::SagaMap).AddListener([this](const network::CommonResponseBlock& block, DateTime) {
        // Or-ed, so that a later reply without the event doesn't erase one that is still to be
        // presented. The award below is likewise replaced only by another saga award.
        sagaZoneComplete |= block.sagaZoneComplete;
        unlockedSagaZone |= block.unlockedSagaZone;
        if (const auto* award = FindBy(block.awardEvents, "Saga", &network::AwardInfo::sourceType))
          sagaZoneCompleteAward = *award;
      });
  reset_ = events.resetSagaStateSignal.AddListener([this] {
    sagaZoneComplete = unlockedSagaZone = false;
    sagaZoneCompleteAward.reset();
  });
}

SagaNode SagaMapMetaModel::GetFurthestPlayableLocation() const {
  const std::optional<SagaNode>& finished = progress_.FurthestFinishedLocation();
  // The node after the last finished one is playable. At the end of the map there is no next one,
  // so the finished node itself stands.
  SagaNode furthest =
      finished && map_.HasNode(*finished) ? map_.GetNextLocation(*finished).value_or(*finished) : map_.GetFirstNode();
  // These can only move the result forward. With the third node finished the fourth is playable: a
  // current location at the second changes nothing, while a cheat at the seventh gives the
  // seventh.
  for (const std::optional<SagaNode>& other : {progress_.CurrentLocation(), cheatUnlockedNode}) {
    if (other && map_.HasNode(*other) && map_.CompareNodeLocation(*other, furthest) > 0) furthest = *other;
  }
  return furthest;
}

SagaNode SagaMapMetaModel::TargetLocation() const {
  // A challenge in progress wins even when it lies behind the furthest playable node.
  const std::optional<SagaNode> playing = challenge_.CurrentLocation();
  return playing && map_.HasNode(*playing) ? *playing : GetFurthestPlayableLocation();
}

// Walks the whole map in order and keeps the last open, unfinished node in `found` as the
// fallback. From a completed n2 the search returns an open, unfinished n3. If nothing after n2 is
// open and unfinished but n1 is, it returns n1.
SagaNode SagaMapMetaModel::FindUnfinishedLocation(const SagaNode& location) const {
  SagaNode found = location;
  for (const SagaMapZoneConfig& zone : map_.Config().zones) {
    for (const SagaMapNodeConfig& node : zone.nodes) {
      const SagaNode other{zone.zoneId, node.nodeId};
      const std::string next = GetNodeMaxPlayableDifficultyId(other);
      // When all difficulties are completed, `next` is the last of them and so is in the completed
      // list. That is how a finished node is told from an unfinished one.
      if (next.empty() || Contains(GetNodeCompletedDifficultyIds(other), next)) continue;
      // Must come before the lock test: the location asked about is returned even when it is
      // locked.
      if (other == location) return other;
      if (IsNodeLocked(other)) continue;
      found = other;
      // Branch nodes, and main nodes before `location`, are only remembered, so the search goes on
      // for a main node further along.
      if (node.parentNodeId.empty() && map_.CompareNodeLocation(other, location) > 0) return other;
    }
  }
  return found;
}

bool SagaMapMetaModel::IsNodeLocked(const SagaNode& location) const {
  const std::string& parentId = map_.GetNodeConfig(location.nodeId).parentNodeId;
  // The parent is looked up in the node's own zone, and one completed difficulty of it is enough
  // to open the branch.
  if (!parentId.empty()) return !IsNodeCompleted({location.zoneId, parentId});
  // The furthest playable node itself compares as 0 and is open.
  return map_.CompareNodeLocation(location, GetFurthestPlayableLocation()) > 0;
}

bool SagaMapMetaModel::IsNodeCompleted(const SagaNode& location) const {
  return !GetNodeCompletedDifficultyIds(location).empty();
}

std::vector<std::string> SagaMapMetaModel::GetNodeCompletedDifficultyIds(const SagaNode& location) const {
  return progress_.GetNodeCompletedDifficultyIds(location);
}

std::string SagaMapMetaModel::GetNodeMaxPlayableDifficultyId(const SagaNode& location) const {
  const std::vector<std::string> all = map_.GetAllDifficultyIds(location);
  const std::vector<std::string> done = GetNodeCompletedDifficultyIds(location);
  // With d1, d2 and d3 on offer, d1 done gives d2, d1 and d3 done also gives d2, and all three
  // done gives d3.
  if (const std::string* open = FindIf(all, [&](const std::string& id) { return !Contains(done, id); })) return *open;
  return all.empty() ? "" : all.back();
}

SagaMapNodeClientState SagaMapMetaModel::GetNodeClientState(const SagaNode& location) const {
  const bool isLocked = IsNodeLocked(location);
  const std::vector<std::string> done = GetNodeCompletedDifficultyIds(location);
  // The completed ids are sorted in ascending order, so the last one is the highest.
  const std::string highest = done.empty() ? "" : done.back();
  return {.location = location,
          .currentPrefab = map_.GetNodePrefab(isLocked, highest, location.nodeId),
          .isLocked = isLocked,
          .maxPlayableDifficultyId = GetNodeMaxPlayableDifficultyId(location),
          .maxCompletedDifficultyId = highest,
          .transform = map_.GetNodeTransform(location),
          .hasBoosters = map_.IsNodeHasBooster(location)};
}

const SagaChallengeDifficultyConfig* SagaMapMetaModel::GetChallengeDifficultyConfig(
    const SagaNode& location, std::string_view difficultyId) const {
  // An empty location never equals `location`, so the active quest can't be null inside this
  // branch.
  if (challenge_.CurrentLocation() == location && challenge_.CurrentDifficultyId() == difficultyId)
    return map_.FindQuestDefinition(location.zoneId, challenge_.GetActiveSagaQuest()->QuestId());
  return map_.FindChallenge(location, difficultyId);
}

std::optional<std::string> SagaMapMetaModel::FindLimit(const SagaNode& location, std::string_view difficultyId,
                                                       std::string_view type) const {
  const SagaChallengeDifficultyConfig* challenge = GetChallengeDifficultyConfig(location, difficultyId);
  const auto* limit = challenge ? FindBy(challenge->limits, type, &SagaChallengeDiffcultyLimitConfig::type) : nullptr;
  // A missing challenge, a missing limit and a limit without values all give the same empty
  // answer.
  if (!limit || limit->values.empty()) return {};
  return limit->values.front();
}

std::optional<Decimal> SagaMapMetaModel::GetMinBet(const SagaNode& location, std::string_view difficultyId) const {
  const std::optional<std::string> value = FindLimit(location, difficultyId, "MinBet");
  const std::optional<Decimal> bet = value ? Decimal::Parse(*value) : std::nullopt;
  return bet ? std::optional(bet->Truncate()) : std::nullopt;
}

std::optional<std::string> SagaMapMetaModel::GetRequiredGame(const SagaNode& location,
                                                             std::string_view difficultyId) const {
  return FindLimit(location, difficultyId, "Game");
}

}  // namespace velkor::meta
