/*
 * Wires the tutorials into the game: it picks the manager and survey controller for the edition,
 * lets action sequences start tutorials, and registers the names and document types that config
 * checking relies on. AddTutorials is the entry point and registers the rest. The bindings choose
 * the implementations later, when the config can be asked for the edition, and the actions reach
 * these through their interfaces.
 */
#include "onboarding/tutorial/tutorial_feature.h"

#include "base/exceptions.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "onboarding/tutorial/dm_tutorial_manager.h"
#include "onboarding/tutorial/hq_tutorial_manager.h"
#include "onboarding/tutorial/tutorial_survey_controller.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/dialogs/slider_dialog.h"

namespace velkor::onboarding {
namespace {

using ui::ISlotsTutorialManager;

/// { "System": "Tutorial", "SystemType": "StartTutorialEvent", "ActionId": "ShroudSpinButton" }
class TutorialSystem final : public sequencer::IActionResponder {
 public:
  INJECT(TutorialSystem(ISlotsTutorialManager& tutorials)) : tutorials_(tutorials) {}

  // Takes the action's id as the id of the tutorial event. Another system type throws, so a
  // mistyped action doesn't pass unnoticed.
  TaskHandle StartAction(const sequencer::EventAction& action) override {
    if (action.systemType != "StartTutorialEvent")
      throw ConfigException(fmt::format("'{}' is not a tutorial action.", action.systemType));
    tutorials_.DoTutorialEventSequenceAction(action.actionId);
    // An empty handle, which doesn't follow the tutorial: the event runs on by itself after this
    // returns.
    return {};
  }

 private:
  ISlotsTutorialManager& tutorials_;
};

/// A paged dialog of a tutorial step.
class TutorialDialog final : public ui::SliderDialog {};

class TutorialBindings final : public ContextBindingModule {
  void OnBind() override {
    // Every kind other than HQ gets the DM classes, so a new kind lands there unless it has a
    // branch of its own.
    if (GetInstance<ConfigManager>().Config().edition.tutorials == TutorialKind::HQ) {
      // The interface and the class are bound in one chain, so code that asks for either gets the
      // same manager, with one set of flags and one queue of shrouds.
      Rebind<ISlotsTutorialManager>().Bind<HQTutorialManager>().To<HQTutorialManager>().CrossContext();
      Bind<ITutorialSurveyController>().To<TutorialSurveyController>().CrossContext();
    } else {
      Rebind<ISlotsTutorialManager>().Bind<TutorialManager>().To<DMTutorialManager>().CrossContext();
      Bind<ITutorialSurveyController>().To<DMTutorialSurveyController>().CrossContext();
    }
    // Bound under the system's name, because other systems can have responders with the same
    // interface.
    Bind<sequencer::IActionResponder>()
        .To<TutorialSystem>()
        .ToName(sequencer::EventActionSystem::Tutorial)
        .CrossContext();
  }
};

struct SetTutorialQuestionFlag {
  bool flag = false;
};
void Describe(Fields& f, SetTutorialQuestionFlag& p) { f("Flag", p.flag); }

// Used twice: the binding module adds the action to the live map, and AddTutorials lists it as
// local to that module. One function keeps the two alike.
void AddQuestionActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetTutorialQuestionFlag",
                     [](const SetTutorialQuestionFlag& p, ITutorialSurveyController& survey) {
                       survey.SurveyDialogSetActiveFlag(p.flag);
                     });
}

class TutorialQuestionBindingModule final : public ContextBindingModule {
  void OnBind() override {}
  // Done after binding, since it needs an actual instance of the map and not just a binding for
  // it.
  void OnPostBind() override { AddQuestionActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

// Unlike the question action, these are registered as common actions, so they don't depend on a
// module being named.
void AddCollectionActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("DoFirstCollectibleShroud",
                     [](ISlotsTutorialManager& tutorials) { tutorials.DoFirstCollectibleShroud(); });
  actions.AddInstant("DoFinishFirstCollectibleShroud",
                     [](ISlotsTutorialManager& tutorials) { tutorials.DoFinishFirstCollectibleShroud(); });
}

}  // namespace

void AddTutorials(FeatureRegistry& features) {
  features.AddRootModule<TutorialBindings>();
  // Must match the type that TutorialSystem::StartAction accepts.
  features.Table<config::KnownNames>().Add("Tutorial action", {"StartTutorialEvent"});
  // The values a step's TargetId may have. A name added here also needs code that finds its
  // object.
  features.Table<config::KnownNames>().Add(
      "tutorial target", {"AutoSpinButton", "BetPlusButton", "BoosterHighlightButton", "BoosterTriggerButton",
                          "Collectible6", "DiceRollButton", "FirstCollectionBookButton", "GachaRollButton", "GameCard",
                          "HomeGameCard", "MaxBetButton", "SagaWidget", "SecondSpinButton", "SpinButton"});
  // Events that code starts by id, such as "ShroudSpinButton" in DoSlotsIntroTutorial. One that is
  // listed here may leave out its SystemType; one that isn't needs a screen or a survey step.
  features.Table<config::KnownNames>().Add(
      "start of the tutorial event",
      {std::string(kSpinHintEvent), "ShowDialogJourneyWelcome", "ShroudBoosterActivateSpinButton",
       "ShroudBoosterButton", "ShroudBoosterExpired", "ShroudBoosterInventoryButton", "ShroudFinishFirstCollection",
       "ShroudFirstCollectible", "ShroudHomeGameCard", "ShroudMaxBetButton", "ShroudSagaChallengeViewMap",
       "ShroudSagaChallengeWildWidget", "ShroudSagaWidget", "ShroudSpinButton", "TutorialSurveyDialog"});
  features.AddLoadable<ISlotsTutorialManager>();
  features.AddLoadable<ITutorialSurveyController>();
  // The same module name is given to the local actions below, and the two must stay equal.
  features.AddModule<TutorialQuestionBindingModule>("tutorialquestioncontroller");
  features.AddComponent<TutorialDialog>("TutorialDialog");
  features.Table<sequencer::LocalActions>().Add(&AddQuestionActions, {"tutorialquestioncontroller"});
  features.Table<sequencer::CommonActions>().Add(&AddCollectionActions);
  auto& documents = features.Table<config::DocumentTypes>();
  // Ties each document's name to the struct whose Describe function reads and checks it.
  documents.Add<TutorialConfig>("TutorialMeta");
  documents.Add<TutorialSurvey>("TutorialSurvey");
}

}  // namespace velkor::onboarding
