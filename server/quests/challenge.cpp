/*
 * Tracks one challenge per player: a list of tasks with goals, optionally limited by spins and
 * time. The constructor loads the record and refreshes its rules, Score feeds it one round at a
 * time, and End removes it and reports the result to the world's callback. Most methods read the
 * record without checking, so callers need IsActive first. Tumbles belong to the spin before them,
 * which is why the record carries that spin's win and whether it counts from one request to the
 * next.
 */
#include "server/quests/challenge.h"

#include "base/reflect/field_rules.h"
#include "server/world.h"

#include <algorithm>

namespace velkor::server {

namespace {

constexpr std::string_view kArea = "Challenge";
constexpr int kTotalPoints = 100, kWildsPerGoal = 10;

// "Wild" and "Scatter" are resolved before the game's own names, so a symbol that bears one of
// these names is not looked up in the list. An unknown name is searched for as kNoSymbol.
int CountSymbols(const PlayedRound& played, const std::string& name) {
  const SlotRules& rules = played.rules;
  const auto named = std::ranges::find(rules.symbols, name);
  const int symbol = name == "Wild"                 ? rules.wild
                     : name == "Scatter"            ? rules.scatter
                     : named != rules.symbols.end() ? static_cast<int>(named - rules.symbols.begin())
                                                    : SlotRules::kNoSymbol;
  return static_cast<int>(played.round.grid.Find(symbol).size());
}

// Progress divides by each goal and by the number of tasks, so both must be above 0 for any rules
// that enter a record.
bool CanBePlayed(const ChallengeRules& rules) {
  return !rules.tasks.empty() && std::ranges::all_of(rules.tasks, [](const TaskRules& task) { return task.goal > 0; });
}

}  // namespace

void Describe(Fields& f, TaskRules& t) {
  f("TaskId", t.taskId)("Type", t.type)("Goal", t.goal, Positive)("Symbol", t.symbol)("Times", t.times, Positive);
}

void Describe(Fields& f, ChallengeRules& c) {
  f("Tasks", c.tasks, Defines<"task", "TaskId">)("Spins", c.spins, Positive)("MinBet", c.minBet, NotNegative);
  f("Game", c.game, Names<"slot machine">)("Duration", c.duration)("WildChance", c.wildChance, Share);
}

void Describe(Fields& f, ChallengeRecord& r) {
  EndedChallenge& result = r.result;
  f("ZoneId", result.id.zoneId)("NodeId", result.id.nodeId)("DifficultyId", result.id.difficultyId);
  f("Round", result.id.round)("SpinsPlayed", result.spinsPlayed)("SpinsRemaining", result.spinsRemaining);
  f("TotalBet", result.totalBet)("BetsWon", result.betsWon)("Rules", r.rules)("StartTime", r.startTime);
  f("Counts", r.counts)("SpinWin", r.spinWin)("SpinCounts", r.spinCounts);
}

// Counts belong to tasks by position: added tasks start at 0, and counts past the end are dropped.
// Remaining spins are reckoned anew from those played, so 8 played of 20 leaves 12, and a limit
// cut to 5 leaves 0 rather than -3.
void ChallengeRecord::SetRules(const ChallengeRules& latest) {
  rules = latest;
  counts.resize(rules.tasks.size());
  for (size_t index = 0; index < counts.size(); ++index)
    counts[index] = std::min(counts[index], rules.tasks[index].goal);
  result.spinsRemaining.reset();
  if (rules.spins) result.spinsRemaining = std::max(*rules.spins - result.spinsPlayed, 0);
}

Challenge::Challenge(Player& player) : player_(player), record_(player.Load<std::optional<ChallengeRecord>>(kArea)) {
  // Round 0 keeps the rules it was started with. For others the latest rules are looked up, and a
  // challenge that is gone or can't be played is dropped from this object.
  if (!record_ || Id().round == 0) return;
  if (const ChallengeRules* rules = player.GetWorld().findChallenge(Id()); rules && CanBePlayed(*rules)) {
    record_->SetRules(*rules);
  } else {
    record_.reset();
  }
}

// Reads the stored id alone, without refreshing rules or checking the time, so it can also name a
// challenge that Expire would end.
std::optional<ChallengeId> Challenge::FindRunning(const Player& player) {
  const auto record = player.Load<std::optional<ChallengeRecord>>(kArea);
  return record ? std::optional(record->result.id) : std::nullopt;
}

void Challenge::Save() { player_.Store(kArea, record_); }

std::string Challenge::QuestId() const { return fmt::format("{}_{}", Id().nodeId, Id().difficultyId); }

void Challenge::Start(const ChallengeId& id, const ChallengeRules& rules) {
  if (!CanBePlayed(rules)) throw Refusal(500, "A challenge needs tasks, each with a goal.");
  ChallengeRecord& record = record_.emplace();
  record.result.id = id;
  record.SetRules(rules);
  record.startTime = player_.GetWorld().clock.UtcNow();
  Save();
}

void Challenge::Cancel() {
  record_.reset();
  Save();
}

// The result is copied and the progress taken while the record exists, since Cancel clears it. The
// callback runs last, after the empty record is stored, so a challenge it starts isn't
// overwritten. Callers build their event beforehand and must not save afterwards.
void Challenge::End(bool isCompleted) {
  EndedChallenge result = record_->result;
  result.isCompleted = isCompleted;
  result.progress = Progress();
  Cancel();
  if (const auto& onEnded = player_.GetWorld().onChallengeEnded) onEnded(player_, result);
}

Json Challenge::Expire() {
  if (!IsActive() || !record_->rules.duration) return {};
  if (player_.GetWorld().clock.UtcNow() < record_->startTime + *record_->rules.duration) return {};
  Json event = Event().Set("Ended", true);
  End(false);
  return event;
}

Json Challenge::Score(const PlayedRound& played, Random& random) {
  if (Json last = Expire(); last || !IsActive()) return last;
  ChallengeRecord& record = *record_;
  EndedChallenge& result = record.result;
  const bool isPaid = played.paidBet > 0;
  if (!played.round.isTumble) {
    // The free spins that the last spin has won still count.
    record.spinCounts = (record.rules.game.empty() || record.rules.game == played.gameId) &&
                        played.bet >= record.rules.minBet && !(isPaid && result.spinsRemaining == 0);
    record.spinWin = 0;
  }
  // An uncounted round normally ends here. With no spins remaining it goes on, so that the check
  // below can fail the challenge.
  if (!record.spinCounts && result.spinsRemaining != 0) {
    Save();
    return {};
  }

  Json tasks = Json::Array();
  if (record.spinCounts) {
    if (isPaid) ++result.spinsPlayed;
    if (isPaid && result.spinsRemaining) --*result.spinsRemaining;
    // Kept from before the sums grow, so that Measure can tell which thresholds this round has
    // crossed.
    const Before before{record.spinWin, result.betsWon};
    record.spinWin += played.win;
    result.betsWon += played.win / played.bet;
    result.totalBet += played.paidBet;
    tasks = AdvanceTasks(played, before, isPaid && random.Between(0.f, 1.f) < record.rules.wildChance);
  }

  // A challenge ends with the last tumble of a spin.
  const bool isCompleted = Points() == kTotalPoints && !played.round.tumblesAgain;
  // If the last paid spin wins free spins, 0 spins remain but the challenge goes on until those
  // are played; a counted round with none left then fails it.
  const bool isFailed = !isCompleted && result.spinsRemaining == 0 && !played.round.tumblesAgain &&
                        !(record.spinCounts && played.hasFreeSpinsLeft);
  Json event = Event().Set("UpdatedTasks", tasks).Set("Completed", isCompleted).Set("Ended", isFailed);
  isCompleted || isFailed ? End(isCompleted) : Save();
  return event;
}

Json Challenge::AdvanceTasks(const PlayedRound& played, const Before& before, bool hasWild) {
  Json updated = Json::Array();
  for (size_t index = 0; index < record_->counts.size(); ++index) {
    const TaskRules& task = record_->rules.tasks[index];
    int& count = record_->counts[index];
    const int earned = std::min(Measure(task, played, before), task.goal - count);
    // A wild goes to the first task that still has room after its own gain. With a goal of 25, a
    // count of 22 and 2 earned, a tenth is 2 but only 1 is missing, so the wild adds 1.
    const int wild = hasWild ? std::min(std::max(task.goal / kWildsPerGoal, 1), task.goal - count - earned) : 0;
    if (wild > 0) hasWild = false;
    if (earned + wild == 0) continue;
    count += earned + wild;
    const Json counter = Json::Object({{"QuestCounterId", task.taskId},
                                       {"Delta", earned + wild},
                                       {"ChallengeWildDelta", wild},
                                       {"Total", count},
                                       {"Goal", task.goal}});
    updated.Append(Json::Object(
        {{"TaskId", task.taskId}, {"IsComplete", count == task.goal}, {"Counters", Json::Array({counter})}}));
  }
  return updated;
}

// Returns what this round adds, which AdvanceTasks caps at the goal. Score must have added the
// round to the sums already, because some tasks compare them with `before`.
int Challenge::Measure(const TaskRules& task, const PlayedRound& played, const Before& before) const {
  const bool isSpin = !played.round.isTumble;
  const Decimal bigWin = played.bet * task.times;
  switch (task.type) {
    case TaskType::Spin:
      return played.paidBet > 0 ? 1 : 0;
    case TaskType::Win:
      // A spin counts once, at its first winning round; later tumbles find spinWin above 0.
      return before.spinWin == 0 && played.win > 0 ? 1 : 0;
    case TaskType::WinAmount:
      // Counts the whole bets passed, so fractions carry over: going from 2.6 to 4.1 gives 4 - 2 =
      // 2.
      return (record_->result.betsWon.Floor() - before.betsWon.Floor()).ToInteger<int>();
    case TaskType::BigWin:
      // Counts only the round that crosses the line. At a bet of 10 and 5 times, going from 30 to
      // 60 passes 50 and gives 1; a further tumble to 70 gives 0.
      return before.spinWin < bigWin && record_->spinWin >= bigWin ? 1 : 0;
    case TaskType::Symbol:
      return isSpin ? CountSymbols(played, task.symbol) : 0;
    case TaskType::FreeSpins:
      return isSpin && played.round.isFree ? 1 : 0;
  }
  return 0;
}

double Challenge::Progress() const {
  double sum = 0;
  for (size_t index = 0; index < record_->counts.size(); ++index)
    sum += static_cast<double>(record_->counts[index]) / record_->rules.tasks[index].goal;
  return sum / static_cast<double>(record_->counts.size());
}

// Cut down, not rounded, so 100 means that every task is full. Two full tasks and one at 9 of 10
// give 96.
int Challenge::Points() const { return static_cast<int>(Progress() * kTotalPoints); }

Json Challenge::Event() const {
  return Json::Object({{"QuestId", QuestId()},
                       {"TotalPoints", Points()},
                       {"NumSpinsRemaining", Write(record_->result.spinsRemaining)}});
}

Json Challenge::State() const {
  Json tasks = Json::Array();
  for (size_t index = 0; index < record_->counts.size(); ++index) {
    const TaskRules& task = record_->rules.tasks[index];
    const int count = record_->counts[index];
    const Json counter = Json::Object({{"QuestCounterId", task.taskId}, {"Total", count}, {"Goal", task.goal}});
    tasks.Append(Json::Object(
        {{"TaskId", task.taskId}, {"IsCompleted", count == task.goal}, {"Counters", Json::Array({counter})}}));
  }
  const Json progress = Json::Object(
      {{"Points", Points()}, {"NumSpinsRemaining", Write(record_->result.spinsRemaining)}, {"Tasks", tasks}});
  const Json milestone = Json::Object({{"Index", 0}, {"MilestoneId", "Challenge"}, {"TotalQuestPoints", kTotalPoints}});
  Json state = Json::Object({{"QuestId", QuestId()},
                             {"SagaZoneId", Id().zoneId},
                             {"SagaZoneNodeId", Id().nodeId},
                             {"SagaZoneNodeDifficultyId", Id().difficultyId},
                             {"SagaZoneNodeRoundCount", Id().round},
                             {"TotalPoints", kTotalPoints},
                             {"AvailableTime", record_->startTime.ToIso()},
                             {"AvailableEndTime", DateTime(9999, 1, 1).WithKind(DateTimeKind::Utc).ToIso()},
                             {"Milestones", Json::Array({milestone})},
                             {"Progress", progress}});
  if (const auto& duration = record_->rules.duration)
    state.Set("ActiveEndTime", (record_->startTime + *duration).ToIso());
  return state;
}

void Challenge::FillTasks() {
  if (!IsActive()) throw Refusal(409, "The player is at no challenge.");
  for (size_t index = 0; index < record_->counts.size(); ++index)
    record_->counts[index] = record_->rules.tasks[index].goal;
  Save();
}

}  // namespace velkor::server
