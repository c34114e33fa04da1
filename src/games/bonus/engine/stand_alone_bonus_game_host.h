#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/forward.h"
#include "sequencer/routing/reroute_transfer.h"

#include <optional>
#include <vector>

namespace velkor::bonus {

class BonusGameNetworkDelegate;

/// Plays one bonus game of the server, from its start to handing control back to the slot or the previous screen.
class StandAloneBonusGameHost final : public IBonusGameHost, public sequencer::IRerouteTransferFactory {
 public:
  using Dependencies =
      Uses<BonusGameAwardCalculator, meta::BonusGameEndedSignal, BonusGameFlow, BonusGameNetworkDelegate,
           meta::BonusGameStartedSignal, BonusGameStateSource, ContextDestroyedSignal, ContextView,
           ISource<sequencer::EventAction>, GameManager, games::GameSignals, sequencer::IActionRouter,
           IBonusGameJackpots, sequencer::ICommonEventParamsFactory, ui::ICurrencyClaimer, sequencer::IEventExecutor,
           ui::Interruptions, Named<Logger, "OMBRANT">, ISource<games::ReelSpinEvents>, games::ResumeSignal>;

  INJECT(StandAloneBonusGameHost(Dependencies services, BonusGameProgress& progress, CoroutineRunner& runner));

  std::vector<int> GetStageState() const override {
    return stageState_.value_or(services_.Get<BonusGameStateSource>().Get().Record().stageState);
  }
  bool IsTurn() const override { return true; }
  Task<bool> CoAdvance(int choiceId, int stageStateIndex) override;
  Decimal TakeUnclaimedChips(Decimal total) override;
  /// Only the first call counts.
  void End() override;

  /// A game that has no stage left when it loads is closed without being shown.
  sequencer::RerouteTransfer GetRerouteTransfer() override;

 private:
  void Start();
  Task<> CoHandleReroute();
  Task<> CoEnd();
  Task<> CoReturnToHostGame();
  Task<> CoReturnToPreviousScreen();

  Dependencies services_;
  BonusGameProgress& progress_;
  std::optional<std::vector<int>> stageState_;  // from the first advance on
  Decimal claimed_;
  bool isEnding_ = false;
  Subscription running_, starting_, rerouting_, closing_;
  TaskScope tasks_;
};

}  // namespace velkor::bonus
