/*
 * Binds the keys of the saga's documents to the fields of their structs, one Describe overload per
 * struct, with the larger documents built from the overloads for their parts. Besides its key, a
 * field can carry a rule: Defines marks a collection as the source of ids of some kind, and Names
 * marks a value as such an id. The kinds reach across documents, so a challenge can name an icon
 * that the map document supplies. A kind has to be spelled the same wherever it is used.
 */
#include "meta/saga/model/saga_configs.h"

#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"
#include "ui/elements/element_config.h"

#include <fmt/format.h>

namespace velkor::meta {

std::string SagaNode::ToString() const { return fmt::format("SagaNode(ZoneId: '{}', NodeId: '{}')", zoneId, nodeId); }

// Both ids are required here, unlike the fields in the rest of these documents. The start node and
// the entries of the challenge leaderboard's blacklist are read this way.
void Describe(Fields& f, SagaNode& n) { f.Required("ZoneId", n.zoneId).Required("NodeId", n.nodeId); }

void Describe(Fields& f, NodeTransformData& t) { f("Offset", t.offset)("Scale", t.scale); }

void Describe(Fields& f, BackgroundData& b) { f("Prefab", b.prefab)("Offset", b.offset)("Scale", b.scale); }

void Describe(Fields& f, SagaMapNodeConfig& n) {
  // The same Fields object is passed on, so Offset and Scale are keys of the node itself and not
  // of a nested object. SagaMap uses them only when OverridePreset is set.
  Describe(f, n.transform);
  f("NodeId", n.nodeId, Names<"saga node">)("OverridePreset", n.overridePreset)("DisplayIndex", n.displayIndex);
  f("ParentNodeId", n.parentNodeId, Names<"saga node">)("NextNodeId", n.nextNodeId, Names<"saga node">);
}

void Describe(Fields& f, SagaMapZoneConfig& z) {
  f("ZoneId", z.zoneId)("ZonePresetId", z.zonePresetId)("ZoneElementId", z.zoneElementId);
  f("ZoneChallengesInAppId", z.zoneChallengesInAppId);
  f("ZoneHeight", z.zoneHeight, Positive)("ZoneWidth", z.zoneWidth, Positive);
  f("ZoneLogo", z.zoneLogo)("FirstNodeId", z.firstNodeId, Names<"saga node">);
  f("LastNodeId", z.lastNodeId, Names<"saga node">);
  f("Background", z.background)("LoadingBackground", z.loadingBackground)("Nodes", z.nodes);
}

void Describe(Fields& f, ZonePresetData& p) { f("NodePresets", p.nodePresets); }

void Describe(Fields& f, DifficultyData& d) { f("DifficultyId", d.difficultyId)("Prefab", d.prefab); }

void Describe(Fields& f, SagaTaskTypeConfig& t) { f("IconPrefab", t.iconPrefab); }

void Describe(Fields& f, BoosterRewardNode& n) {
  // The pair id leads on in two steps: the pair gives one name for the active and one for the
  // locked state, and these are keys of MapNodeOverridePrefabs.
  f("NodeId", n.nodeId, Names<"saga node">)("PairId", n.pairId, Names<"node prefab pair">);
}

void Describe(Fields& f, MapNodeOverridePrefabsPair& p) {
  f("Active", p.active, Names<"node prefab">)("Locked", p.locked, Names<"node prefab">);
}

void Describe(Fields& f, SagaMapClientConfig& c) {
  f("DownloadWaitTime", c.downloadWaitTime)("MapPrefab", c.mapPrefab);
  f("LockedNodePrefab", c.lockedNodePrefab)("UnlockedNodePrefab", c.unlockedNodePrefab);
  // The keys of these three tables are what the challenge documents refer to as task type, limit
  // type and game id.
  f("TaskTypes", c.taskTypes, DefinesForAll<"icon in TaskTypes">);
  f("LimitTypes", c.limitTypes, DefinesForAll<"icon in LimitTypes">);
  f("GameIcons", c.gameIcons, DefinesForAll<"icon in GameIcons">);
  // Zones are a list without keys, so the rule also names the field that holds the id.
  f("Zones", c.zones, Defines<"map zone", "ZoneId">)("Difficulties", c.difficulties)("ZonePresets", c.zonePresets)(
      "StartNode", c.startNode);
  f("BottomDummyZoneId", c.bottomDummyZoneId, Names<"map zone">);
  f("TopDummyZoneId", c.topDummyZoneId, Names<"map zone">);
  f("ChallengeLeaderboardBlacklist", c.challengeLeaderboardBlacklist);
  f("ZoneLeaderboardBlacklist", c.zoneLeaderboardBlacklist, Names<"map zone">);
  f("BoosterRewardNodes", c.boosterRewardNodes);
  f("MapNodeOverridePrefabs", c.mapNodeOverridePrefabs, Defines<"node prefab">);
  f("MapNodeOverridePrefabsPairs", c.mapNodeOverridePrefabsPairs, Defines<"node prefab pair">);
}

void Describe(Fields& f, SagaMapPageConfig& c) { f("PagePrefab", c.pagePrefab)("Element", c.element); }

void Describe(Fields& f, SagaClientOptionsConfig& c) {
  f("AutoStartAfterUnlock", c.autoStartAfterUnlock)("AutoStartIfLevelOneUnlock", c.autoStartIfLevelOneUnlock);
  f("AutoStartOnSession", c.autoStartOnSession);
  f("AutoStartAfterSuccess", c.autoStartAfterSuccess)("AutoRetryAfterFailure", c.autoRetryAfterFailure);
  f("ShowChallengeAfterFailure", c.showChallengeAfterFailure)("ShowChallengeAfterSuccess", c.showChallengeAfterSuccess);
  f("ShowZoneUnlockDialog", c.showZoneUnlockDialog)("ShowZoneCompleteAwardDialog", c.showZoneCompleteAwardDialog);
  f("ShowMiniMapDialog", c.showMiniMapDialog)("ShowBoosterAwardingFelganDialog", c.showBoosterAwardingFelganDialog);
  f("ShowBoosterAwardingBeforeUnlocking", c.showBoosterAwardingBeforeUnlocking);
  f("AutoDismissSuccessDialog", c.autoDismissSuccessDialog)("AutoDismissAwardsDialog", c.autoDismissAwardsDialog);
  f("AutoDismissNextChallengeDialog", c.autoDismissNextChallengeDialog);
  f("AutoDismissFailureDialog", c.autoDismissFailureDialog);
  f("AutoDismissChallengeDialogAfterFailure", c.autoDismissChallengeDialogAfterFailure);
  f("AutoDismissFinalNodeDialog", c.autoDismissFinalNodeDialog);
  f("AutoDismissZoneUnlockDialog", c.autoDismissZoneUnlockDialog);
  f("AutoDismissZoneCompleteAwardDialog", c.autoDismissZoneCompleteAwardDialog);
  f("AutoDismissMiniMapDialog", c.autoDismissMiniMapDialog);
}

void Describe(Fields& f, SagaChallengeDiffcultyTaskConfig& t) {
  f("TaskId", t.taskId)("Type", t.type, Names<"icon in TaskTypes">)("Key", t.key)("CalloutKey", t.calloutKey);
  f("Values", t.values);
}

void Describe(Fields& f, SagaChallengeDiffcultyLimitConfig& l) {
  // Two rules are joined for the game: the id must be that of a game and also have an entry in
  // GameIcons.
  f("Type", l.type, Names<"icon in LimitTypes">)("GameId", l.gameId, Names<"game"> & Names<"icon in GameIcons">);
  f("Key", l.key)("Values", l.values);
}

void Describe(Fields& f, SagaChallengeDifficultyConfig& c) {
  f("AwardType", c.awardType)("Limits", c.limits)("Tasks", c.tasks);
}

void Describe(Fields& f, SagaChallengeDiffycultyMapConfig& d) {
  // SagaMap looks the definition up in the document of the same zone, so a zone's document has to
  // bring the challenges its own nodes use.
  f("QuestDefinitionId", d.questDefinitionId, Names<"challenge">);
}

void Describe(Fields& f, SagaChallengeNodeConfig& n) {
  f("ChallengeDisplayString", n.challengeDisplayString)("Difficulties", n.difficulties);
}

void Describe(Fields& f, SagaChallengeZoneConfig& c) {
  // For Nodes the rule concerns the keys, which are node ids. The keys of QuestDefinitions are the
  // ids that the difficulties refer to.
  f("Nodes", c.nodes, Names<"saga node">)("QuestDefinitions", c.questDefinitions, Defines<"challenge">);
}

}  // namespace velkor::meta
