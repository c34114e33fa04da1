#pragma once

#include "server/saga/saga_rules.h"

#include <string>
#include <string_view>

namespace velkor::server {

struct SagaProgress {
  struct Result {
    Decimal totalAward;
    int stars = 0;
  };
  struct Node {
    Decimal highScore;
    OrderedMap<std::string, Result> results;  // by difficulty
  };

  OrderedMap<std::string, Node> completedNodes;
  int attempts = 0;
};

/// What a completed challenge scores, the same for any bets. Each spin counts for so much at most that friends can
/// reach the highest score, too. The multiplier is 1 for the easiest difficulty, 2 for the next.
Decimal ScoreOf(const EndedChallenge& challenge, int multiplier);

/// A player's progress through the saga during one call. Changes are stored at once.
class Journey {
 public:
  explicit Journey(Player& player);

  /// Refuses an unknown challenge, and unless `ignoresLocks` one that the player hasn't reached.
  void Start(ChallengeId id, bool ignoresLocks);
  /// Records and pays a completed challenge. Notes either result for `AddResult`.
  void End(const EndedChallenge& challenge);
  /// Records a node, or without a node id the whole zone, up to that difficulty, and pays nothing.
  void MarkCompleted(const ChallengeId& id);
  /// Adds what has ended during this call to its common block.
  static void AddResult(Player& player, Json& common);

  // For replies.
  Json State() const;
  /// A missing value for a zone without nodes.
  Json ZoneState(std::string_view zoneId) const;
  Json NumCompletedDifficulties() const;

 private:
  /// Some from before are higher than any that can be reached now. The player begins anew with the lowest.
  void DropImpossibleScores();
  bool IsCompleted(std::string_view nodeId, std::string_view difficultyId) const;
  bool IsOpen(const ChallengeId& id) const;
  /// Its main nodes, at that difficulty.
  bool IsZoneCompleted(const SagaRules::Zone& zone, std::string_view difficultyId) const;
  /// The first main node that isn't completed; null when the zone is finished.
  const SagaRules::Node* NextNode(const SagaRules::Zone& zone) const;
  /// The first that isn't finished, or else the last.
  const SagaRules::Zone& CurrentZone() const;
  Json Complete(const EndedChallenge& challenge, const SagaRules::Challenge& rules);
  void Store();

  Player& player_;
  const SagaRules& rules_;
  SagaProgress progress_;
};

}  // namespace velkor::server
