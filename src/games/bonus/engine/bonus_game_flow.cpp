/*
 * Carries out the steps that the controllers of bonus games have in common, from init to outro.
 * The host decides about turns, commits each advance and ends the game; the jackpots celebrate
 * their own wins; the event executor plays the sequences. The flow keeps no progress itself, so
 * the controller has to advance the progress between CoAdvance and the celebration.
 */
#include "games/bonus/engine/bonus_game_flow.h"

#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/context_view.h"
#include "framework/game_manager.h"
#include "games/bonus/engine/basic_bonus_game_bi_logger.h"
#include "games/bonus/engine/bonus_game_award_calculator.h"
#include "games/bonus/engine/bonus_game_config.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/core/context/game_initializer.h"
#include "games/core/context/velkor_context_view.h"
#include "games/core/game_reloader.h"
#include "games/core/win_celebration_resolver.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::bonus {

Task<> BonusGameFlow::CoInit() {
  // The jackpots are initialised before the init sequence is awaited, so they are ready while it
  // plays.
  jackpots_.Init();
  co_await services_.Get<games::GameInitializer>().Init();
}

void BonusGameFlow::LogLoadComplete() { services_.Get<BasicBonusGameBILogger>().LogLoadComplete(); }

bool BonusGameFlow::IsTurn() const { return host_.IsTurn(); }

Task<> BonusGameFlow::CoWaitForTurn() { co_await host_.CoWaitForTurn(); }

Task<bool> BonusGameFlow::CoAdvance(int stageStateIndex) {
  int choiceId = 0;
  if (!model_.IsAutoPlayRounds()) {
    choiceId = services_.Get<BonusGameChoices>().GetCurrent(stageStateIndex).choiceId;
  } else {
    // Auto-play sends the last choice of the stage's last selected round, not that of the round on
    // screen. The index is in range because IsAutoPlayRounds is true only if the recorded stage
    // exists. A round without choices sends 0.
    const BonusGameStateStage& stage = model_.State().Stages()[model_.State().Record().stagesPlayed];
    const auto& choices = stage.GetSelectedRound(stage.SelectedRoundCount() - 1).choices;
    if (!choices.empty()) choiceId = choices.back().choiceId;
  }
  co_return co_await host_.CoAdvance(choiceId, stageStateIndex);
}

// The choice is taken by value because it is used again after the await, when a caller's temporary
// could be gone.
Task<> BonusGameFlow::CoCelebrate(BonusGameChoice choice) {
  co_await jackpots_.Celebrate(choice);
  jackpots_.OnPostWinCelebration(choice);
}

Task<> BonusGameFlow::CoEndGame() {
  const auto& awards = services_.Get<BonusGameAwardCalculator>();
  const Decimal total = awards.GetCumulativeAwards(AwardType::Chips);
  // The total sets the celebration tier, while the gain, the part the host reports as unclaimed,
  // is what gets claimed and logged.
  const Decimal gain = host_.TakeUnclaimedChips(total);
  Subscription claim = services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, gain);
  // The tier of the amount shown: a part of a combined game celebrates only what has been won so far.
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->winCelebrationTier =
      services_.Get<games::WinCelebrationResolver>().GetTier(model_.State().GetWinRatio(total));
  // Lives until the coroutine returns, so dialogs are still held back while the host ends the
  // game.
  const Subscription dialogsHeldBack =
      services_.Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
  co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  co_await events_.DoEvent(BasicBonusGameEvent::WinCelebration, params);
  // The claim stays open through the celebration and is closed before the winnings are stored and
  // the host ends the game.
  claim.End();

  services_.Get<GameManager>().lastBonusGameWinnings = awards.GetCumulativeChips();
  services_.Get<BasicBonusGameBILogger>().LogComplete(gain);
  host_.End();
}

// The exception goes no further: after the reload is requested, the awaiting caller resumes as if
// the task had finished. Types not derived from std::exception pass through.
Task<> BonusGameFlow::CoGuard(Task<> task) {
  try {
    co_await std::move(task);
  } catch (const std::exception& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "The bonus game can't go on.");
    const games::VelkorContextView* outermost = nullptr;
    // The walk goes on to the root, so the last match wins: for a bonus game nested in another
    // game's view, the outer game is reloaded. At least one VelkorContextView must lie on the
    // path, the game's own object included.
    for (const GameObject* object = &services_.Get<ContextView>().Object(); object; object = object->Parent()) {
      if (const auto* game = object->GetComponent<games::VelkorContextView>()) outermost = game;
    }
    outermost->GetContext().Get<games::GameReloader>().Reload();
  }
}

Task<> BonusGameFlow::CoOutro() {
  co_await jackpots_.Outro();
  co_await events_.DoEvent(games::GameEvent::Outro);
}

void BonusGameFlow::Destroy() { jackpots_.CleanUp(); }

}  // namespace velkor::bonus
