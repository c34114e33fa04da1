#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/core/context/sub_game_loader.h"
#include "games/core/game_engine.h"
#include "games/slots/machine/pay_table.h"
#include "games/slots/model/machine_interfaces.h"
#include "games/slots/model/playfield/symbol.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
class EventManager;
class Logger;
struct GameManager;
}  // namespace velkor
namespace velkor::games {
class GameReloader;
class GameStateLoader;
class GameTransferResolver;
class IBetModel;
class ResumeSignal;
struct BasicSlotsBetTierState;
}  // namespace velkor::games
namespace velkor::meta {
class ILevelUpController;
}
namespace velkor::network {
class INetworkErrorHandler;
class NetworkManager;
}  // namespace velkor::network
namespace velkor::sequencer {
class IActionRouter;
class ICommonEventParamsFactory;
class IEventExecutor;
}  // namespace velkor::sequencer
namespace velkor::ui {
class IDialogQueueManager;
class ISlotsTutorialManager;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::slots {

class BasicSlotsBILogger;
class BasicSlotsView;
class IQuestSlotsController;
class ISlamStopController;
class ISlotsChipSpender;
class InitialBetCalculator;
class LatestSlotsSpinResultCache;
class LatestSpinSource;
class NewPopsicle;
class PaylinesEventsController;
class PlayfieldModel;
class PlayfieldSwitcher;
class PreTransformSymbolModel;
class SlotBonusGames;
class SlotEventsController;
class SlotHooks;
class SlotsGameFeaturesController;
class SpinTimer;
class WinningCombinationsController;
struct BasicSlotsSignals;
struct SharedSlotSignals;
struct SlotOptions;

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
  using Dependencies =
      Uses<games::BasicSlotsBetTierState, BasicSlotsBILogger, BasicSlotsSignals, BasicSlotsView, EventManager,
           GameManager, games::GameReloader, games::GameStateLoader, games::GameTransferResolver,
           sequencer::IActionRouter, games::IBetModel, sequencer::ICommonEventParamsFactory, ui::IDialogQueueManager,
           meta::ILevelUpController, network::INetworkErrorHandler, InitialBetCalculator, IQuestSlotsController,
           ISlamStopController, ISlotsChipSpender, LatestSlotsSpinResultCache, LatestSpinSource,
           Named<Logger, "OMBRANT">, network::NetworkManager, NewPopsicle, PaylinesEventsController, PayTableServices,
           PlayfieldModel, PlayfieldSwitcher, PreTransformSymbolModel, games::ResumeSignal, SharedSlotSignals,
           SlotBonusGames, SlotEventsController, SlotHooks, SlotOptions, SlotsGameFeaturesController, SpinTimer,
           games::SubGameLoader, ui::ViewLockerManager, WinningCombinationsController>;

  INJECT(BasicSlotsController(Dependencies services, BasicSlotsModel& model, FreeSpinsModel& freeSpinsModel,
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

  Dependencies services_;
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
