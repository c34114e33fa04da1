/*
 * Connects the challenge classes to the application: it binds them, registers the actions by which
 * sequencer documents call them, and adds the names of the events they raise. Root bindings are
 * shared between contexts, while the widget's and the dialogs' classes belong to the context of
 * their module. Each module binds its types first and then adds the actions that use them. The
 * same functions that add the actions are also entered in a table under the module's name, so a
 * new action needs adding in one place only.
 */
#include "meta/saga/challenge/saga_challenges_feature.h"

#include "framework/feature_registry.h"
#include "meta/saga/challenge/element_saga_challenge_decorator.h"
#include "meta/saga/challenge/node_leaderboard.h"
#include "meta/saga/challenge/saga_automatic_start.h"
#include "meta/saga/challenge/saga_challenge_page.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/challenge/saga_quest_widget_controller.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/challenge/saga_widget_buttons.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"

namespace velkor::meta {

using sequencer::ArgsParams;
using sequencer::EventSequencerActionMap;
using sequencer::TargetsParams;

namespace {

using Widget = SagaQuestWidgetController;
using ChallengeDialog = ElementSagaChallengeDecorator;
using CompleteDialog = ElementSagaCompleteDecorator;

// Parameters of "SetAllSagaButtonsState". The buttons are made inactive unless the document says
// otherwise.
struct SetAllSagaButtonsStateParams {
  bool active = false;
};
// Ties the field to its name in the document; renaming "Active" would cut off the documents that
// use it.
void Describe(Fields& f, SetAllSagaButtonsStateParams& p) { f("Active", p.active); }

// Takes the parameters by value, so that they live in the coroutine's frame while the dialog is
// being set up, and then hands them on to the method.
Task<> CoChallengeDialogInit(ChallengeDialog& dialog, ArgsParams p) {
  co_await dialog.CoChallengeDialogInit(std::move(p));
}
Task<> CoBuildCompleteDialog(CompleteDialog& dialog, ArgsParams p) {
  co_await dialog.CoBuildCompleteDialog(std::move(p));
}

// The first parameter of each handler is the object it works on, and its type has to be bound in
// the same context: here `SagaWidgetButtons` and the widget, both from the module below. Instant
// actions are done when the handler returns; the outro and the wheel return a task, because they
// take time.
void AddSagaQuestWidgetActions(EventSequencerActionMap& actions) {
  actions.AddInstant("InitQuestTasks", [](SagaWidgetButtons& buttons, const TargetsParams& p) { buttons.Init(p); });
  actions.AddInstant("InitTaskMeters", [](Widget& widget, const TargetsParams& p) { widget.InitMeters(p); });
  actions.AddInstant("CheckQuestTaskIntro", [](Widget& widget) { widget.QuestIntro(); });
  actions.AddCoroutine("CheckQuestTaskOutro", [](Widget& widget) { return widget.QuestOutro(); });
  actions.AddCoroutine("QuestTaskTotalFill",
                       [](Widget& widget, Widget::WheelProgressParams p) { return widget.MainWheelProgress(p); });
}

// Serves two dialogs, the one that offers a challenge and the one for its completion. Their module
// binds both classes, whichever of them a document uses.
void AddChallengeDialogActions(EventSequencerActionMap& actions) {
  actions.AddCoroutine("ChallengeDialogInit", &CoChallengeDialogInit);
  actions.AddInstant("SetupChallenge", [](ChallengeDialog& dialog, const ArgsParams& p) { dialog.SetupChallenge(p); });
  actions.AddInstant("BindDifficultyButton",
                     [](ChallengeDialog& dialog, const ArgsParams& p) { dialog.BindDifficultyButton(p); });
  actions.AddInstant("SetAllSagaButtonsState", [](ChallengeDialog& dialog, const SetAllSagaButtonsStateParams& p) {
    dialog.SetAllButtonState(p.active);
  });
  actions.AddInstant("DoSagaChallengeViewMapShroud",
                     [](ChallengeDialog& dialog, const ArgsParams& p) { dialog.DoSagaChallengeViewMapShroud(p); });
  actions.AddCoroutine("BuildCompleteDialog", &CoBuildCompleteDialog);
  actions.AddInstant("Dismiss", [](CompleteDialog& dialog) { dialog.Dismiss(); });
}

// Without `CrossContext`, each context with this module gets a widget, buttons and automatic start
// of its own. What they have to share is in `SagaWidgetSession`, which the root module binds.
class SagaQuestWidgetBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<SagaAutomaticStart>().ToSelf();
    Bind<SagaWidgetButtons>().ToSelf();
    Bind<Widget>().ToSelf();
  }
  // Runs after the binding, when the types that the handlers need are known.
  void OnPostBind() override { AddSagaQuestWidgetActions(GetInstance<EventSequencerActionMap>()); }
};

// Goes by the leaderboard's name but binds everything that the challenge dialogs need, the page
// and both decorators included.
class NodeLeaderboardBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<NodeLeaderboard>().ToSelf();
    Bind<SagaChallengePage>().ToSelf();
    Bind<ChallengeDialog>().ToSelf();
    Bind<CompleteDialog>().ToSelf();
  }
  void OnPostBind() override { AddChallengeDialogActions(GetInstance<EventSequencerActionMap>()); }
};

// These live across contexts: a join has to outlast its dialog, the flow has to go on while
// screens change, and the session's flag has to be the same for all slots.
class SagaChallengesBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<SagaChallengeStarter>().ToSelf().CrossContext();
    Bind<SagaQuestDialogsFlow>().ToSelf().CrossContext();
    Bind<SagaWidgetSession>().ToSelf().CrossContext();
  }
  // The result isn't used. Asking for the flow creates it, and its constructor subscribes to the
  // signals; otherwise it would miss quests that start before something else needs it.
  void OnInit() override { GetInstance<SagaQuestDialogsFlow>(); }
};

}  // namespace

// Kept outside the unnamed namespace, since the header offers it to the code that sets up
// "sagamap".
void AddSagaFailedDialogAction(EventSequencerActionMap& actions) {
  actions.AddCoroutine("BuildFailedDialog", &CoBuildFailedDialog);
}

void AddSagaChallenges(FeatureRegistry& features) {
  features.AddRootModule<SagaChallengesBindings>();
  // These have to match the strings that the page, the leaderboard and the dialogs raise, letter
  // by letter. An event renamed there has to be renamed here and in the documents too.
  features.Table<sequencer::EventNames>().Add({"OnNodeSetupStart",
                                               "OnNodeSetup",
                                               "OnNodeSetupEnd",
                                               "OnChallengeButtonSelected",
                                               "OnChallengeButtonUnselected",
                                               "ChallengeDialogLeftButtonClicked",
                                               "ChallengeDialogRightButtonClicked",
                                               "StartSetupChallengePanel",
                                               "StartSetupChallengeTask",
                                               "SetupChallengeTask",
                                               "EndSetupChallengeTask",
                                               "StartSetupChallengeLimit",
                                               "SetupChallengeLimit",
                                               "EndSetupChallengeLimit",
                                               "OnLeaderboardLoading",
                                               "OnLeaderboardLoaded",
                                               "OnLeaderboardItem",
                                               "SetupCompleteDialog",
                                               "SetCompleteDialogTextLine1",
                                               "SetCompleteDialogTextLine2",
                                               "SetCompleteDialogTextLine3",
                                               "ClaimAward"});
  features.AddModule<SagaQuestWidgetBindingModule>("sagaquestwidget");
  features.AddModule<NodeLeaderboardBindingModule>("nodeleaderboard");
  // The names repeat those of the modules above and have to stay the same as them. "sagamap" gets
  // only its action here, not a module.
  features.Table<sequencer::LocalActions>().Add(&AddSagaQuestWidgetActions, {"sagaquestwidget"});
  features.Table<sequencer::LocalActions>().Add(&AddChallengeDialogActions, {"nodeleaderboard"});
  features.Table<sequencer::LocalActions>().Add(&AddSagaFailedDialogAction, {"sagamap"});
}

}  // namespace velkor::meta
