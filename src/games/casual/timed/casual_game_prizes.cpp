/*
 * Adds wins to the model's score, announces newly reached prizes and finally turns the score into
 * a picker option. prizesShown_ counts the announced tiers, so each is announced once however
 * often the score changes.
 */
#include "games/casual/timed/casual_game_prizes.h"

#include "games/bonus/picker/basic_picker_controller.h"
#include "games/bonus/picker/basic_picker_model.h"

namespace velkor::casual {

using sequencer::EventParams;

void CasualGamePrizes::ShowWinAmount(const GameObject& at, int winAmount) const {
  model_.Raise(CasualGameEvent::ShowWinAmount, at, [=](EventParams& p) { p.winAmount = std::to_string(winAmount); });
}

Task<> CasualGamePrizes::CoUpdateTotalScore(int winAmount) {
  model_.totalScore += winAmount;
  co_await model_.Raise(CasualGameEvent::UpdateTotalScore);
  // A jump from 0 to 25 with thresholds 10, 20 and 50 gives tier 1, so prizes 1 and 2 are
  // announced in turn. The count goes up before the wait, so an overlapping update can't repeat a
  // number.
  while (prizesShown_ <= GetPrizeTier(config_.Get().totalScoreThresholds, model_.totalScore)) {
    const int number = ++prizesShown_;
    co_await model_.Raise(CasualGameEvent::ShowPrizeWon, [=](EventParams& p) { p.index = number; });
  }
}

Task<> CasualGamePrizes::CoShowFinalResults(bool winsTopPrize) {
  const std::vector<Decimal>& thresholds = config_.Get().totalScoreThresholds;
  const int tier = winsTopPrize ? static_cast<int>(thresholds.size()) - 1 : GetPrizeTier(thresholds, model_.totalScore);
  const int options = static_cast<int>(services_.Get<bonus::BasicPickerModel>().GetStageConfig().pickerOptions.size());
  // Tier 2 with two options becomes 1, and tier -1 becomes 0. The event's index counts from 1.
  const int pickIndex = std::max(0, std::min(tier, options - 1));
  co_await model_.Raise(CasualGameEvent::ShowFinalResults, [=](EventParams& p) { p.index = pickIndex + 1; });
  services_.Get<bonus::BasicPickerController>().SelectPickerOption(pickIndex);
}

}  // namespace velkor::casual
