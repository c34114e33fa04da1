/*
 * Keeps the player's progress as replies report it and answers queries from that copy. The current
 * zone and the other zones both go through `AddZone`, which stores the zone's state, merges its
 * nodes into a list across zones and may move the furthest finished location on. Queries that name
 * a zone read its latest state, while those with a node id alone read the merged list. The reset
 * signal drops everything at once.
 */
#include "meta/saga/model/saga_meta_model.h"

#include "framework/event_manager.h"
#include "meta/saga/model/saga_map.h"

#include <algorithm>

namespace velkor::meta {

SagaMetaModel::SagaMetaModel(const SagaMap& map, EventManager& events) : map_(map) {
  reset_ = events.resetSagaStateSignal.AddListener([this] { progress_ = {}; });
}

const SagaNode& SagaMetaModel::Current() const { return progress_.current ? *progress_.current : map_.GetFirstNode(); }

std::optional<SagaNode> SagaMetaModel::CurrentLocation() const {
  // Invalid when the current zone is finished, because its node id is then empty, and also when
  // the map has no start node.
  return Current().IsValid() ? std::optional(Current()) : std::nullopt;
}

int SagaMetaModel::CountOf(std::string_view difficultyId) const {
  const int* count = progress_.counts.Find(difficultyId);
  return count ? *count : 0;
}

SagaZoneState SagaMetaModel::GetZoneState(std::string_view zoneId) const {
  const SagaZoneState* zone = progress_.zones.Find(zoneId);
  return zone ? *zone : SagaZoneState{std::string(zoneId)};
}

SagaZoneNodeState SagaMetaModel::GetZoneNodeState(std::string_view nodeId) const {
  const SagaZoneNodeState* node = progress_.completedNodes.Find(nodeId);
  return node ? *node : SagaZoneNodeState();
}

bool SagaMetaModel::IsZoneComplete(std::string_view zoneId) const {
  const SagaZoneState* zone = progress_.zones.Find(zoneId);
  // A zone just begun has no completed nodes, so an empty current node alone doesn't make it
  // complete.
  return zone && !zone->completedNodes.IsEmpty() && zone->currentSagaZoneNodeId.empty();
}

std::vector<std::string> SagaMetaModel::GetNodeCompletedDifficultyIds(const SagaNode& location) const {
  std::vector<std::string> ids;
  const SagaZoneState* zone = progress_.zones.Find(location.zoneId);
  if (const SagaZoneNodeState* node = zone ? zone->completedNodes.Find(location.nodeId) : nullptr) {
    for (const auto& [id, difficulty] : node->completedDifficulties) ids.push_back(id);
  }
  // Callers take the last id as the highest, so the order is set here.
  std::ranges::sort(ids);
  return ids;
}

std::string SagaMetaModel::GetNodeStarRatting(std::string_view nodeId, std::string_view difficultyId) const {
  const SagaZoneNodeState* node = progress_.completedNodes.Find(nodeId);
  const CompleteDifficultyData* difficulty = node ? node->completedDifficulties.Find(difficultyId) : nullptr;
  return difficulty ? difficulty->starRating : "";
}

void SagaMetaModel::SetSagaState(const SagaState& state) {
  // Difficulties that the reply doesn't mention keep their earlier counts.
  for (const auto& [difficultyId, count] : state.stats.numCompletedDifficulties) progress_.counts[difficultyId] = count;
  if (!state.currentZone) return;
  AddZone(*state.currentZone);
  progress_.current = {state.currentZone->sagaZoneId, state.currentZone->currentSagaZoneNodeId};
}

void SagaMetaModel::SetOtherZonesState(const std::vector<SagaZoneState>& zones) {
  for (const SagaZoneState& zone : zones) AddZone(zone);
}

void SagaMetaModel::AddZone(const SagaZoneState& zone) {
  // The zone's state is replaced as a whole, whereas the merged list below only gains or
  // overwrites nodes.
  progress_.zones[zone.sagaZoneId] = zone;
  for (const auto& [nodeId, node] : zone.completedNodes) {
    progress_.completedNodes[nodeId] = node;
    // A node can be listed without a completed difficulty, and then it doesn't count as finished.
    if (!node.completedDifficulties.IsEmpty()) UpdateFurthestFinished({zone.sagaZoneId, nodeId});
  }
}

void SagaMetaModel::UpdateFurthestFinished(const SagaNode& finished) {
  if (!map_.HasNode(finished)) return;  // the server may know a newer map
  std::optional<SagaNode>& furthest = progress_.furthestFinished;
  // The first finished node is taken whatever its type. After that only a main node further along
  // replaces it: from n3, finishing n5 moves it, but finishing n2 or a branch node doesn't.
  if (!furthest ||
      (map_.GetNodeType(finished) == SagaNodeType::Main && map_.CompareNodeLocation(finished, *furthest) > 0))
    furthest = finished;
}

}  // namespace velkor::meta
