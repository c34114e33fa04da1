/*
 * Turns the quest states of server replies into models and joins campaign quests on offer. States
 * from the startup reply, the preview block and a join all end in `CoUpdateStates`, which finds or
 * builds a model and announces a start. Eligibility checks wait until `numUpdates_` is back at
 * zero, then either join or arrange another check for a new level or a later time. The work runs
 * as coroutines in `tasks_`, so the lists may have changed after each suspension, and `Reset`
 * stops the tasks before it drops the models.
 */
#include "meta/quests/quest_meta_model.h"

#include "base/async/wait_at_most.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "meta/quests/quest_event_tracker.h"
#include "meta/quests/quests_api_controller.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "platform/notifications/notification_manager.h"
#include "player/player_progress_manager.h"

#include <ranges>

namespace velkor::meta {

using Definition = QuestsMetaConfig::Definition;
using enum QuestMode;

namespace {

/// A spin waits for what follows the end of its quest, but not for a server that doesn't answer.
constexpr double kLongestSpinDelaySeconds = 2;

/// After a server that refused to let the player join.
constexpr std::chrono::minutes kTimeUntilNextAttemptToJoin{2};

bool IsOnOffer(QuestMode mode) { return mode == Available || mode == Replayable; }

}  // namespace

QuestMetaModel::QuestMetaModel(CoroutineRunner& runner, Dependencies services, config::ConfigsMap& configs,
                               EventManager& events, network::StartupReplySteps& startup,
                               network::CommonResponseProcessor& common, Named<Logger, "QUEST"> log)
    : runner_(runner),
      services_(services),
      configs_(configs),
      events_(events),
      log_(log),
      campaignQuestStarted_(runner),
      sagaQuestStarted_(runner),
      tasks_(runner) {
  configs.PreloadConfigWithKey(config::ConfigKeys::QuestsClientMeta);
  subscriptions_ += events.resetQuestStateSignal.AddListener([this] { Reset(); });
  subscriptions_ += events.initialLoadCompleteSignal.AddListener([this] { CheckQuestEligibility(); });
  subscriptions_ += startup.quests.AddListener([this](const std::shared_ptr<const network::StartUpResponse>& reply) {
    // It also comes in the middle of a spin, when a call has failed.
    const std::string player = services_.Get<player::PlayerProgressManager>().AccountId();
    // The exchange stores the new account and compares it with the old one in a single step. With
    // the same player the models stay, so a reply in the middle of a spin doesn't take away the
    // quest that the spin is working on.
    if (std::exchange(playerId_, player) != player) Reset();
    return reply->questsV2 ? tasks_.Start(CoUpdateAll(Read<QuestStateModel>(reply->questsV2)))
                           : UpdateNonPreviewQuestState(reply->questsV2);
  });
  subscriptions_ += common.At(network::CommonStep::PreviewQuests)
                        .AddListener([this](const network::CommonResponseBlock& block, DateTime) {
                          // A block without previews says nothing about the offers, so the known
                          // ones stay as they are.
                          if (block.previewQuests)
                            UpdatePreviewQuestStates(Read<std::vector<QuestState>>(block.previewQuests));
                        });
}

Task<> QuestMetaModel::CoLoad() {
  co_await configs_.GetYendraConfig<QuestsMetaConfig>(config::ConfigKeys::QuestsClientMeta);
}

void QuestMetaModel::Reset() {
  // Tasks go first, because a coroutine that went on after this could add or change models of the
  // previous player. The list is emptied at once, so lookups find nothing, while the models
  // themselves are handed to the loop to be freed later.
  tasks_.StopAll();
  levelUp_.End();
  questSubscriptions_.Clear();
  questsById_.Clear();
  runner_.Loop().FreeLater(std::make_unique<std::vector<Quest>>(std::exchange(quests_, {})));
}

// The caller must hold the result for as long as its update lasts, since its end lowers the count.
// Updates nest: a join counts one, the states that it then applies make it two, and `IsUpdating`
// stays true until both are done.
Subscription QuestMetaModel::CountUpdate() {
  ++numUpdates_;
  return Subscription([this] { --numUpdates_; });
}

TaskHandle QuestMetaModel::UpdateQuestStates(std::vector<QuestState> states, QuestMode mode) {
  return tasks_.Start(CoUpdateStates(std::move(states), mode));
}

TaskHandle QuestMetaModel::UpdateNonPreviewQuestState(QuestStateModel state) {
  return tasks_.Start(CoUpdateJoined(std::move(state)));
}

TaskHandle QuestMetaModel::UpdateNonPreviewQuestState(const Json& state) {
  if (state) return UpdateNonPreviewQuestState(Read<QuestStateModel>(state));
  log_.Warn("Cannot update null quest state");
  return {};
}

void QuestMetaModel::UpdatePreviewQuestStates(const std::vector<QuestState>& previews) {
  std::vector<QuestState> firstRounds, replays;
  for (const QuestState& state : previews) {
    // One count above 1 is enough for a replay: item round 1 in campaign round 2 is `Replayable`.
    // Only 1 and 1 is a first round, and a pair such as 0 and 1 is in neither list and is ignored.
    if (state.questCampaignItemRoundCount > 1 || state.questCampaignRoundCount > 1) {
      replays.push_back(state);
    } else if (state.questCampaignItemRoundCount == 1 && state.questCampaignRoundCount == 1) {
      firstRounds.push_back(state);
    }
  }
  UpdateQuestStates(std::move(firstRounds), Available);
  UpdateQuestStates(std::move(replays), Replayable);
}

/// The state lists all quests that the player has joined. Those that it doesn't list have ended elsewhere.
Task<> QuestMetaModel::CoUpdateAll(QuestStateModel state) {
  // Starts with all active quests and strikes out those that the reply lists, as active or as
  // completed. If A and B are active and the reply lists A and C, B is left and expires below,
  // after A and C have been updated.
  std::vector<Quest> ended = quests_;
  std::erase_if(ended, [](const Quest& quest) { return quest->Mode() != Active; });
  for (std::vector<QuestState>* states : {&state.actives, &state.completed}) {
    std::erase_if(*states, [&](const QuestState& listed) {
      const Quest known = FindModel(listed);
      std::erase(ended, known);
      return known && known->IsResultPending();  // its spin event tells the same, and the player sees it happen
    });
  }
  co_await CoUpdateJoined(std::move(state));
  for (const Quest& quest : ended) {
    // The mode is tested again because the update above suspends: a quest may have been cancelled
    // by a new saga quest meanwhile, or a spin result may have become pending.
    if (quest->Mode() == Active && !quest->IsResultPending()) co_await quest->ExpireQuest();
  }
}

Task<> QuestMetaModel::CoUpdateJoined(QuestStateModel state) {
  co_await CoUpdateStates(std::move(state.actives), Active);
  co_await CoUpdateStates(std::move(state.completed), Completed);
}

Task<> QuestMetaModel::CoUpdateStates(std::vector<QuestState> states, QuestMode mode) {
  if (states.empty() || !isEnabled_) co_return;
  // Counted before the first suspension, so that a check that starts while the documents load
  // already sees the update.
  const Subscription updating = CountUpdate();
  const auto config = co_await configs_.GetYendraConfig<QuestsMetaConfig>(config::ConfigKeys::QuestsClientMeta);
  if (!config) co_return;
  // One state after another, so a saga quest that starts has cancelled the others before the next
  // state is looked at. `config` stays alive here because `CoUpdateQuest` and the definition that
  // it finds only refer to it.
  for (QuestState& state : states) co_await CoUpdateQuest(*config, std::move(state), mode);
}

Task<> QuestMetaModel::CoUpdateQuest(const QuestsMetaConfig& config, QuestState state, QuestMode mode) {
  Quest quest = FindModel(state);
  bool isNew = false;
  if (!quest) {
    const Definition* definition = FindDefinition(config, state);
    if (!definition) co_return;
    std::optional<QuestFacets> facets = co_await CoLoadFacets(*definition);
    if (!facets) co_return log_.Error("Quest {} is left out: one of its documents is missing.", state.questId);
    // Loading suspends, and the previews' two updates, for example, run side by side. Without this
    // second look the same quest could get two models.
    quest = FindModel(state);  // another update may have been faster
    isNew = !quest;
    if (isNew) quest = AddModel(*definition, *std::move(facets), state, mode);
  }
  // Must be worked out before the update below gives the model its new mode. A new quest that
  // arrives as active starts, and so does a known one that was on offer; one that was already
  // active doesn't start again.
  const bool starts = mode == Active && (isNew || IsOnOffer(quest->Mode()));
  // An offer of a quest that the player has joined comes from an older reply.
  if (IsOnOffer(mode) && quest->Mode() == Active) co_return;
  if (!isNew) quest->Update(std::move(state), mode);

  const bool isSaga = quest->Type() == QuestType::Saga;
  if (isSaga && mode == Active) {
    // Only one saga quest stays active. The loop runs over a copy because `CancelQuest` suspends,
    // and `quests_` may grow or be emptied in the meantime.
    for (const Quest& other : std::vector(quests_)) {
      if (other != quest && other->Type() == QuestType::Saga && other->Mode() == Active) co_await other->CancelQuest();
    }
  }
  if (!starts) co_return;
  // The listeners finish before the start is logged.
  co_await (isSaga ? sagaQuestStarted_ : campaignQuestStarted_).Dispatch();
  services_.Get<QuestEventTracker>().LogQuestStarted(*quest);
}

// A campaign quest is found in every mode, so a later state updates its old model. A saga quest is
// found only while it is active or available; after that, a state of the same instance gets a new
// model.
QuestMetaModel::Quest QuestMetaModel::FindModel(const QuestState& state) const {
  const std::vector<Quest>* quests = questsById_.Find(state.questId);
  if (!quests) return nullptr;
  const auto found = std::ranges::find_if(*quests, [&state](const Quest& quest) {
    const bool isOpen = quest->Mode() == Active || quest->Mode() == Available;
    return quest->State().IsSameInstance(state) && (isOpen || quest->Type() == QuestType::Campaign);
  });
  return found == quests->end() ? nullptr : *found;
}

const Definition* QuestMetaModel::FindDefinition(const QuestsMetaConfig& config, const QuestState& state) const {
  using Mapping = QuestsMetaConfig::QuestIdMapping;
  if (state.Type() == QuestType::Saga) {
    // Saga quests bypass the mappings: the default names a definition directly.
    const auto* definition = FindBy(config.questDefinitions, config.sagaDefaultMapping, &Definition::questDefinitionId);
    if (!definition) log_.Error("Could not find Saga Default Definition: {}", config.sagaDefaultMapping);
    return definition;
  }
  const Mapping* mapping = FindBy(config.questMappings, state.questId, &Mapping::questId);
  // The campaign's mapping serves the quests that have none of their own, so one entry can cover a
  // whole campaign.
  if (!mapping) mapping = FindBy(config.questMappings, state.questCampaignId, &Mapping::questCampaignId);
  if (!mapping) {
    log_.Error("Could not find Quest Mapping for questId: {} questcampaignid: {}", state.questId,
               state.questCampaignId);
    return nullptr;
  }
  const auto* definition = FindBy(config.questDefinitions, mapping->questDefinitionId, &Definition::questDefinitionId);
  if (!definition) {
    log_.Error("Could not find Quest Definition for questId: {} questcampaignid: {} questdefinitionid: {}",
               state.questId, state.questCampaignId, mapping->questDefinitionId);
  }
  return definition;
}

Task<std::optional<QuestFacets>> QuestMetaModel::CoLoadFacets(const Definition& definition) {
  // Ties a document id to the member of `facets` that it fills, so the loops below write into the
  // result directly.
  struct Facet {
    const std::string& configId;
    std::shared_ptr<const QuestConfig>& document;
    bool isRequired = false;
  };
  QuestFacets facets;
  const Facet all[] = {{definition.widgetConfig, facets.widget, true},
                       {definition.progressionConfig, facets.progression, true},
                       {definition.slotGameConfig, facets.slotGame, true},
                       {definition.milestonesConfig, facets.milestones, true},
                       {definition.tasksConfig, facets.tasks},
                       {definition.notificationsConfig, facets.notifications},
                       {definition.timeBasedStylesConfig, facets.timeBasedStyles},
                       {definition.lobbyConfig, facets.lobby}};
  std::vector<std::string> ids;
  for (const Facet& facet : all) {
    // Facets may share a document. Eight facets with three different ids make a batch of three.
    if (!facet.configId.empty()) AddDistinct(ids, facet.configId);
  }
  auto& loader = services_.Get<config::IYendraConfigLoader>();
  if (ids.size() > 1) co_await loader.BatchLoadConfigs(std::move(ids));
  for (const Facet& facet : all) {
    if (!facet.configId.empty()) {
      facet.document = co_await loader.GetYendraConfig<QuestConfig>(facet.configId);
    } else if (!facet.isRequired) {
      // An optional facet without an id gets an empty document, so readers such as
      // `ScheduleLocalNotifications` needn't test for null.
      facet.document = std::make_shared<QuestConfig>();
    }
    // Reached by a required facet without an id and by any named document that didn't load, even
    // an optional one.
    if (!facet.document) co_return std::nullopt;
  }
  co_return facets;
}

QuestMetaModel::Quest QuestMetaModel::AddModel(const Definition& definition, QuestFacets facets, QuestState state,
                                               QuestMode mode) {
  const QuestModel::Dependencies dependencies{runner_, services_.Get<ServerTime>(),
                                              services_.Get<player::PlayerProgressManager>(),
                                              services_.Get<QuestEventTracker>(), log_};
  auto quest = std::make_shared<QuestModel>(dependencies, definition, std::move(facets), std::move(state), mode);
  // The signal gets a task to wait for, limited by `kLongestSpinDelaySeconds`. After a completion
  // the known offers are checked; after an expiry, below, the server is asked for new ones first.
  // These subscriptions are kept apart from the constructor's, because `Reset` drops them along
  // with the models.
  questSubscriptions_ += quest->QuestCompletedSignal().AddListener(
      [this] { return tasks_.Start(CoWaitAtMost(runner_, CheckQuestEligibility(), kLongestSpinDelaySeconds)); });
  questSubscriptions_ += quest->QuestExpiredSignal().AddListener(
      [this] { return tasks_.Start(CoWaitAtMost(runner_, RefreshOffers(), kLongestSpinDelaySeconds)); });
  questsById_[quest->QuestId()].push_back(quest);
  // Appending keeps the list oldest first, which `GetQuest` relies on when it searches from the
  // back for the newest.
  return quests_.emplace_back(std::move(quest));
}

TaskHandle QuestMetaModel::UpdateFromSpinEvent(const QuestSpinEvent& event, const network::Balances& balances,
                                               bool hasBonusGame) {
  if (const Quest quest = FindActiveQuest(event.questId)) return quest->ProcessSpinEvent(event, balances, hasBonusGame);
  log_.Error("Quest is not exist in QuestModel, questId = {}", event.questId);
  return {};
}

QuestMetaModel::Quest QuestMetaModel::GetQuest(QuestMode mode, QuestType type) const {
  for (const Quest& quest : quests_ | std::views::reverse) {
    if (quest->Mode() == mode && quest->Type() == type) return quest;
  }
  return nullptr;
}

QuestMetaModel::Quest QuestMetaModel::FindActiveQuest(std::string_view questId) const {
  for (const Quest& quest : quests_) {
    if (quest->Mode() == Active && quest->QuestId() == questId) return quest;
  }
  return nullptr;
}

// An active quest is shown at any level. For the next three modes only the newest quest of each is
// tested, and one above the player's level gives way to the next mode. An expired quest is the
// last resort, again without a level test.
QuestMetaModel::Quest QuestMetaModel::GetQuestToDisplay(QuestType type) const {
  if (Quest quest = GetQuest(Active, type)) return quest;
  for (const QuestMode mode : {Available, Replayable, Completed}) {
    if (Quest quest = GetQuest(mode, type); quest && quest->IsCorrectLevel()) return quest;
  }
  return GetQuest(Expired, type);
}

TaskHandle QuestMetaModel::RefreshOffers() { return tasks_.Start(CoRefreshOffers()); }

Task<> QuestMetaModel::CoRefreshOffers() {
  co_await NextFrame();
  co_await services_.Get<QuestsApiController>().GetState();
  co_await NextFrame();
  // The reply's states may still be waiting for their documents. Listeners are told only when the
  // models are complete, and before the check can join anything.
  co_await Until([this] { return !IsUpdating(); });
  offersRefreshed_.Dispatch();
  CheckQuestEligibility();
}

TaskHandle QuestMetaModel::CheckQuestEligibility(std::optional<int> newLevel) {
  return tasks_.Start(CoCheckEligibility(newLevel));
}

Task<> QuestMetaModel::CoCheckEligibility(std::optional<int> newLevel) {
  co_await NextFrame();
  // A join counts as an update too, so a check made during one waits and then finds the quest
  // active instead of asking again.
  co_await Until([this] { return !IsUpdating(); });
  log_.Info("Checking Quest Eligibility");
  if (const Quest active = GetActiveQuest(QuestType::Campaign)) {
    log_.Info("Found Active Quest: {}", active->QuestId());
  } else if (const Quest available = GetQuest(Available, QuestType::Campaign)) {
    log_.Info("Found Available Quest: {}", available->QuestId());
    ConsiderJoining(*available, newLevel);
  } else if (const Quest replayable = GetQuest(Replayable, QuestType::Campaign)) {
    log_.Info("Found Replayable Quest: {}", replayable->QuestId());
    ConsiderJoining(*replayable, newLevel);
  } else {
    log_.Info("No Active or available quests.");
  }
}

void QuestMetaModel::ConsiderJoining(const QuestModel& quest, std::optional<int> newLevel) {
  const std::string& id = quest.QuestId();
  const bool isReplay = quest.Mode() == Replayable;
  if (!quest.IsCorrectLevel(newLevel)) {
    log_.Info("Too low level: {}", id);
    // The assignment replaces an earlier listener, so repeated checks leave just one. The level is
    // passed on for the next check to use.
    levelUp_ = events_.updatedUserLevelSignal.AddOnce([this](int level) { CheckQuestEligibility(level); });
  } else if (!quest.IsAvailableYet()) {
    log_.Info("Too early: {} {}", id, ToText(quest.TimeUntilAvailable()));
    WaitToJoin(quest.State().availableTime);
  } else if (isReplay ? quest.Definition().autoReplay : quest.Definition().autoOptIn) {
    log_.Info("Try to auto {}: {}", isReplay ? "replay" : "opt in", id);
    Participate(network::CallKind::Background, id);
  } else {
    log_.Error("Found {} quest but did not auto opt in: {}", isReplay ? "replayable" : "available", id);
  }
}

void QuestMetaModel::WaitToJoin(DateTime time) {
  // At most one timed check is pending, and the latest time wins. The check itself runs as a
  // separate task, so calling this from it doesn't stop the caller.
  opening_.Stop();
  opening_ = tasks_.Start(CoCheckEligibilityAt(time));
}

Task<> QuestMetaModel::CoCheckEligibilityAt(DateTime time) {
  co_await services_.Get<ServerTime>().CoWaitUntil(time);
  CheckQuestEligibility();
}

void QuestMetaModel::ParticipateReplayable() {
  const Quest quest = GetQuest(Replayable, QuestType::Campaign);
  quest ? Participate(network::CallKind::Interactive, quest->QuestId())
        : log_.Warn("No replayable quest to participate in. Ignoring.");
}

void QuestMetaModel::Participate(network::CallKind kind, const std::string& questId) {
  // While a request is running, further ones are dropped, not queued. The id is copied into the
  // coroutine, as the model that it comes from may be gone before the reply.
  if (!joining_.IsRunning()) joining_ = tasks_.Start(CoParticipate(kind, questId));
}

Task<> QuestMetaModel::CoParticipate(network::CallKind kind, std::string questId) {
  const Subscription updating = CountUpdate();
  auto reply = co_await services_.Get<QuestsApiController>().Participate(kind, questId);
  if (!reply) {
    const DateTime now = services_.Get<ServerTime>().GetServerTime();
    // A failure at 12:00 leads to a new check at 12:02, not to a repeated request: the check picks
    // the quest afresh and joins only if its definition allows it.
    co_return WaitToJoin(now + kTimeUntilNextAttemptToJoin);
  }
  // Only the quest that was asked for is updated from this reply; other active quests in it are
  // left alone.
  std::erase_if(reply->actives, [&questId](const QuestState& state) { return state.questId != questId; });
  co_await CoUpdateStates(std::move(reply->actives), Active);
}

void QuestMetaModel::ScheduleLocalNotifications(QuestType type) const {
  using enum QuestThresholdType;
  Quest quest = GetQuest(Active, type);
  if (!quest) quest = GetQuest(Available, type);  // also one that isn't displayed, above the player's level
  if (!quest) return;
  const auto schedule = [&](QuestThresholdType threshold, DateTime moment) {
    const TimeSpan left = moment - services_.Get<ServerTime>().GetServerTime();
    for (int index = 0; const QuestNotificationConfig& rule : quest->Facets().notifications->notifications) {
      if (rule.type != threshold) continue;
      // The index counts the rules of this threshold, including those skipped below, so a rule
      // keeps its key as time passes. With 5 hours left, a rule for 6 hours before is skipped but
      // uses up 0, and one for 1 hour before gets key number 1 and fires in 4 hours.
      const std::string key = fmt::format("{}{}", EnumName(threshold), index++);
      const TimeSpan timeUntil = left - rule.notifyIntervalPrior;
      if (timeUntil < TimeSpan::zero()) continue;
      services_.Get<platform::NotificationManager>().ScheduleLocalNotification(key, rule.randomOptions, timeUntil);
    }
  };
  const QuestState& state = quest->State();
  // An active quest without an end time schedules nothing, since the other branches are for
  // available quests.
  if (quest->Mode() == Active && state.activeEndTime) {
    schedule(QuestParticipatingButAboutToExpire, *state.activeEndTime);
  } else if (quest->Mode() == Available && quest->IsCorrectLevel()) {
    schedule(QuestAboutToBeAvailable, state.availableTime);
    schedule(QuestNotStartedButAboutToEnd, state.availableEndTime);
  } else if (quest->Mode() == Available) {
    schedule(QuestNotStartedButAboutToEndTooLowLevel, state.availableEndTime);
    schedule(QuestAboutToBeAvailableTooLowLevel, state.availableEndTime);
  }
}

}  // namespace velkor::meta
