#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "meta/quests/quest_model.h"
#include "network/call_kind.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

class QuestsApiController;

/// Owns all quests that the client knows, of campaigns and of the saga, and joins campaign quests when it is time.
class QuestMetaModel final : public ILoadable {
 public:
  using Dependencies = Uses<config::IYendraConfigLoader, platform::NotificationManager, player::PlayerProgressManager,
                            QuestEventTracker, QuestsApiController, ServerTime>;

  using Quest = std::shared_ptr<QuestModel>;

  INJECT(QuestMetaModel(CoroutineRunner& runner, Dependencies services, config::ConfigsMap& configs,
                        EventManager& events, network::StartupReplySteps& startup,
                        network::CommonResponseProcessor& common, Named<Logger, "QUEST"> log));
  Task<> CoLoad() override;

  /// Creates or updates a model for each state. A quest whose documents can't be loaded is logged and left out.
  TaskHandle UpdateQuestStates(std::vector<QuestState> states, QuestMode mode);
  /// The quests that the player has joined.
  TaskHandle UpdateNonPreviewQuestState(QuestStateModel state);
  /// The same from a reply's "QuestsV2".
  TaskHandle UpdateNonPreviewQuestState(const Json& state);
  /// Those on offer.
  void UpdatePreviewQuestStates(const std::vector<QuestState>& previews);
  /// For the active quest of the event's id.
  TaskHandle UpdateFromSpinEvent(const QuestSpinEvent& event, const network::Balances& balances, bool hasBonusGame);
  /// An update or a request to join is under way.
  bool IsUpdating() const { return numUpdates_ > 0; }
  /// For another player.
  void Reset();
  /// Before the load: no quest that the server names gets a model.
  void Disable() { isEnabled_ = false; }

  /// Oldest first.
  const std::vector<Quest>& GetQuestModels() const { return quests_; }
  // The newest that fits, or null.
  Quest GetActiveQuest(QuestType type) const { return GetQuest(QuestMode::Active, type); }
  Quest GetCompletedQuest(QuestType type) const { return GetQuest(QuestMode::Completed, type); }
  Quest GetQuestToDisplay(QuestType type) const;
  Quest FindActiveQuest(std::string_view questId) const;

  /// Joins the campaign quest on offer if its definition says so. `newLevel` is for a level that has just changed.
  TaskHandle CheckQuestEligibility(std::optional<int> newLevel = {});
  /// Asks the server for its offers, and then checks.
  TaskHandle RefreshOffers();
  void ParticipateReplayable();
  void ScheduleLocalNotifications(QuestType type) const;

  // A quest has become active.
  CoroutineSignal<>& CampaignQuestStarted() { return campaignQuestStarted_; }
  CoroutineSignal<>& SagaQuestStarted() { return sagaQuestStarted_; }

  /// `RefreshOffers` has got the server's answer.
  ReadOnlySignal<>& OffersRefreshed() { return offersRefreshed_; }

 private:
  Subscription CountUpdate();
  Quest GetQuest(QuestMode mode, QuestType type) const;
  Quest FindModel(const QuestState& state) const;
  Task<> CoUpdateAll(QuestStateModel state);
  Task<> CoUpdateJoined(QuestStateModel state);
  Task<> CoUpdateStates(std::vector<QuestState> states, QuestMode mode);
  Task<> CoUpdateQuest(const QuestsMetaConfig& config, QuestState state, QuestMode mode);
  const QuestsMetaConfig::Definition* FindDefinition(const QuestsMetaConfig& config, const QuestState& state) const;
  Task<std::optional<QuestFacets>> CoLoadFacets(const QuestsMetaConfig::Definition& definition);
  Quest AddModel(const QuestsMetaConfig::Definition& definition, QuestFacets facets, QuestState state, QuestMode mode);
  Task<> CoRefreshOffers();
  Task<> CoCheckEligibility(std::optional<int> newLevel);
  void ConsiderJoining(const QuestModel& quest, std::optional<int> newLevel);
  void WaitToJoin(DateTime time);
  Task<> CoCheckEligibilityAt(DateTime time);
  void Participate(network::CallKind kind, const std::string& questId);
  Task<> CoParticipate(network::CallKind kind, std::string questId);

  CoroutineRunner& runner_;
  Dependencies services_;
  config::ConfigsMap& configs_;
  EventManager& events_;
  Logger& log_;
  std::vector<Quest> quests_;
  OrderedMap<std::string, std::vector<Quest>> questsById_;
  bool isEnabled_ = true;
  int numUpdates_ = 0;
  CoroutineSignal<> campaignQuestStarted_, sagaQuestStarted_;
  Signal<> offersRefreshed_;
  std::string playerId_;  // whose quests these are
  TaskHandle joining_, opening_;
  TaskScope tasks_;
  Subscription levelUp_;
  Subscriptions subscriptions_, questSubscriptions_;
};

}  // namespace velkor::meta
