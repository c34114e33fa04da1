#pragma once

#include "onboarding/forward.h"
#include "onboarding/tutorial/tutorial_manager.h"

#include <string>
#include <string_view>

namespace velkor::onboarding {

/// What the survey tells the manager. It lasts for one run of the program.
struct TutorialSurveyState {
  std::string slotGameId;     // the slot to which tutorials lead
  bool isDialogDone = false;  // the question has been asked
  bool isOn = false;          // and answered, either way
  bool isInGame = false;      // the open screen is the survey's slot
  bool isStepDone = false;    // no step is left to come

  bool IsInProgress() const { return isOn && isInGame && !isStepDone; }
};

/// The tutorials of the partner edition: the survey's, and those about boosters, collections and the saga. Only here
/// can a shroud lock the interface.
class HQTutorialManager final : public TutorialManager {
 public:
  using Dependencies = Uses<TutorialManager::Dependencies, CoroutineRunner, EventManager, ui::IDialogQueueManager,
                            ui::Interruptions, player::PlayerProgressManager, sequencer::PresetEventActionLoader,
                            player::UnlockablesManager, ui::ViewLockerManager>;

  INJECT(HQTutorialManager(Dependencies services));

  TutorialSurveyState& Survey() { return survey_; }
  /// Asks whether the player wants to be guided, once for each run.
  void DoSurveyDialog();

  /// Does nothing to a survey step that locks the interface: the player has to spin. Without the chips for that, the
  /// lock ends, and the step if the game waits for it.
  void DeactivateShroud() override;
  /// Removes that one, too. The lock stays while the survey is in progress.
  void ForceDeactiveShroud();
  bool HasTutorial() const override { return TutorialManager::HasTutorial() || !shrouds_.IsFullyClosed(); }
  void ShowSecondSpinTutorialIfNeeded() override;

  void DoSlotsBoosterTutorial(ui::IBoosterTutorialTargets& boosters) override;
  void DoSlotsBoosterTriggerTutorial(ui::IBoosterTutorialTargets&) override;
  void DoSlotsBoosterExpiredTutorial(ui::IBoosterTutorialTargets&) override;
  void DoBoosterInventoryButtonShroud(GameObject& button) override;
  void DoFirstCollectibleShroud() override { Run("ShroudFirstCollectible"); }
  void DoFinishFirstCollectibleShroud() override;
  void DoSagaTutorial(GameObject& tasksButton) override;
  void DoSagaChallengeWildTutorial(GameObject& tasksButton) override;
  void DoSagaChallengeViewMapShroud(GameObject& button) override;
  void DoShowDialogJourneyWelcome() override;

  GameObject* GetTutorialGameObject(std::string_view targetId, const TutorialContext& context) override;
  void LockInterface(float lockSpinButtonDuration) override;
  void OnShroudFailed() override;

 private:
  void CheckTutorialStates(const sequencer::EventAction& screen) override;
  void OnMissingEvent(std::string_view tutorialEventId) override;
  int GachaLevel() const;
  bool KnowsGacha() const;
  Task<> CoBoosterTrigger();
  Task<> CoLockSpinButton(float seconds);
  void Unlock();

  Dependencies services_;
  TutorialSurveyState survey_;
  bool secondSpinShouldDisplay_ = true;
  bool isLockInterface_ = false;  // by the shroud that is shown
  TaskHandle lockingSpinButton_;
  Subscription viewLock_, inputSpin_, screenLoading_, lowFunds_;
  TaskScope tasks_;
};

}  // namespace velkor::onboarding
