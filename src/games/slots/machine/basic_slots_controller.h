#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/core/context/sub_game_loader.h"
#include "games/core/game_engine.h"
#include "games/slots/model/machine_interfaces.h"
#include "games/slots/model/playfield/symbol.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {
class IEventExecutor;
}
namespace velkor::ui {
class ISlotsTutorialManager;
}

namespace velkor::slots {

class AutoPlayController;
class BasicSlotsModel;
class FreeSpinsController;
class FreeSpinsModel;
class IProgressiveSlotsController;
class SpinButtonController;
class SpinFlow;
class TumbleStateModel;
enum class SpinState;

/// Runs a slot: its life cycle, the player's input, and what follows each spin.
///
/// At most one routine runs at a time: the intro, a run of spins and tumbles, or the return from a bonus game. Only
/// when none does can input start a spin. A routine that throws ends in the restart dialog.
class BasicSlotsController final : public games::IGameEngineController,
                                   public games::ISubGameHost,
                                   public IBasicSlotsController {
 public:
  INJECT(BasicSlotsController(Services& services, BasicSlotsModel& model, FreeSpinsModel& freeSpinsModel,
                              TumbleStateModel& tumbles, SpinFlow& flow, FreeSpinsController& freeSpins,
                              AutoPlayController& autoPlay, SpinButtonController& spinButton,
                              IProgressiveSlotsController& jackpots, ui::ISlotsTutorialManager& tutorial,
                              sequencer::IEventExecutor& events, CoroutineRunner& runner));

  Task<> CoInit() override;
  Task<> CoIntro() override;
  /// The screen is about to be left.
  void SaveSession();
  Task<> CoOutro() override;
  void Destroy() override;

  void SetManualPlayMode() override;
  TaskHandle Pause() override;
  /// Continues with the state that has been loaded, as soon as the running routine has ended.
  TaskHandle Resume() override;
  void ResumeAfterSubGame() override;

  /// In the slot's name; the spin button stays usable.
  void SetUiLocked(bool isLocked);

 private:
  enum class Next { Nothing, Spin, Tumble };

  void ListenToInput();
  void ListenToApplication();
  Task<> CoChooseFirstBet();
  void OnSpinButtonPressed();
  void OnSpinStateChanged(SpinState state);

  /// After the running one, if there is one.
  TaskHandle StartRoutine(Task<Next> first);
  Task<> CoRoutine(TaskHandle previous, Task<Next> first);
  void TrySpin();
  bool TryToPay();
  void FailSpin();

  Task<Next> CoEnter(std::function<void()> entered);
  Task<Next> CoResume(bool reloadsState);
  Task<Next> CoSpinFinished();
  Task<> CoBetweenPaidSpins(bool hasTutorial);
  Next ContinueAfterResult();
  /// Sets the state for what comes next.
  Next ChooseNext();
  Task<> CoPendingLevelUp();
  void ShowTutorialIfNeeded();

  Task<> CoPause();
  Task<> CoStartWonBonusGame();
  std::vector<Symbol> FindBonusSymbols() const;
  Task<bool> CoStartPendingBonusGame();
  /// As the last win, when the player comes from a bonus game.
  void ShowBonusGameWin();
  TaskHandle RaiseWithBonusGame(std::string_view event);
  bool IsLocal() const;
  bool NextSpinIsFree() const;

  Services& services_;
  BasicSlotsModel& model_;
  FreeSpinsModel& freeSpinsModel_;
  TumbleStateModel& tumbles_;
  SpinFlow& flow_;
  FreeSpinsController& freeSpins_;
  AutoPlayController& autoPlay_;
  SpinButtonController& spinButton_;
  IProgressiveSlotsController& jackpots_;
  ui::ISlotsTutorialManager& tutorial_;
  sequencer::IEventExecutor& events_;

  std::string trigger_, bonusId_;  // of the last bonus game
  TaskHandle routine_;
  Subscription uiLock_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
