#pragma once

#include "base/async/signal.h"
#include "meta/forward.h"
#include "meta/quests/quest_configs.h"
#include "meta/quests/quest_spin_event.h"
#include "meta/quests/quest_state.h"
#include "sequencer/campaigns/tessivar_config.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

using sequencer::QuestMode;

/// The documents of a quest's definition. None is null: an optional one that isn't named is empty.
struct QuestFacets {
  std::shared_ptr<const QuestConfig> widget, progression, slotGame, milestones;
  std::shared_ptr<const QuestConfig> tasks, notifications, timeBasedStyles, lobby;
};

/// One round of a campaign quest or one attempt at a saga challenge, with its configuration. `QuestMetaModel` creates
/// and updates them. Whoever keeps one across a wait keeps its `shared_ptr`.
class QuestModel {
 public:
  struct Dependencies {
    CoroutineRunner& runner;
    const ServerTime& time;
    const player::PlayerProgressManager& progress;
    QuestEventTracker& tracker;
    Logger& log;
  };
  /// Kept alive by the dispatcher until the listeners' tasks have ended.
  using SpinSignal = CoroutineSignal<const QuestSpinEvent&, const network::Balances&, bool /*hasBonusGame*/>;

  QuestModel(const Dependencies& dependencies, QuestsMetaConfig::Definition definition, QuestFacets facets,
             QuestState state, QuestMode mode);

  /// Takes a newer state of the same quest.
  void Update(QuestState state, QuestMode mode);
  /// Applies the event and tells the listeners: spin event, then completed or expired, then spin ended.
  TaskHandle ProcessSpinEvent(QuestSpinEvent event, network::Balances balances, bool hasBonusGame);
  // Both leave the mode `Expired`.
  TaskHandle ExpireQuest();
  TaskHandle CancelQuest();
  /// While one of these exists the quest doesn't expire: a spin's result is pending, and may complete it.
  Subscription HoldExpiry();
  bool IsResultPending() const { return *expiryHolds_ > 0; }

  const std::string& QuestId() const { return state_.questId; }
  QuestType Type() const { return state_.Type(); }
  QuestMode Mode() const { return mode_; }
  /// Its milestones are sorted by points.
  const QuestState& State() const { return state_; }
  /// By how near the quest's start or end is; empty without time-based styles.
  const std::string& CurrentStyle() const { return currentStyle_; }

  const QuestsMetaConfig::Definition& Definition() const { return definition_; }
  const QuestFacets& Facets() const { return facets_; }
  const QuestWidgetConfig& WidgetConfig() const { return facets_.widget->widget; }
  const QuestProgressionConfig& ProgressionConfig() const { return facets_.progression->progression; }
  const QuestInSlotGameConfig& SlotGameConfig() const { return facets_.slotGame->slotGame; }
  /// What the presentation inside a slot needs.
  std::vector<std::string> GetRequiredBundles() const;

  bool IsAvailableYet() const;
  TimeSpan TimeUntilAvailable() const;
  /// Open, and neither the participation nor the offer has ended.
  bool IsValidTime() const;
  /// For that level, or else the player's.
  bool IsCorrectLevel(std::optional<int> level = {}) const;

  // Milestones. An id is empty where there is none.
  /// The position, or -1.
  int GetMilestoneIndex(std::string_view milestoneId) const;
  std::string GetNextMilestone(std::string_view previousMilestone) const;
  /// Both bounds are included, and may lie outside the list.
  std::span<const QuestMilestone> GetMilestones(int startingIndex, int endingIndex) const;
  /// The one that the quest is heading for in its mode; the last when all are reached.
  std::string GetCurrentNextMilestone() const;
  /// The same by the progress alone. Null when there is none.
  const QuestMilestone* GetCurrentQuestMilestone() const;
  /// From 0 at the milestone before the named one to 1.
  float GetPercentUntilNextMilestone(std::string_view currentMilestone, const Decimal& totalPoints) const;
  /// The milestone's template; for a replay the replay icon, if there is one. Empty, and logged, for an unknown id.
  std::optional<config::AssetData> GetMilestoneIcon(std::string_view milestoneId, bool isReplay = false) const;

  SpinSignal& SpinEventSignal() { return spinEvent_; }
  CoroutineSignal<>& QuestCompletedSignal() { return completed_; }
  CoroutineSignal<>& QuestExpiredSignal() { return expired_; }
  CoroutineSignal<>& QuestCancelledSignal() { return cancelled_; }
  CoroutineSignal<>& StyleChangedSignal() { return styleChanged_; }
  CoroutineSignal<>& SpinEndedSignal() { return spinEnded_; }

 private:
  Task<> CoProcessSpinEvent(QuestSpinEvent event, network::Balances balances, bool hasBonusGame);
  void ApplyProgress(const QuestSpinEvent& event);
  /// Its timers end, but finished quests stay listed.
  void End(QuestMode mode);
  Task<> CoExpireAt(DateTime endTime);
  void SetStyle();
  Task<> CoSetStyleAt(DateTime time);

  Dependencies with_;
  QuestsMetaConfig::Definition definition_;
  QuestFacets facets_;
  QuestState state_;
  QuestMode mode_ = QuestMode::Uninitialized;
  std::string currentStyle_;
  SpinSignal spinEvent_;
  CoroutineSignal<> completed_, expired_, cancelled_, styleChanged_, spinEnded_;
  std::shared_ptr<int> expiryHolds_ = std::make_shared<int>(0);
  TaskHandle expiry_, nextStyle_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
