/*
 * Leads a new player through tutorial steps in one slot and sends other slot visits to the intro.
 * Signals drive it: an opened screen shows whether this is the survey's slot, and a change to
 * waiting for input may start steps. The spin count and the started steps are kept here, the rest
 * of the progress in the state that the manager's Survey() returns. CoLoad has to deliver the
 * document before a step can run.
 */
#include "onboarding/tutorial/tutorial_survey_controller.h"

#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "games/slots/model/basic_slots_signals.h"
#include "onboarding/tutorial/hq_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::onboarding {
namespace {

/// Null on other screens, the offline slot included.
const sequencer::EventAction* FindOpenSlot(Uses<ui::IMainController> services) {
  const sequencer::EventAction* screen = services.Get<ui::IMainController>().GetCurrentAction();
  return screen && screen->systemType == "BasicSlots" ? screen : nullptr;
}

}  // namespace

TutorialSurveyController::TutorialSurveyController(Dependencies services, HQTutorialManager& manager)
    : services_(services), manager_(manager) {
  auto& events = services.Get<EventManager>();
  subscriptions_ += events.subViewLoadSignal.AddListener([this] { manager_.Survey().isInGame = false; });
  subscriptions_ += events.subViewOpenedSignal.AddListener([this](ui::ISubViewController&) { OnScreenOpened(); });
  subscriptions_ += services.Get<slots::SharedSlotSignals>().spinStartedSignal.AddListener([this] { OnSpinStarted(); });
}

Task<> TutorialSurveyController::CoLoad() {
  survey_ =
      co_await services_.Get<config::ConfigsMap>().GetYendraConfig<TutorialSurvey>(config::ConfigKeys::TutorialSurvey);
  if (survey_) manager_.Survey().slotGameId = survey_->slotGameId;
}

void TutorialSurveyController::SurveyDialogSetActiveFlag(bool isActive) {
  TutorialSurveyState& state = manager_.Survey();
  state.isOn = true;
  // A refusal marks the steps as done at once, and so does a document that is absent or has no
  // step left.
  state.isStepDone = !isActive || !HasStepsLeft();
  if (state.IsInProgress()) return DoSurveyStep();
  if (FindOpenSlot(services_)) manager_.DoSlotsIntroTutorial();
}

void TutorialSurveyController::OnScreenOpened() {
  const sequencer::EventAction* slot = FindOpenSlot(services_);
  TutorialSurveyState& state = manager_.Survey();
  state.isInGame = slot && survey_ && slot->actionId == survey_->slotGameId;
  // The listener belongs to the slot that was open before, so it ends even when the new screen is
  // no slot.
  spinStateChanged_.End();
  if (!slot) return manager_.ResetSlotsIntro();
  if (auto* signals = TutorialTargets(services_).Find<slots::BasicSlotsSignals>()) {
    spinStateChanged_ = signals->spinStateChangedSignal.AddListener([this](slots::SpinState, slots::SpinState now) {
      if (now == slots::SpinState::WaitingForInput) DoSurveyStep();
    });
  }
  if (state.isInGame && manager_.IsPlayerNew()) {
    if (!state.isDialogDone) return manager_.DoSurveyDialog();
    if (state.IsInProgress()) return DoSurveyStep();
  }
  manager_.DoSlotsIntroTutorial();
}

/// Also starts a step whose number went by during free spins, which don't wait for the player.
void TutorialSurveyController::DoSurveyStep() {
  if (!manager_.Survey().IsInProgress() || !survey_) return;
  for (size_t i = 0; i < survey_->steps.size(); ++i) {
    const TutorialSurveyStepConfig& step = survey_->steps[i];
    // Inserting the index marks the step as started, so it must come after the test of the number.
    // With steps at 0 and 2, the first is due on acceptance, the second when the slot waits for
    // input after the second spin.
    if (step.spinNumber > spinNumber_ || !startedSteps_.insert(i).second) continue;
    isStepInProgress_ = true;
    manager_.DoTutorialEventSequenceAction(step.tutorialEventId);
  }
}

void TutorialSurveyController::OnSpinStarted() {
  if (!manager_.Survey().IsInProgress()) return;
  ++spinNumber_;
  // HasStepsLeft counts started steps, not finished ones, so the spin after the last step's start
  // completes the survey. Before that, the shroud goes only if a step was in progress.
  manager_.Survey().isStepDone = !HasStepsLeft();
  if (std::exchange(isStepInProgress_, false) || !HasStepsLeft()) manager_.ForceDeactiveShroud();
}

bool TutorialSurveyController::HasStepsLeft() const { return survey_ && startedSteps_.size() < survey_->steps.size(); }

DMTutorialSurveyController::DMTutorialSurveyController(Dependencies services, TutorialManager& manager)
    : screenOpened_(
          services.Get<EventManager>().subViewOpenedSignal.AddListener([services, &manager](ui::ISubViewController&) {
            // The manager is held by reference and has to outlive screenOpened_.
            FindOpenSlot(services) ? manager.DoSlotsIntroTutorial() : manager.ResetSlotsIntro();
          })) {}

}  // namespace velkor::onboarding
