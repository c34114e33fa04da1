#pragma once

#include "base/containers/ordered_map.h"
#include "config/asset_data.h"
#include "engine/math.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"

#include <memory>
#include <string>
#include <vector>

/// The documents of the saga. An asset that a document doesn't name is empty.
namespace velkor::meta {

struct NodeTransformData {
  Vector3 offset, scale{1, 1, 1};
};

struct BackgroundData {
  config::AssetData prefab;
  Vector3 offset, scale{1, 1, 1};
};

struct SagaMapNodeConfig {
  std::string nodeId;           // unique across the map
  bool overridePreset = false;  // placed by `transform` instead of by the zone's preset
  NodeTransformData transform;
  std::string displayIndex;
  std::string parentNodeId;  // of a branch node: the main node that unlocks it
  std::string nextNodeId;    // where the next one in play order isn't the next in the list
};

struct SagaMapZoneConfig {
  std::string zoneId, zonePresetId;
  std::string zoneElementId;          // its page document
  std::string zoneChallengesInAppId;  // its challenge document; may be empty
  float zoneHeight = 0, zoneWidth = 2520;
  config::AssetData zoneLogo;
  std::string firstNodeId, lastNodeId;
  BackgroundData background, loadingBackground;
  std::vector<SagaMapNodeConfig> nodes;  // none in a filler zone
};

struct ZonePresetData {
  std::vector<NodeTransformData> nodePresets;  // by the position in a zone's list
};

struct DifficultyData {
  std::string difficultyId;
  config::AssetData prefab;  // of a node whose highest completed difficulty this is
};

struct SagaTaskTypeConfig {
  config::AssetData iconPrefab;
};

struct BoosterRewardNode {
  std::string nodeId, pairId;
};

/// Keys of `SagaMapClientConfig::mapNodeOverridePrefabs`.
struct MapNodeOverridePrefabsPair {
  std::string active, locked;
};

/// The document "SagaMapClient".
struct SagaMapClientConfig {
  float downloadWaitTime = 0;
  config::AssetData mapPrefab, lockedNodePrefab, unlockedNodePrefab;
  OrderedMap<std::string, SagaTaskTypeConfig> taskTypes, limitTypes;
  std::vector<SagaMapZoneConfig> zones;  // from the start of the journey to its end
  std::vector<DifficultyData> difficulties;
  OrderedMap<std::string, ZonePresetData> zonePresets;
  OrderedMap<std::string, config::AssetData> gameIcons;
  std::string bottomDummyZoneId, topDummyZoneId;
  SagaNode startNode;
  std::vector<SagaNode> challengeLeaderboardBlacklist;
  std::vector<std::string> zoneLeaderboardBlacklist;
  std::vector<BoosterRewardNode> boosterRewardNodes;
  OrderedMap<std::string, config::AssetData> mapNodeOverridePrefabs;
  OrderedMap<std::string, MapNodeOverridePrefabsPair> mapNodeOverridePrefabsPairs;
};
void Describe(Fields& f, SagaMapClientConfig& c);

/// A zone's page document.
struct SagaMapPageConfig {
  config::AssetData pagePrefab;
  std::shared_ptr<const ui::ElementConfig> element;
};
void Describe(Fields& f, SagaMapPageConfig& c);

/// The document "SagaClientOptions": what follows a challenge. A number is a switch with three positions: 2 is on, 1 is
/// on while the slot was spinning automatically, 0 is off.
struct SagaClientOptionsConfig {
  bool autoStartAfterUnlock = false, autoStartIfLevelOneUnlock = false, autoStartOnSession = false;
  int autoStartAfterSuccess = 0, autoRetryAfterFailure = 0;
  int showChallengeAfterFailure = 0, showChallengeAfterSuccess = 0;
  bool showZoneUnlockDialog = false, showZoneCompleteAwardDialog = false, showMiniMapDialog = false;
  bool showBoosterAwardingFelganDialog = false, showBoosterAwardingBeforeUnlocking = false;
  int autoDismissSuccessDialog = 0, autoDismissAwardsDialog = 0, autoDismissNextChallengeDialog = 0;
  int autoDismissFailureDialog = 0, autoDismissChallengeDialogAfterFailure = 0, autoDismissFinalNodeDialog = 0;
  int autoDismissZoneUnlockDialog = 0, autoDismissZoneCompleteAwardDialog = 0, autoDismissMiniMapDialog = 0;
};
void Describe(Fields& f, SagaClientOptionsConfig& c);

struct SagaChallengeDiffcultyTaskConfig {
  std::string taskId;  // of the quest's task
  std::string type;
  std::string key, calloutKey;  // text keys
  std::vector<std::string> values;
};

struct SagaChallengeDiffcultyLimitConfig {
  std::string type;  // the first value of "MinBet" is the bet, that of "Game" the game's id
  std::string gameId, key;
  std::vector<std::string> values;
};

/// One challenge.
struct SagaChallengeDifficultyConfig {
  std::string awardType;
  std::vector<SagaChallengeDiffcultyLimitConfig> limits;
  std::vector<SagaChallengeDiffcultyTaskConfig> tasks;
};

struct SagaChallengeDiffycultyMapConfig {
  std::string questDefinitionId;
};

struct SagaChallengeNodeConfig {
  std::string challengeDisplayString;
  OrderedMap<std::string, SagaChallengeDiffycultyMapConfig> difficulties;  // the easiest first
};

/// A zone's challenge document.
struct SagaChallengeZoneConfig {
  OrderedMap<std::string, SagaChallengeNodeConfig> nodes;
  OrderedMap<std::string, SagaChallengeDifficultyConfig> questDefinitions;
};
void Describe(Fields& f, SagaChallengeZoneConfig& c);

}  // namespace velkor::meta
