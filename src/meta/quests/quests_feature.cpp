/*
 * Connects the quest model to the rest of the game: the bindings, an action responder, reminders,
 * the choice of root widget and a test for quest conditions. AddQuests is the way in and registers
 * the bindings module, whose OnInit creates QuestMetaModel. The other classes hold references to
 * that shared model and no quest state of their own, so they answer from its current state at each
 * call. Control goes the other way just for quest starts, which QuestRootElement passes on as its
 * own signal.
 */
#include "meta/quests/quests_feature.h"

#include "base/containers/collections.h"
#include "base/not_supported_exception.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "meta/overlays/root_elements_model.h"
#include "meta/quests/quest_event_tracker.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quests_api_controller.h"
#include "meta/quests/views/quest_view_bindings.h"
#include "platform/platform_hooks.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/matches_preset.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventActionSystem;

namespace {

class QuestSystem final : public sequencer::IActionResponder {
 public:
  INJECT(QuestSystem(QuestMetaModel& quests)) : quests_(quests) {}

  // The action type has to equal the name that AddQuests registers as a known "Quest action";
  // another type throws instead of being ignored. The returned handle is empty, so a caller can't
  // wait through it for the joining to finish.
  TaskHandle StartAction(const EventAction& action) override {
    if (action.systemType != "ParticipateReplayable")
      throw NotSupportedException(fmt::format("Quests have no action '{}'.", action.systemType));
    quests_.ParticipateReplayable();
    return {};
  }

 private:
  QuestMetaModel& quests_;
};

class QuestReminders final : public platform::IQuestReminders {
 public:
  INJECT(QuestReminders(const QuestMetaModel& quests)) : quests_(quests) {}

  // The two overrides look at different quest types: this check at the saga quest, the scheduling
  // at the campaign quest.
  bool HasActiveSagaQuest() const override { return quests_.GetActiveQuest(QuestType::Saga) != nullptr; }
  void ScheduleCampaignNotifications() override { quests_.ScheduleLocalNotifications(QuestType::Campaign); }

 private:
  const QuestMetaModel& quests_;
};

/// The widget belongs on the lobbies and on the slots that the quest is for.
class QuestRootElement final : public IQuestRootElement {
 public:
  INJECT(QuestRootElement(QuestMetaModel& quests, const sequencer::GameManifestModel& games,
                          const sequencer::PresetEventActionLoader& presets))
      : quests_(quests), games_(games), presets_(presets) {
    // Both quest types lead to the same questStarted signal, though GetWidgetFor looks for a
    // campaign quest alone. The listeners capture this, so their subscriptions are kept in a
    // member and end with the object.
    for (CoroutineSignal<>* started : {&quests.CampaignQuestStarted(), &quests.SagaQuestStarted()}) {
      subscriptions_ += started->AddListener([this] {
        questStarted.Dispatch();
        return TaskHandle();
      });
    }
  }

  // Gives nothing in three cases: no quest to display, a screen that the quest doesn't belong on,
  // or a widget configuration without a configId.
  std::optional<ElementDefinition> GetWidgetFor(const EventAction& screen) const override {
    const auto quest = quests_.GetQuestToDisplay(QuestType::Campaign);
    if (!quest || !BelongsOn(*quest, screen)) return std::nullopt;
    ElementDefinition element = quest->WidgetConfig().GetElement();
    return element.configId.empty() ? std::nullopt : std::optional(std::move(element));
  }

 private:
  bool BelongsOn(const QuestModel& quest, const EventAction& screen) const {
    if (screen.system == EventActionSystem::Lobby) return true;
    if (screen.system == EventActionSystem::Lobby2) return IsGamesLobby(presets_, screen);
    if (screen.system != EventActionSystem::Game || screen.systemType != "BasicSlots") return false;
    const auto game = games_.GetFromConfigId(screen.actionId);
    // A game that the manifest doesn't know counts as a match, and so does an empty list in the
    // quest. With games {A, B}, a known game C is refused, but an action id without a manifest
    // entry is accepted.
    return !game || quest.Definition().games.empty() || Contains(quest.Definition().games, game->id);
  }

  const QuestMetaModel& quests_;
  const sequencer::GameManifestModel& games_;
  const sequencer::PresetEventActionLoader& presets_;
  Subscriptions subscriptions_;
};

class QuestsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<QuestsApiController>().ToSelf().CrossContext();
    Bind<QuestEventTracker>().ToSelf();
    Bind<QuestMetaModel>().ToSelf().CrossContext();
    Rebind<IQuestRootElement>().To<QuestRootElement>().CrossContext();
    Rebind<platform::IQuestReminders>().To<QuestReminders>().CrossContext();
    Bind<sequencer::IActionResponder>().To<QuestSystem>().ToName(EventActionSystem::Quest).CrossContext();
  }
  void OnInit() override { GetInstance<QuestMetaModel>(); }  // it waits for the start-up reply
};

// The ids and the round count are filters that choose campaign quests; the milestone, style and
// mode are alternatives, of which one has to hold. Inverting flips just the second part. If a
// quest passes the filters and none of the alternatives holds, the result is false, or true when
// inverted; if no quest passes, it is false both ways.
bool ValidateVontCondition(Uses<QuestMetaModel> services, const sequencer::VontCondition& condition) {
  const auto passes = [](const std::string& filter, const std::string& value) {
    return filter.empty() || filter == value;
  };
  // Unlike in passes, an empty wanted value fails here. Otherwise a condition that names no
  // milestone would match every quest it is compared with.
  const auto matches = [](const std::string& wanted, const std::string& value) {
    return !wanted.empty() && wanted == value;
  };
  bool hasQuest = false, hasMatch = false;
  for (const QuestMetaModel::Quest& quest : services.Get<QuestMetaModel>().GetQuestModels()) {
    const QuestState& state = quest->State();
    const int round = state.questCampaignItemRoundCount;
    if (quest->Type() != QuestType::Campaign || !passes(condition.questId, state.questId) ||
        !passes(condition.questCampaignId, state.questCampaignId) ||
        !passes(condition.questCampaignItemId, state.questCampaignItemId) ||
        !passes(condition.questDefinitionId, quest->Definition().questDefinitionId) ||
        condition.questCampaignItemRoundCount.value_or(round) != round) {
      continue;
    }
    hasQuest = true;
    // Results add up over the quests, so one matching quest is enough even when later ones don't
    // match.
    hasMatch |= matches(condition.nextMilestone, quest->GetCurrentNextMilestone()) ||
                matches(condition.questStyle, quest->CurrentStyle()) || condition.questMode == quest->Mode();
  }
  return hasQuest && hasMatch != condition.invert;
}

}  // namespace

void AddQuests(FeatureRegistry& features) {
  features.AddRootModule<QuestsBindings>();
  features.Table<config::KnownNames>().Add("Quest action", {"ParticipateReplayable"});
  features.AddLoadable<QuestMetaModel>();
  AddQuestViews(features);
  features.Table<sequencer::TessivarValidators>().quest = &ValidateVontCondition;
  // The provider runs when parameters are made for an element event, so the flag shows the model's
  // state at that time and not at registration.
  features.Table<ui::EventParamProviders>().AddToElementEvents(
      [](Uses<QuestMetaModel> services, sequencer::EventParams& params) {
        params.hasActiveQuest = services.Get<QuestMetaModel>().GetActiveQuest(QuestType::Campaign) != nullptr;
      });
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<QuestsMetaConfig>("QuestsClientMeta");
  // Each key becomes a path such as "QuestDefinitions.WidgetConfig", and all of them refer to
  // QuestConfig documents.
  for (const char* key : {"WidgetConfig", "ProgressionConfig", "SlotGameConfig", "MilestonesConfig", "LobbyConfig",
                          "NotificationsConfig", "TimeBasedStylesConfig", "TasksConfig"}) {
    documents.AddReference<QuestConfig>(fmt::format("QuestDefinitions.{}", key));
  }
}

}  // namespace velkor::meta
