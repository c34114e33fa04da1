/*
 * Keeps the state of one quest up to date and moves it towards its end. Server states come in
 * through Update and spin results through ProcessSpinEvent; both write the same state and mode,
 * which the milestone and availability queries then read. Two timers run beside them, one that
 * expires an active quest and one that switches its style as a deadline nears, and ending the
 * quest stops both. A count of holds keeps the expiry timer from ending the quest while a spin is
 * being processed. Listeners learn of changes through signals, and a spin waits for its listeners
 * before it goes on.
 */
#include "meta/quests/quest_model.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "base/log/log.h"
#include "framework/server_time.h"
#include "meta/quests/quest_event_tracker.h"
#include "network/models/common_response.h"
#include "player/player_progress_manager.h"

#include <algorithm>

namespace velkor::meta {

QuestModel::QuestModel(const Dependencies& dependencies, QuestsMetaConfig::Definition definition, QuestFacets facets,
                       QuestState state, QuestMode mode)
    : with_(dependencies),
      definition_(std::move(definition)),
      facets_(std::move(facets)),
      spinEvent_(with_.runner),
      completed_(with_.runner),
      expired_(with_.runner),
      cancelled_(with_.runner),
      styleChanged_(with_.runner),
      spinEnded_(with_.runner),
      tasks_(with_.runner) {
  // The stored mode is still Uninitialized here, so any other mode counts as a change and starts
  // the timers.
  Update(std::move(state), mode);
}

void QuestModel::Update(QuestState state, QuestMode mode) {
  // Compared before the new values overwrite the old ones. With the same mode and end time the
  // running timers stay as they are.
  const bool hasChanged = mode != mode_ || state.activeEndTime != state_.activeEndTime;
  // The milestone lookups use a binary search by points and need this order. Milestones with equal
  // points keep the order in which they came.
  StableSortBy(state.milestones, &QuestMilestone::totalQuestPoints);
  state_ = std::move(state);
  mode_ = mode;
  if (!hasChanged) return;
  expiry_.Stop();
  if (mode_ == QuestMode::Active && state_.activeEndTime) expiry_ = tasks_.Start(CoExpireAt(*state_.activeEndTime));
  if (!definition_.timeBasedStylesConfig.empty()) SetStyle();
}

Task<> QuestModel::CoExpireAt(DateTime endTime) {
  co_await with_.time.CoWaitUntil(endTime);
  // The end time may pass while a spin is pending, so expiry waits until the last hold is gone.
  // The mode is checked after that, because the quest may have ended or changed during the wait.
  co_await Until([this] { return *expiryHolds_ == 0; });
  if (mode_ == QuestMode::Active) ExpireQuest();
}

Subscription QuestModel::HoldExpiry() {
  // Holds are counted, so several can overlap. Each shares ownership of the counter and can
  // therefore be released after the quest is gone.
  ++*expiryHolds_;
  return Subscription([holds = expiryHolds_] { --*holds; });
}

void QuestModel::End(QuestMode mode) {
  mode_ = mode;
  expiry_.Stop();
  nextStyle_.Stop();
}

TaskHandle QuestModel::ExpireQuest() {
  End(QuestMode::Expired);
  return expired_.Dispatch();
}

TaskHandle QuestModel::CancelQuest() {
  End(QuestMode::Expired);
  return cancelled_.Dispatch();
}

// Picks the style by the time left until a threshold: the end of participation for an active
// quest, the end of the offer for an open one, the start for one still to open if the player has
// the level. In other cases the style stays as it is.
void QuestModel::SetStyle() {
  using enum QuestThresholdType;
  std::optional<DateTime> threshold;
  QuestThresholdType type = QuestParticipatingButAboutToExpire;
  if (mode_ == QuestMode::Active) {
    threshold = state_.activeEndTime;
  } else if (mode_ == QuestMode::Available && IsAvailableYet()) {
    threshold = state_.availableEndTime;
    type = QuestNotStartedButAboutToEnd;
  } else if (mode_ == QuestMode::Available && IsCorrectLevel()) {
    threshold = state_.availableTime;
    type = QuestAboutToBeAvailable;
  }
  if (!threshold) return;

  const TimeSpan left = *threshold - with_.time.GetServerTime();
  const QuestTimeBasedStyleConfig* current = nullptr;  // the one that started last
  std::optional<TimeSpan> next;                        // the interval of the one that starts next
  for (const QuestTimeBasedStyleConfig& style : facets_.timeBasedStyles->timeBasedStatuses) {
    if (style.thresholdType != type) continue;
    // A style starts once less time is left than its interval. With 3 hours left and intervals of
    // 24, 6 and 1 hours, the first two have started and the 6-hour one, the smaller, is current.
    // The 1-hour one is the largest still to start, so the timer is set for 1 hour before the
    // threshold.
    if (style.modeStartIntervalPrior <= left) {
      next = std::max(next.value_or(TimeSpan::min()), style.modeStartIntervalPrior);
    } else if (!current || style.modeStartIntervalPrior < current->modeStartIntervalPrior) {
      current = &style;
    }
  }
  nextStyle_.Stop();
  if (next) nextStyle_ = tasks_.Start(CoSetStyleAt(*threshold - *next));
  const std::string name = current ? current->styleName : "DEFAULT";
  // Listeners hear only of a different name, though this runs again at each timer and changed
  // state.
  if (std::exchange(currentStyle_, name) != name) styleChanged_.Dispatch();
}

Task<> QuestModel::CoSetStyleAt(DateTime time) {
  co_await with_.time.CoWaitUntil(time);
  // This task is the one that the handle refers to. Clearing it first keeps the Stop in SetStyle
  // from reaching the task that is running it.
  nextStyle_ = {};
  SetStyle();
}

TaskHandle QuestModel::ProcessSpinEvent(QuestSpinEvent event, network::Balances balances, bool hasBonusGame) {
  return tasks_.Start(CoProcessSpinEvent(std::move(event), std::move(balances), hasBonusGame));
}

Task<> QuestModel::CoProcessSpinEvent(QuestSpinEvent event, network::Balances balances, bool hasBonusGame) {
  // A cancelled event applies no progress and raises neither the spin event nor the spin ended
  // signal.
  if (event.cancelled) {
    with_.log.Error("Cancelling quest");
    co_await CancelQuest();
    co_return;
  }
  // Held until this coroutine ends, so the expiry timer can't end the quest while the listeners
  // still present the spin.
  Subscription hold = HoldExpiry();
  // Comes before the dispatch, so that listeners who read the state find the new points and
  // counters.
  ApplyProgress(event);
  co_await spinEvent_.Dispatch(event, balances, hasBonusGame);
  with_.tracker.TryLogMileStoneCompleted(*this, event);
  with_.tracker.TryLogQuestPointsAwarded(*this, event);
  // Completion wins when an event is both completed and ended. The mode is set before the signal,
  // so listeners already see the quest as completed.
  if (event.completed) {
    End(QuestMode::Completed);
    with_.log.Info("QuestModel:coUpdateFromSpinEvent -> QuestCompletedSignal dispatched!");
    co_await completed_.Dispatch();
  } else if (event.ended) {
    co_await ExpireQuest();
  }
  co_await spinEnded_.Dispatch();
}

// Points and counters arrive as totals and replace the old values, so applying an event twice
// gives the same result. Tasks and counters that the state doesn't know are logged and skipped,
// not added.
void QuestModel::ApplyProgress(const QuestSpinEvent& event) {
  QuestProgress& progress = state_.progress ? *state_.progress : state_.progress.emplace();
  progress.points = event.totalPoints;
  progress.numSpinsRemaining = event.numSpinsRemaining;
  for (const QuestSpinUpdatedTask& updated : event.updatedTasks) {
    const auto task = std::ranges::find(progress.tasks, updated.taskId, &QuestTask::taskId);
    if (task == progress.tasks.end()) {
      with_.log.Warn("Quest {} has no task {}.", QuestId(), updated.taskId);
      continue;
    }
    task->isCompleted = updated.isComplete;
    for (const QuestUpdatedTaskCounter& count : updated.counters) {
      const auto counter = std::ranges::find(task->counters, count.questCounterId, &QuestTaskCounter::questCounterId);
      if (counter == task->counters.end()) {
        with_.log.Warn("Task {} of quest {} has no counter {}.", task->taskId, QuestId(), count.questCounterId);
      } else {
        counter->total = count.total;
      }
    }
  }
}

std::vector<std::string> QuestModel::GetRequiredBundles() const {
  std::vector<std::string> bundles;
  for (const QuestSubsymbolConfig& symbol : SlotGameConfig().subSymbols) AddDistinct(bundles, symbol.prefab.bundle);
  for (const auto& [id, sequence] : SlotGameConfig().eventSequences)
    AddRangeDistinct(bundles, sequence.GetRequiredBundles());
  for (const QuestMilestoneConfig& look : facets_.milestones->milestones) AddDistinct(bundles, look.iconPrefab.bundle);
  return bundles;
}

bool QuestModel::IsAvailableYet() const { return TimeUntilAvailable() < TimeSpan::zero(); }

TimeSpan QuestModel::TimeUntilAvailable() const { return state_.availableTime - with_.time.GetServerTime(); }

bool QuestModel::IsValidTime() const {
  const DateTime now = with_.time.GetServerTime();
  // A quest without an end of participation is limited by the offer alone.
  return IsAvailableYet() && now < state_.activeEndTime.value_or(DateTime::Max()) && now < state_.availableEndTime;
}

bool QuestModel::IsCorrectLevel(std::optional<int> level) const {
  return !definition_.minimumLevel || level.value_or(with_.progress.CurrentLevel()) >= *definition_.minimumLevel;
}

int QuestModel::GetMilestoneIndex(std::string_view milestoneId) const {
  const auto found = std::ranges::find(state_.milestones, milestoneId, &QuestMilestone::milestoneId);
  return found == state_.milestones.end() ? -1 : static_cast<int>(found - state_.milestones.begin());
}

std::string QuestModel::GetNextMilestone(std::string_view previousMilestone) const {
  // An unknown id has index -1 and so leads to the first milestone; the last one leads to an empty
  // id.
  const int next = GetMilestoneIndex(previousMilestone) + 1;
  return next < std::ssize(state_.milestones) ? state_.milestones[next].milestoneId : std::string();
}

std::span<const QuestMilestone> QuestModel::GetMilestones(int startingIndex, int endingIndex) const {
  const int first = std::max(startingIndex, 0);
  // With five milestones, bounds of -2 and 9 become 0 and 4 and give all five. The span looks into
  // the stored state, so it must not be used after the next Update.
  const int last = std::min(endingIndex, static_cast<int>(state_.milestones.size()) - 1);
  if (last < first) return {};
  return std::span(state_.milestones).subspan(first, last - first + 1);
}

std::string QuestModel::GetCurrentNextMilestone() const {
  if (state_.milestones.empty()) return {};
  const bool isFinished = mode_ == QuestMode::Completed || mode_ == QuestMode::Replayable;
  const Decimal points = isFinished ? state_.totalPoints : mode_ == QuestMode::Available ? Decimal() : state_.Points();
  // Finds the first milestone above the points, so one that is exactly reached counts as done:
  // with milestones at 100, 200 and 300, 100 points lead to the one at 200.
  const auto next = std::ranges::upper_bound(state_.milestones, points, {}, &QuestMilestone::totalQuestPoints);
  return (next == state_.milestones.end() ? state_.milestones.back() : *next).milestoneId;
}

const QuestMilestone* QuestModel::GetCurrentQuestMilestone() const {
  if (state_.milestones.empty()) return nullptr;
  if (state_.Points() >= state_.totalPoints) return &state_.milestones.back();
  const auto next = std::ranges::upper_bound(state_.milestones, state_.Points(), {}, &QuestMilestone::totalQuestPoints);
  // Nothing is found if the points have passed the last milestone but not the quest's total, which
  // happens only when that milestone lies below the total.
  if (next != state_.milestones.end()) return &*next;
  with_.log.Error("Reached impossible!");
  return nullptr;
}

float QuestModel::GetPercentUntilNextMilestone(std::string_view currentMilestone, const Decimal& totalPoints) const {
  const int index = GetMilestoneIndex(currentMilestone);
  if (index < 0) return 0;
  const Decimal base = index > 0 ? state_.milestones[index - 1].totalQuestPoints : Decimal();
  const Decimal length = state_.milestones[index].totalQuestPoints - base;
  // Two milestones with equal points, or a first one at 0, would lead to a division by zero.
  // Otherwise, between 100 and 300, a total of 150 gives 50 / 200 = 0.25.
  if (length == 0) return 0;
  return static_cast<float>(std::clamp((totalPoints - base).ToDouble() / length.ToDouble(), 0.0, 1.0));
}

std::optional<config::AssetData> QuestModel::GetMilestoneIcon(std::string_view milestoneId, bool isReplay) const {
  const QuestConfig& config = *facets_.milestones;
  // The replay icon serves for all milestones, so the id isn't looked up or checked in this case.
  if (isReplay && config.replayIconPrefab) return config.replayIconPrefab;
  if (const auto* look = FindBy(config.milestones, milestoneId, &QuestMilestoneConfig::milestoneId))
    return look->iconPrefab;
  with_.log.Error("Could not find client milestone Id: {}", milestoneId);
  return std::nullopt;
}

}  // namespace velkor::meta
