#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/color.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/machine_interfaces.h"

#include <optional>
#include <string>

namespace velkor::slots {

struct SpinButtonConfig;
struct SpinModeButtonStateOverride;

/// Keeps the spin button's label, colour and enabled state in step with the phase of the slot, and turns presses into
/// the input signal. It makes no decisions about spinning.
class SpinButtonController final : public ISpinButtonController {
 public:
  using Dependencies = Uses<BasicSlotsSignals, sequencer::EventSequencer, config::IAssetBundleLoader, games::IBetModel,
                            sequencer::ICommonEventParamsFactory, ui::Interruptions, SlotsLockingModel,
                            ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(SpinButtonController(Dependencies services, const ISource<BasicSlotsConfig>& config,
                              const FreeSpinsModel& freeSpins, const TumbleStateModel& tumbles,
                              const AutomaticPlaysModel& autoPlay, ISlamStopController& slamStop,
                              IProgressiveSlotsController& jackpots, CoroutineRunner& runner));

  /// Throws when the document names no button, or one that doesn't exist.
  Task<> CoInit();
  void CleanUp();
  GameObject* GetSpinButtonGameObject() const;

  // The phases of a spin, in their order.
  void PreSpinStart();
  void OnSlamStopPressed() { SetEnabled(false); }
  void PreWinCelebration();
  void WinCelebration() override;
  void OnSkipPressed() { SetEnabled(false); }
  void PostWinCelebration();
  void PreTumbleStart() { ChangeMode(Mode::Skip); }
  void SpinFinished();

  /// Also after a retrigger, and when the slot opens during free spins.
  void FreeSpinStarted();
  void FreeSpinEnded();

  void Pause() { SetEnabled(false); }
  void Resume() { SetEnabled(!isSlotsLocked_); }
  void OnSpinModeChanged();
  void OnBetTierChanged();
  void SetIsIdle(bool isIdle);
  /// A later unlock of the screen lifts this lock too.
  void TutorialEnableSpinButton(bool isLock) { SetViewLocked(isLock); }

 private:
  enum class State { Normal, Jackpot, FreeSpin };                            // chooses the colour
  enum class Mode { Normal, AutoSpin, AutoSpinStop, FreeSpin, Stop, Skip };  // chooses the label

  const SpinButtonConfig& Config() const;
  void ListenToButton();
  void ListenToLocks();
  Task<> CoLoadIdleAnimation();
  Task<> CoShowStateAtEndOfFrame();
  void SetWaitsForPlayer(bool waits);
  void SetViewLocked(bool isLocked);
  void SetEnabled(bool isEnabled);
  void ChangeState(State state);
  void ChangeMode(Mode mode);
  void ShowFreeSpins(const std::string& freeSpinId, int spinsLeft);
  void ShowPaidMode();
  void UpdateStateByBetTier();
  const SpinModeButtonStateOverride* FindOverride() const;
  Color GetColor() const;
  std::string GetLabelKey() const;

  Dependencies services_;
  const ISource<BasicSlotsConfig>& config_;
  const FreeSpinsModel& freeSpins_;
  const TumbleStateModel& tumbles_;
  const AutomaticPlaysModel& autoPlay_;
  ISlamStopController& slamStop_;
  IProgressiveSlotsController& jackpots_;

  Ref<ui::SpinButton> button_;
  Ref<GameObject> idleAnimation_, progressiveAnimation_;
  std::optional<Color> progressiveColor_;
  State state_ = State::Normal;
  Mode mode_ = Mode::Normal;
  std::string freeSpinId_;
  int freeSpinsLeft_ = 0;
  bool isEnabled_ = true, isIdle_ = false, isSlotsLocked_ = false, isViewLocked_ = false, waitsForPlayer_ = false;

  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
