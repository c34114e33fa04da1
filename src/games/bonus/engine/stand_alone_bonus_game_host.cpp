/*
 * Runs a single bonus game from its start signal to the way back. Each choice goes out with the
 * list of what was touched so far, and the chips handed over are counted so that none are claimed
 * twice. End() closes the game at the server, celebrates jackpots, and then returns to a
 * surrounding game or the previous screen. A reroute instead claims what was already won, and
 * closes the game if it is complete.
 */
#include "games/bonus/engine/stand_alone_bonus_game_host.h"

#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/context_view.h"
#include "framework/game_manager.h"
#include "games/bonus/engine/bonus_game_award_calculator.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/bonus/engine/bonus_game_network_delegate.h"
#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/velkor_context_view.h"
#include "games/core/game_engine.h"
#include "games/core/spins/spin_event_data.h"
#include "meta/consumables/bonus_game_signals.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::bonus {

using sequencer::EventAction;
using sequencer::IEventExecutor;

StandAloneBonusGameHost::StandAloneBonusGameHost(Dependencies services, BonusGameProgress& progress,
                                                 CoroutineRunner& runner)
    : services_(services), progress_(progress), tasks_(runner) {
  auto& signals = services.Get<games::GameSignals>();
  starting_ = signals.gameStartedSignal.AddListener([this] { Start(); });
  rerouting_ = signals.bonusGameRerouteHandleSignal.AddListener([this] { return tasks_.Start(CoHandleReroute()); });
  closing_ = services.Get<ContextDestroyedSignal>().AddListener([this] { running_.End(); });
}

void StandAloneBonusGameHost::Start() {
  services_.Get<ui::Interruptions>().ClosePanels();  // the game may cover one, and its win would wait for it
  // Ending this subscription sends the ended signal, whether CoEnd() or the destruction of the
  // context does it. It is in place before the start is announced, so a listener that destroys the
  // context at once still gets the matching end.
  running_ = Subscription([&ended = services_.Get<meta::BonusGameEndedSignal>()] { ended.Dispatch(); });
  services_.Get<meta::BonusGameStartedSignal>().Dispatch();
}

Task<bool> StandAloneBonusGameHost::CoAdvance(int choiceId, int stageStateIndex) {
  // A copy is extended and kept only once the request has succeeded, so a failed choice isn't in
  // the list that the next request sends. After touches 2 and 0, touching 3 sends 2, 0, 3.
  std::vector<int> stageState = GetStageState();
  stageState.push_back(stageStateIndex);
  if (!co_await services_.Get<BonusGameNetworkDelegate>().CoAdvance(choiceId, stageState)) co_return false;
  stageState_ = std::move(stageState);
  co_return true;
}

Decimal StandAloneBonusGameHost::TakeUnclaimedChips(Decimal total) {
  // Totals of 500 and then 800 hand out 500 and then 300. A total below what was claimed gives
  // zero and leaves claimed_ as it is.
  const Decimal unclaimed = std::max(total - claimed_, Decimal());
  claimed_ += unclaimed;
  return unclaimed;
}

sequencer::RerouteTransfer StandAloneBonusGameHost::GetRerouteTransfer() {
  const EventAction& current = services_.Get<ISource<EventAction>>().Get();
  if (!progress_.IsComplete()) return {false, EventAction().WithIsReroutable(current.isReroute)};
  return {true, EventAction(sequencer::EventActionSystem::Previous, {}, current.actionId).WithIsReroutable(true)};
}

Task<> StandAloneBonusGameHost::CoHandleReroute() {
  // Just a complete game is closed here, without a stage state. One still in play skips the
  // request but claims what it has won so far, so TakeUnclaimedChips() later gives out just the
  // rest.
  if (progress_.IsComplete() && !co_await services_.Get<BonusGameNetworkDelegate>().CoClose(std::nullopt)) co_return;
  const auto& awards = services_.Get<BonusGameAwardCalculator>();
  const Decimal total = awards.GetCumulativeAwards(AwardType::Chips);
  services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, TakeUnclaimedChips(total)).End();
  services_.Get<GameManager>().lastBonusGameWinnings = awards.GetCumulativeChips();
}

void StandAloneBonusGameHost::End() {
  if (!std::exchange(isEnding_, true)) tasks_.Start(services_.Get<BonusGameFlow>().CoGuard(CoEnd()));
}

Task<> StandAloneBonusGameHost::CoEnd() {
  if (!co_await services_.Get<BonusGameNetworkDelegate>().CoClose(GetStageState())) co_return;
  auto& jackpots = services_.Get<IBonusGameJackpots>();
  // The close comes first because its reply brings the spin events whose wins are celebrated.
  co_await jackpots.Celebrate();
  jackpots.OnPostWinCelebration();
  // Puts the counters at zero instead of clearing them, so they aren't read from the server's
  // record again.
  progress_.Reset();
  running_.End();

  // The search begins above this game's own object, so its own view can't be taken for a
  // surrounding game.
  const GameObject* parent = services_.Get<ContextView>().Object().Parent();
  const bool isWithinGame = parent && parent->GetComponentInParent<games::VelkorContextView>();
  co_await (isWithinGame ? CoReturnToHostGame() : CoReturnToPreviousScreen());
}

Task<> StandAloneBonusGameHost::CoReturnToHostGame() {
  services_.Get<games::ResumeSignal>().Dispatch();
  services_.Get<IBonusGameJackpots>().CleanUpListener();
  co_await services_.Get<IEventExecutor>().DoEvent(games::GameEvent::Outro);
  services_.Get<ContextView>().Object().Destroy();
}

Task<> StandAloneBonusGameHost::CoReturnToPreviousScreen() {
  if (const auto* next = services_.Get<ISource<games::ReelSpinEvents>>().Get().Find<games::BonusGameSpinEventData>()) {
    const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
    params->trigger = next->trigger;
    params->bonusId = next->bonusId;
    co_await services_.Get<IEventExecutor>().DoEvent("TransitionToBonusGameStarted", params);
    services_.Get<Named<Logger, "OMBRANT">>().Error("Not supported to transfer to another bonus game.");
  }
  services_.Get<sequencer::IActionRouter>().GoToPrevious(false, services_.Get<ISource<EventAction>>().Get());
}

}  // namespace velkor::bonus
