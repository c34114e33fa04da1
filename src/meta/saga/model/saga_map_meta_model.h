#pragma once

#include "base/async/subscription.h"
#include "base/decimal.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_map.h"
#include "network/models/award_info.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// What the map shows for a node.
struct SagaMapNodeClientState {
  SagaNode location;
  config::AssetData currentPrefab;
  bool isLocked = false;
  std::string maxPlayableDifficultyId;
  std::string maxCompletedDifficultyId;  // empty while nothing is completed
  NodeTransformData transform;
  bool hasBoosters = false;
};

/// A developer's values for the next animation of the mini map.
struct SagaAnimationDebug {
  std::string difficultyIdA, difficultyIdB;
  bool nodeAChanged = false, nodeBChanged = false;
};

/// The rules of the journey: how far the player may play, what is locked, and which challenge comes next. Every answer
/// is computed from the map and the progress when it is asked for.
class SagaMapMetaModel {
 public:
  INJECT(SagaMapMetaModel(const SagaMap& map, const SagaMetaModel& progress, const SagaQuestModel& challenge,
                          network::CommonResponseProcessor& common, EventManager& events));

  const SagaMap& Map() const { return map_; }

  // Not `IsValid` when there is no map.
  SagaNode GetFurthestPlayableLocation() const;
  /// That of the challenge in progress, or else the furthest playable one.
  SagaNode TargetLocation() const;
  /// What to offer the player there: the first main node from `location` on with a challenge that isn't completed, or
  /// else the last open one of the others. `location` itself when all are completed.
  SagaNode FindUnfinishedLocation(const SagaNode& location) const;

  /// A branch node opens when its parent is completed, a main node when the player has come that far.
  bool IsNodeLocked(const SagaNode& location) const;
  bool IsNodeCompleted(const SagaNode& location) const;
  /// In ascending order.
  std::vector<std::string> GetNodeCompletedDifficultyIds(const SagaNode& location) const;
  /// The first that isn't completed, or else the last. Empty for a node without challenges.
  std::string GetNodeMaxPlayableDifficultyId(const SagaNode& location) const;
  SagaMapNodeClientState GetNodeClientState(const SagaNode& location) const;

  /// For the challenge in progress, the one that the server assigned. Null when there is none.
  const SagaChallengeDifficultyConfig* GetChallengeDifficultyConfig(const SagaNode& location,
                                                                    std::string_view difficultyId) const;
  // Two of its limits, if it has them.
  std::optional<Decimal> GetMinBet(const SagaNode& location, std::string_view difficultyId) const;
  /// The name of the only game that counts.
  std::optional<std::string> GetRequiredGame(const SagaNode& location, std::string_view difficultyId) const;

  // Set by replies, and cleared by whoever has presented them.
  bool sagaZoneComplete = false, unlockedSagaZone = false;
  std::optional<network::AwardInfo> sagaZoneCompleteAward;

  // The mini map's animation leads from node A, whose difficulty was completed, to node B.
  std::optional<SagaMapNodeClientState> nodeStateA, nodeStateB;
  std::string difficultyForAnimation;

  // For developers.
  std::optional<SagaAnimationDebug> animationDebug;  // cleared by the animation that uses it
  std::optional<SagaNode> cheatUnlockedNode;         // main nodes up to here count as playable

 private:
  /// The first value of the first limit of that type.
  std::optional<std::string> FindLimit(const SagaNode& location, std::string_view difficultyId,
                                       std::string_view type) const;

  const SagaMap& map_;
  const SagaMetaModel& progress_;
  const SagaQuestModel& challenge_;
  Subscription replies_, reset_;
};

}  // namespace velkor::meta
