/*
 * Answers questions about the saga's layout and challenges from the documents last handed to
 * SetDocuments. Zones and nodes are listed in order, so positions in the lists serve to compare
 * places and to find the next and the previous one. Lookups whose names start with Find return
 * null for something missing, whereas those that get the config of a zone, a node or a type throw
 * a ConfigException. Raw pointers and references handed out point into the current documents, so
 * they should not be kept across another SetDocuments.
 */
#include "meta/saga/model/saga_map.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/log/log.h"

#include <utility>

namespace velkor::meta {

// Installing an empty set at once lets lookups before the first load find an empty map rather than
// a null one.
SagaMap::SagaMap(Named<Logger, "SAGA"> log) : log_(log) { SetDocuments({}); }

void SagaMap::SetDocuments(SagaDocuments documents) {
  if (documents.map && !documents.map->startNode.IsValid()) {
    log_.Error("The saga map has no start node.");
    // The whole set is dropped, pages and challenges included, so that no part of it is used
    // without its map.
    documents = {};
  }
  // Empty documents take the place of a missing map or missing options, so later lookups need no
  // null check for them.
  if (!documents.map) documents.map = std::make_shared<SagaMapClientConfig>();
  if (!documents.options) documents.options = std::make_shared<SagaClientOptionsConfig>();
  documents_ = std::move(documents);
  // The index holds pointers into the zones' node lists, so it is rebuilt once the new documents
  // are in place. If two nodes had the same id, the later one would win.
  nodes_.Clear();
  for (const SagaMapZoneConfig& zone : Config().zones) {
    for (const SagaMapNodeConfig& node : zone.nodes) nodes_[node.nodeId] = &node;
  }
}

std::shared_ptr<const SagaMapPageConfig> SagaMap::FindPage(std::string_view zoneId) const {
  const auto* page = documents_.pages.Find(zoneId);
  // A zone without an entry and one whose entry is null look the same to the caller.
  return page ? *page : nullptr;
}

const SagaMapZoneConfig* SagaMap::FindZone(std::string_view zoneId) const {
  return FindBy(Config().zones, zoneId, &SagaMapZoneConfig::zoneId);
}

const SagaMapZoneConfig& SagaMap::GetZoneConfig(std::string_view zoneId) const {
  if (const SagaMapZoneConfig* zone = FindZone(zoneId)) return *zone;
  throw ConfigException(fmt::format("Could not find zone config with zone id '{}'.", zoneId));
}

// Searches by node id alone and ignores the zone, which is why the ids must be unique across the
// map.
const SagaMapNodeConfig& SagaMap::GetNodeConfig(std::string_view nodeId) const {
  if (const auto* node = nodes_.Find(nodeId)) return **node;
  throw ConfigException(fmt::format("GetNodeConfig null nodeId = {}", nodeId));
}

int SagaMap::IndexOfZone(std::string_view zoneId) const {
  const SagaMapZoneConfig* zone = FindZone(zoneId);
  // The zone found is an element of the vector, so its distance from the first element is the
  // index. IndexInZone works the same way.
  return zone ? static_cast<int>(zone - Config().zones.data()) : -1;
}

int SagaMap::IndexInZone(const SagaNode& location) const {
  const SagaMapZoneConfig* zone = FindZone(location.zoneId);
  const SagaMapNodeConfig* node = zone ? FindBy(zone->nodes, location.nodeId, &SagaMapNodeConfig::nodeId) : nullptr;
  return node ? static_cast<int>(node - zone->nodes.data()) : -1;
}

SagaNodeType SagaMap::GetNodeType(const SagaNode& location) const {
  return GetNodeConfig(location.nodeId).parentNodeId.empty() ? SagaNodeType::Main : SagaNodeType::Branch;
}

// Negative when the first place comes earlier, zero when both are the same. Within one zone the
// node positions decide, otherwise those of the zones: positions 1 and 3 give -2. A position not
// found counts as -1 and so sorts ahead of the known ones.
int SagaMap::CompareNodeLocation(const SagaNode& a, const SagaNode& b) const {
  return a.zoneId == b.zoneId ? IndexInZone(a) - IndexInZone(b) : IndexOfZone(a.zoneId) - IndexOfZone(b.zoneId);
}

// Walks from the zone in the direction of the step and passes over filler zones, which have no
// nodes. With a zone, a filler and another zone in the list, step 1 from the first gives the
// third. The result is null past either end or for an unknown zone. The step must not be zero, or
// the walk would not advance.
const SagaMapZoneConfig* SagaMap::FindNeighbour(std::string_view zoneId, int step) const {
  const std::vector<SagaMapZoneConfig>& zones = Config().zones;
  const int start = IndexOfZone(zoneId);
  if (start < 0) return nullptr;
  for (int index = start + step; index >= 0 && index < std::ssize(zones); index += step) {
    if (!zones[index].nodes.empty()) return &zones[index];
  }
  return nullptr;
}

std::optional<SagaNode> SagaMap::GetNextLocation(const SagaNode& location) const {
  const SagaMapNodeConfig& node = GetNodeConfig(location.nodeId);
  // An explicit successor wins over the order of the list and is taken to be in the same zone.
  if (!node.nextNodeId.empty()) return SagaNode{location.zoneId, node.nextNodeId};
  const SagaMapZoneConfig& zone = GetZoneConfig(location.zoneId);
  // The zone ends at lastNodeId even when more nodes follow in the list. With n1, n2, n3 and n2 as
  // the last node, n1 leads to n2, and n2 to the first node of the next zone that has nodes.
  if (const int next = IndexInZone(location) + 1; node.nodeId != zone.lastNodeId && next < std::ssize(zone.nodes))
    return SagaNode{zone.zoneId, zone.nodes[next].nodeId};
  if (const SagaMapZoneConfig* next = FindNeighbour(zone.zoneId, 1)) return SagaNode{next->zoneId, next->firstNodeId};
  return {};
}

std::optional<SagaNode> SagaMap::GetPreviousLocation(const SagaNode& location) const {
  const SagaMapNodeConfig& node = GetNodeConfig(location.nodeId);
  // A branch node goes back to its parent, wherever the two stand in the list. For a main node the
  // list decides, and the first node of a zone leads to the last one of the zone before.
  if (!node.parentNodeId.empty()) return SagaNode{location.zoneId, node.parentNodeId};
  const SagaMapZoneConfig& zone = GetZoneConfig(location.zoneId);
  if (const int previous = IndexInZone(location) - 1; node.nodeId != zone.firstNodeId && previous >= 0)
    return SagaNode{zone.zoneId, zone.nodes[previous].nodeId};
  if (const SagaMapZoneConfig* previous = FindNeighbour(zone.zoneId, -1))
    return SagaNode{previous->zoneId, previous->lastNodeId};
  return {};
}

std::optional<std::string> SagaMap::GetNextZoneId(std::string_view zoneId) const {
  if (!FindNeighbour(zoneId, 1)) return {};
  return Config().zones[IndexOfZone(zoneId) + 1].zoneId;
}

NodeTransformData SagaMap::GetNodeTransform(const SagaNode& location) const {
  const SagaMapNodeConfig& node = GetNodeConfig(location.nodeId);
  if (node.overridePreset) return node.transform;
  const ZonePresetData* preset = Config().zonePresets.Find(GetZoneConfig(location.zoneId).zonePresetId);
  // The position in the zone picks the preset, so the third node gets nodePresets[2]. A missing
  // preset, or one with too few entries, is logged and gives a default transform.
  if (const int index = IndexInZone(location); preset && index >= 0 && index < std::ssize(preset->nodePresets))
    return preset->nodePresets[index];
  log_.Error("OverridePreset=false and has no transform info in its own config {}", location.ToString());
  return {};
}

const config::AssetData* SagaMap::FindBoosterNodePrefab(std::string_view nodeId, bool isLocked) const {
  const BoosterRewardNode* booster = FindBy(Config().boosterRewardNodes, nodeId, &BoosterRewardNode::nodeId);
  // An ordinary node ends here silently; an error is logged only for a booster node whose pair or
  // prefab can't be found.
  if (!booster) return nullptr;
  const MapNodeOverridePrefabsPair* pair = Config().mapNodeOverridePrefabsPairs.Find(booster->pairId);
  const auto* prefab = pair ? Config().mapNodeOverridePrefabs.Find(isLocked ? pair->locked : pair->active) : nullptr;
  if (!prefab) log_.Error("The booster node '{}' has no template.", nodeId);
  return prefab;
}

// A node without a completed difficulty takes its booster prefab if it has one. An unlocked node
// with a completed difficulty takes that difficulty's prefab. The rest, failed lookups included,
// end with the plain locked or unlocked prefab, so a node that is locked despite a completed
// difficulty looks locked.
config::AssetData SagaMap::GetNodePrefab(bool isLocked, std::string_view maxCompletedDifficultyId,
                                         std::string_view nodeId) const {
  if (maxCompletedDifficultyId.empty()) {
    if (const config::AssetData* booster = FindBoosterNodePrefab(nodeId, isLocked)) return *booster;
  } else if (!isLocked) {
    if (const auto* difficulty = FindBy(Config().difficulties, maxCompletedDifficultyId, &DifficultyData::difficultyId))
      return difficulty->prefab;
    log_.Error("The difficulty '{}' has no node template.", maxCompletedDifficultyId);
  }
  return isLocked ? Config().lockedNodePrefab : Config().unlockedNodePrefab;
}

bool SagaMap::IsNodeHasBooster(const SagaNode& location) const {
  return FindBy(Config().boosterRewardNodes, location.nodeId, &BoosterRewardNode::nodeId) != nullptr;
}

bool SagaMap::IsLeaderboardEnabled(const SagaNode& location) const {
  // Without a map the blacklist is empty and would exclude nothing, hence the check for
  // availability.
  return IsAvailable() && !Contains(Config().challengeLeaderboardBlacklist, location);
}

const SagaChallengeZoneConfig* SagaMap::FindChallenges(std::string_view zoneId) const {
  const auto* zone = documents_.challenges.Find(zoneId);
  return zone ? zone->get() : nullptr;
}

const SagaChallengeNodeConfig* SagaMap::FindChallenges(const SagaNode& location) const {
  const SagaChallengeZoneConfig* zone = FindChallenges(location.zoneId);
  return zone ? zone->nodes.Find(location.nodeId) : nullptr;
}

std::vector<std::string> SagaMap::GetAllDifficultyIds(const SagaNode& location) const {
  std::vector<std::string> ids;
  if (const SagaChallengeNodeConfig* node = FindChallenges(location)) {
    // The ids keep the order of the document. An unknown node gives an empty list and a logged
    // error.
    for (const auto& [id, difficulty] : node->difficulties) ids.push_back(id);
  } else {
    log_.Error("GetAllDifficultyIds null {}", location.ToString());
  }
  return ids;
}

std::string SagaMap::GetNodeDisplayString(const SagaNode& location) const {
  const SagaChallengeNodeConfig* node = FindChallenges(location);
  return node ? node->challengeDisplayString : "?";
}

const SagaChallengeDifficultyConfig* SagaMap::FindChallenge(const SagaNode& location,
                                                            std::string_view difficultyId) const {
  const SagaChallengeNodeConfig* node = FindChallenges(location);
  const SagaChallengeDiffycultyMapConfig* difficulty = node ? node->difficulties.Find(difficultyId) : nullptr;
  // The difficulty holds only the id of a definition, which is then looked up in the same zone's
  // document. Several nodes can thus share one definition.
  return difficulty ? FindQuestDefinition(location.zoneId, difficulty->questDefinitionId) : nullptr;
}

const SagaChallengeDifficultyConfig* SagaMap::FindQuestDefinition(std::string_view zoneId,
                                                                  std::string_view questId) const {
  const SagaChallengeZoneConfig* zone = FindChallenges(zoneId);
  // A zone without a challenge document is allowed, so this is not logged, unlike a definition
  // missing from a document that exists.
  if (!zone) return nullptr;
  const SagaChallengeDifficultyConfig* challenge = zone->questDefinitions.Find(questId);
  if (!challenge) log_.Error("The zone '{}' has no quest definition '{}'.", zoneId, questId);
  return challenge;
}

// Throws for an unknown type, so callers get a reference without a null check. Limits have their
// own table but share the struct.
const SagaTaskTypeConfig& SagaMap::GetSagaTaskTypeConfig(std::string_view type) const {
  if (const SagaTaskTypeConfig* config = Config().taskTypes.Find(type)) return *config;
  throw ConfigException(fmt::format("GetSagaTaskTypeConfig : no task type config found in TaskTypes! {}", type));
}

const SagaTaskTypeConfig& SagaMap::GetSagaLimitTypeConfig(std::string_view type) const {
  if (const SagaTaskTypeConfig* config = Config().limitTypes.Find(type)) return *config;
  throw ConfigException(fmt::format("GetSagaLimitTypeConfig : no limit type config found in LimitTypes! {}", type));
}

}  // namespace velkor::meta
