#pragma once

#include "base/random.h"
#include "server/quests/played_round.h"
#include "server/quests/quest_engine.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::server {

struct ChallengeRecord {
  /// Keeps what the player has reached.
  void SetRules(const ChallengeRules& latest);

  EndedChallenge result;
  ChallengeRules rules;
  DateTime startTime;
  std::vector<int> counts;  // by task
  Decimal spinWin;          // of the last spin with its tumbles
  bool spinCounts = false;  // the last spin was within the limits
};

/// The saga challenge that the player is at.
class Challenge {
 public:
  explicit Challenge(Player& player);
  static std::optional<ChallengeId> FindRunning(const Player& player);

  bool IsActive() const { return record_.has_value(); }
  const ChallengeId& Id() const { return record_->result.id; }
  std::string QuestId() const;
  void Start(const ChallengeId& id, const ChallengeRules& rules);
  void Cancel();
  /// Fails a challenge whose time is up, and returns its last event; otherwise a missing value.
  Json Expire();
  /// The round's event; a missing value when it doesn't count.
  Json Score(const PlayedRound& played, Random& random);
  Json State() const;
  void FillTasks();

 private:
  /// The record's sums before this round.
  struct Before {
    Decimal spinWin, betsWon;
  };
  int Measure(const TaskRules& task, const PlayedRound& played, const Before& before) const;
  Json AdvanceTasks(const PlayedRound& played, const Before& before, bool hasWild);
  double Progress() const;
  int Points() const;
  Json Event() const;
  void End(bool isCompleted);
  void Save();

  Player& player_;
  std::optional<ChallengeRecord> record_;
};

}  // namespace velkor::server
