#pragma once

#include "base/decimal.h"
#include "base/forward.h"
#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Keeps the score of a player's quests: the campaign quest of rules/Quests.json, and one saga challenge at a time.
namespace velkor::server {

class Player;
class SlotMachine;
struct World;

/// What a task counts.
enum class TaskType {
  Spin,       // paid spins
  Win,        // spins that win
  WinAmount,  // what the reels have won in all, in bets
  BigWin,     // spins that win `times` the bet or more
  Symbol,     // a `symbol` on the reels; also "Wild" and "Scatter", whatever the game calls them
  FreeSpins,  // free spins played
};
ENUM_NAMES(TaskType, Spin, Win, WinAmount, BigWin, Symbol, FreeSpins)

/// { "TaskId": "t1", "Type": "Symbol", "Goal": 12, "Symbol": "Wild" }
struct TaskRules {
  std::string taskId;
  TaskType type = TaskType::Spin;
  int goal = 1;
  std::string symbol = {};
  int times = 5;
};
void Describe(Fields& f, TaskRules& t);

/// A saga challenge. Spins in another game or below the least bet don't count, nor use up spins.
struct ChallengeRules {
  std::vector<TaskRules> tasks;
  std::optional<int> spins;  // paid ones
  Decimal minBet;
  std::string game;  // any if empty
  std::optional<TimeSpan> duration;
  double wildChance = 0;  // of a challenge wild in a paid spin; it adds a tenth of its goal to the first open task
};
void Describe(Fields& f, ChallengeRules& c);  // "Tasks", "Spins", "MinBet", "Game", "Duration", "WildChance"

struct ChallengeId {
  std::string zoneId, nodeId, difficultyId;
  int round = 0;  // counts the attempts on the map, by which clients tell them apart; 0 for one without the map
};

/// For `World::onChallengeEnded`, which is called before the reply's common block is made.
struct EndedChallenge {
  ChallengeId id;
  bool isCompleted = false;  // or else out of spins or time
  int spinsPlayed = 0;
  std::optional<int> spinsRemaining;
  Decimal totalBet;
  Decimal betsWon;      // the sum of all wins, each in bets of its spin
  double progress = 0;  // the mean of its tasks, from 0 to 1
};

/// Replaces the running challenge, which ends without a result. One of the map goes on by its latest rules, since
/// clients show these.
void StartChallenge(Player& player, const ChallengeId& id, const ChallengeRules& rules);
/// A cheat: the next spin that counts completes the running challenge. Refuses when there is none.
void FillChallengeTasks(Player& player);
std::optional<ChallengeId> RunningChallenge(const Player& player);

/// "QuestsV2" of replies.
Json QuestsBlock(Player& player);
/// Scores the machine's last round, and adds the quests' events to its reply. `paidBet` is 0 for tumbles and free
/// spins.
void ScoreQuests(World& world, Player& player, std::string_view gameId, const SlotMachine& machine,
                 const Decimal& paidBet, Json& reply);

}  // namespace velkor::server
