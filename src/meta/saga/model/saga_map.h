#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_configs.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// A document that can't be loaded is null.
struct SagaDocuments {
  std::shared_ptr<const SagaMapClientConfig> map;
  std::shared_ptr<const ui::ElementConfig> frameContent;
  std::shared_ptr<const SagaClientOptionsConfig> options;
  // By zone id.
  OrderedMap<std::string, std::shared_ptr<const SagaChallengeZoneConfig>> challenges;
  OrderedMap<std::string, std::shared_ptr<const SagaMapPageConfig>> pages;
};

/// What the saga's documents say, the same for every player. The map is empty in an edition without the saga, and when
/// its document can't be loaded. `Get…Config` throws a `ConfigException` for an unknown id. What is returned lasts
/// until the next restart.
class SagaMap {
 public:
  INJECT(SagaMap(Named<Logger, "SAGA"> log));

  /// A map without a valid start node is logged and counts as missing.
  void SetDocuments(SagaDocuments documents);
  /// Whether there is a saga to play.
  bool IsAvailable() const { return !Config().zones.empty(); }

  const SagaMapClientConfig& Config() const { return *documents_.map; }
  const SagaClientOptionsConfig& Options() const { return *documents_.options; }
  // Null when the document is missing.
  std::shared_ptr<const ui::ElementConfig> MapContentElementConfig() const { return documents_.frameContent; }
  std::shared_ptr<const SagaMapPageConfig> FindPage(std::string_view zoneId) const;

  const SagaMapZoneConfig* FindZone(std::string_view zoneId) const;
  const SagaMapZoneConfig& GetZoneConfig(std::string_view zoneId) const;
  const SagaMapNodeConfig& GetNodeConfig(std::string_view nodeId) const;
  bool HasNode(const SagaNode& location) const { return IndexInZone(location) >= 0; }
  /// The position in its zone's list, or -1.
  int IndexInZone(const SagaNode& location) const;
  SagaNodeType GetNodeType(const SagaNode& location) const;
  const SagaNode& GetFirstNode() const { return Config().startNode; }

  /// Negative, 0 or positive as `a` lies before, at or after `b` in the lists of zones and nodes. What isn't listed
  /// lies before all that is.
  int CompareNodeLocation(const SagaNode& a, const SagaNode& b) const;
  // In play order, which passes over filler zones. Empty at the ends of the map.
  std::optional<SagaNode> GetNextLocation(const SagaNode& location) const;
  std::optional<SagaNode> GetPreviousLocation(const SagaNode& location) const;
  /// Empty for the zone of the map's last node.
  std::optional<std::string> GetNextZoneId(std::string_view zoneId) const;

  /// Where the node is on its zone's page.
  NodeTransformData GetNodeTransform(const SagaNode& location) const;
  /// The template for a node in that state. `maxCompletedDifficultyId` is empty while nothing is completed.
  config::AssetData GetNodePrefab(bool isLocked, std::string_view maxCompletedDifficultyId,
                                  std::string_view nodeId) const;
  bool IsNodeHasBooster(const SagaNode& location) const;
  bool IsLeaderboardEnabled(const SagaNode& location) const;

  /// The easiest first. Empty, and logged, for a node without challenges.
  std::vector<std::string> GetAllDifficultyIds(const SagaNode& location) const;
  /// "?" for a node without challenges.
  std::string GetNodeDisplayString(const SagaNode& location) const;
  // Null when there is none. For what the player sees, ask `SagaMapMetaModel::GetChallengeDifficultyConfig`.
  const SagaChallengeZoneConfig* FindChallenges(std::string_view zoneId) const;
  const SagaChallengeDifficultyConfig* FindChallenge(const SagaNode& location, std::string_view difficultyId) const;
  const SagaChallengeDifficultyConfig* FindQuestDefinition(std::string_view zoneId, std::string_view questId) const;
  const SagaTaskTypeConfig& GetSagaTaskTypeConfig(std::string_view type) const;
  const SagaTaskTypeConfig& GetSagaLimitTypeConfig(std::string_view type) const;

 private:
  int IndexOfZone(std::string_view zoneId) const;
  /// The nearest zone with nodes in that direction, or null.
  const SagaMapZoneConfig* FindNeighbour(std::string_view zoneId, int step) const;
  const config::AssetData* FindBoosterNodePrefab(std::string_view nodeId, bool isLocked) const;
  const SagaChallengeNodeConfig* FindChallenges(const SagaNode& location) const;

  Logger& log_;
  SagaDocuments documents_;  // `map` and `options` are never null
  OrderedMap<std::string, const SagaMapNodeConfig*> nodes_;
};

}  // namespace velkor::meta
