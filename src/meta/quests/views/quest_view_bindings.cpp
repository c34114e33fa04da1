/*
 * Connects the campaign quest's widget, dialog and leaderboard to the sequencer. AddQuestViews
 * registers a module for each of the three, plus a shared one that supplies the main dialog's
 * first event params. When a context is built, its module binds the class it needs, if there is
 * one, and then adds named actions to the context's action map; each action forwards its parsed
 * params to the injected object. The leaderboard has no such object, only a coroutine that fetches
 * the rows and raises an event for each.
 */
#include "meta/quests/views/quest_view_bindings.h"

#include "base/containers/stable_sort.h"
#include "config/document_types.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "meta/quests/quest_views.h"
#include "meta/quests/quests_api_controller.h"
#include "meta/quests/views/campaign_quest_widget_controller.h"
#include "meta/quests/views/element_quest_dialog_decorator.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/playback/raise_event.h"
#include "social/auth/social_auth_flow_controller.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"

namespace velkor::meta {

using sequencer::ArgsParams;
using sequencer::EventParams;
using sequencer::EventSequencerActionMap;
using sequencer::TargetsParams;

namespace {

// Instant actions are done when the call returns, while coroutine actions hand their task back to
// the sequencer. Sequences refer to the actions by these strings, so a rename has to be made there
// too.
void AddWidgetActions(EventSequencerActionMap& actions) {
  using Widget = CampaignQuestWidgetController;
  actions.AddInstant("CreateQuestMilestone", [](const TargetsParams& p, Widget& w) { w.InitQuestMilestone(p); });
  actions.AddCoroutine("CheckQuestIntro", [](Widget& w) { return w.CheckIntro(); });
  actions.AddCoroutine("CheckQuestOutro", [](Widget& w) { return w.CheckOutro(); });
  // The params are taken by value and moved on, because the fill goes on after this call has
  // returned.
  actions.AddCoroutine("QuestMeterFill",
                       [](WheelProgressParams p, Widget& w) { return w.WheelProgress(std::move(p)); });
}

// The action map is fetched only in the post-bind step, when the context's bindings are in place.
class CampaignQuestWidgetBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<CampaignQuestWidgetController>().ToSelf(); }
  void OnPostBind() override { AddWidgetActions(GetInstance<EventSequencerActionMap>()); }
};

void AddDialogActions(EventSequencerActionMap& actions) {
  using Dialog = ElementQuestDialogDecorator;
  actions.AddInstant("BuildQuestProgression", [](const TargetsParams& p, Dialog& d) { d.BuildQuestProgression(p); });
  actions.AddInstant("SetupMilestones", [](const ArgsParams& p, Dialog& d) { d.SetupMilestones(p); });
  actions.AddInstant("SetMilestoneButtons", [](const ArgsParams& p, Dialog& d) { d.SetMilestoneButtons(p); });
  actions.AddInstant("SetupMeters", [](const ArgsParams& p, Dialog& d) { d.SetupMeters(p); });
  actions.AddInstant("SetupCountdownText", [](const ArgsParams& p, Dialog& d) { d.SetupCountdownText(p); });
  actions.AddInstant("SetupProgressMarkers", [](const TargetsParams& p, Dialog& d) { d.SetupProgressMarkers(p); });
}

class QuestDialogBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<ElementQuestDialogDecorator>().ToSelf(); }
  void OnPostBind() override { AddDialogActions(GetInstance<EventSequencerActionMap>()); }
};

// Starts from the root's params and adds those of the campaign quest. With no quest on display the
// root's params go out as they are.
class QuestMainDialogInitParamsCreator final : public ui::ILunetInitParamsCreator {
 public:
  INJECT(QuestMainDialogInitParamsCreator(const QuestMetaModel& quests, ui::RootEventParamsFactory& root))
      : quests_(quests), root_(root) {}

  std::shared_ptr<EventParams> CreateEventParams() override {
    std::shared_ptr<EventParams> params = root_.CreateEventParams();
    if (const auto quest = quests_.GetQuestToDisplay(QuestType::Campaign)) AddCampaignQuestParams(*params, *quest);
    return params;
  }

 private:
  const QuestMetaModel& quests_;
  ui::RootEventParamsFactory& root_;
};

// The creator is bound under the main dialog's name, so it is found by that name among other
// creators of the same interface.
class SharedQuestViewBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<ui::ILunetInitParamsCreator>()
        .To<QuestMainDialogInitParamsCreator>()
        .ToName(ui::InitParamsCreatorInfo::QuestMainDialog)
        .PerContext();
  }
};

using LeaderboardServices =
    Uses<sequencer::EventServices, social::ISocialAuthFlowController, QuestMetaModel, QuestsApiController>;

/// Raises "OnQuestLeaderboardItem" for the player and each friend, most completed rounds first. Does nothing for a
/// player who hasn't signed in.
Task<> CoBuildQuestLeaderboard(LeaderboardServices element) {
  const auto quest = element.Get<QuestMetaModel>().GetQuestToDisplay(QuestType::Campaign);
  const auto& signIn = element.Get<social::ISocialAuthFlowController>();
  // This check comes before the one for the quest, so a missing quest is an error only for a
  // player who is signed in.
  if (!signIn.IsLoggedIn() || !signIn.GetCurrentUser()) co_return;
  if (!quest) throw std::logic_error("Cannot create player quest leaderboard item if no quest campaign joined.");
  // The round count is lowered by one to give the completed rounds, so a count of 4 enters the
  // list as 3. The row is built before the request and keeps the values of that moment.
  const QuestLeaderboardItem self{*signIn.GetCurrentUser(), quest->State().questCampaignRoundCount - 1, true};
  auto rows = co_await element.Get<QuestsApiController>().CoGetLeaderboard(quest->State().questCampaignId);
  // Without an answer no event is raised at all, not even for the player's own row.
  if (!rows) co_return;
  // The player goes in first and the sort is stable, so they come before friends with the same
  // count. With 3 rounds against friends with 5, 3 and 1, the order is 5, the player, 3, 1, and
  // the player's index is 1.
  rows->insert(rows->begin(), self);
  StableSortBy(*rows, [](const QuestLeaderboardItem& row) { return -row.numCompletedNodes; });
  for (int index = 0; const QuestLeaderboardItem& row : *rows) {
    sequencer::RaiseEvent(element, "OnQuestLeaderboardItem", [&](EventParams& params) {
      params.index = index;
      params.type = row.isSelf ? "Self" : "Friend";
      params.id = row.user.userId;
      params.name = row.user.name;
      params.firstName = row.user.firstName;
      params.url = row.user.avatarUrl;
      params.count = row.numCompletedNodes;
    });
    ++index;
  }
}

void AddLeaderboardActions(EventSequencerActionMap& actions) {
  // The action ends at once and the runner carries the request on, so a sequence can't count on
  // the rows being there when its next step runs.
  actions.AddInstant("BuildQuestLeaderboard", [](CoroutineRunner& runner, LeaderboardServices element) {
    runner.Start(CoBuildQuestLeaderboard(element));
  });
}

class QuestLeaderboardBindingModule final : public ContextBindingModule {
  void OnBind() override {}
  void OnPostBind() override { AddLeaderboardActions(GetInstance<EventSequencerActionMap>()); }
};

}  // namespace

void AddQuestViews(FeatureRegistry& features) {
  features.AddRootModule<SharedQuestViewBindings>();
  features.Table<sequencer::EventNames>().Add<QuestWidgetSequenceEnum>();
  // The dialog decorator and the leaderboard raise these events by plain strings, so this list has
  // to match the strings used there.
  features.Table<sequencer::EventNames>().Add(
      {"BuildAvatar", "OnMilestoneTapped", "SetMetersStatus", "SetMilestoneStatus", "OnQuestLeaderboardItem"});
  features.AddModule<CampaignQuestWidgetBindingModule>("campaignquestwidget");
  features.AddModule<QuestDialogBindingModule>("questdialog");
  features.AddModule<QuestLeaderboardBindingModule>("questleaderboard");
  auto& actions = features.Table<sequencer::LocalActions>();
  actions.Add(&AddWidgetActions, {"campaignquestwidget"});
  actions.Add(&AddDialogActions);
  actions.Add(&AddLeaderboardActions, {"questleaderboard"});
  auto& documents = features.Table<config::DocumentTypes>();
  for (const char* key : {"RootElement", "RootElementDefinition.ConfigId"})
    documents.AddReference<ui::ElementRootConfig>(key);
  documents.AddReference<ui::ElementModelConfig>("RootElementModel");
  // The quest dialog creates objects such as "Milestone_0" and "Meter_0" while it runs. These
  // patterns declare them as views that come from code.
  documents.AddCodeView("Milestone*");
  documents.AddCodeView("Meter_*");
}

}  // namespace velkor::meta
