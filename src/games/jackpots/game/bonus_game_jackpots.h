/*
 * Declares the bonus game's side of the jackpots: it decides which wins to celebrate and leaves
 * the playing to a shared controller. The Celebrate and OnPostWinCelebration overloads come in
 * pairs, with a choice for a win by award and without one for a win by event.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/forward.h"

#include <optional>
#include <string>

namespace velkor::jackpots {

// Only a reference is held, so the .cpp alone needs the definition.
class ProgressiveController;

/// The jackpots of a bonus game. One is won as the award of a choice, or as an event of the reply that closes the game.
class BonusGameJackpots final : public bonus::IBonusGameJackpots {
 public:
  using Dependencies = Uses<games::IBetModel, ui::ICurrencyClaimer, ProgressivesMetaModel,
                            ISource<games::ReelSpinEvents>, games::WinCelebrationResolver>;

  INJECT(BonusGameJackpots(Dependencies services, ProgressiveController& controller, CoroutineRunner& runner))
      : services_(services), controller_(controller), tasks_(runner) {}

  TaskHandle Init() override;
  bool IsProgressiveOn(int bettingTier) const override;
  void UpdateProgressiveState(const Json& pools) override;
  TaskHandle Celebrate(const bonus::BonusGameChoice& choice) override;
  void OnPostWinCelebration(const bonus::BonusGameChoice& choice) override;
  TaskHandle Celebrate() override;
  void OnPostWinCelebration() override;
  TaskHandle Outro() override;
  void CleanUpListener() override;
  void CleanUp() override;

 private:
  const games::ProgressiveWinSpinEventData* FindWinEvent() const;
  Task<> CoCelebrateAll(games::ProgressiveWinSpinEventData event);
  // Parameters are values because the coroutine can outlive the caller's arguments.
  Task<> CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier);

  Dependencies services_;
  ProgressiveController& controller_;
  // Declared last and so destroyed first, while the members its tasks use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
