/*
 * Runs a round of Crumbleton on top of the grid and the view. A tap is queued by the listener,
 * started by UpdateCasualGame and carried out by CoProcessGridTilePicked, which scores a group and
 * has the view remove it. Several picks can be under way at once; picksInProgress_ tells the last
 * of them to look for a tower without moves or without tiles.
 */
#include "games/casual/crumbleton/crumbleton_controller.h"

#include "games/bonus/engine/bonus_game_progress.h"
#include "games/casual/crumbleton/crumbleton_view.h"
#include "games/casual/timed/casual_game_prizes.h"

namespace velkor::casual {

using sequencer::EventParams;

CrumbletonController::CrumbletonController(Dependencies services, CasualGameModel& model, CasualGamePrizes& prizes,
                                           const CrumbletonGrid& grid, CrumbletonView& view, CoroutineRunner& runner)
    : services_(services), model_(model), prizes_(prizes), grid_(grid), view_(view), runner_(runner), tasks_(runner) {
  // The tile is disabled at once, so that it can't be queued a second time before its first tap is
  // handled.
  picked_ = view.TilePickedSignal().AddListener([this](int tile) {
    view_.SetInteractive(tile, false);
    pickedTiles_.push_back(tile);
  });
}

Task<> CrumbletonController::CoIntro() {
  co_await model_.Raise(CasualGameEvent::TransitionToBonusFinished);
  co_await view_.CoIntroTumbleInTiles();
  co_await model_.Raise(CasualGameEvent::ShowInstructions);

  const bonus::BasicPickerConfig& config = services_.Get<CasualGameConfig>().Get();
  const int betTier = services_.Get<bonus::BonusGameStateSource>().Get().bettingTierIndex;
  int boost = 0;
  // Every threshold that the bet tier reaches adds the extra seconds again: with thresholds 2, 4
  // and 6, tier 4 and 5 extra seconds, the boost is 10.
  for (const int threshold : config.betBoostBetIndexThresholds) {
    if (threshold <= betTier) boost += config.betBoostExtraPlaySeconds;
  }
  model_.secondsRemaining += static_cast<float>(boost);
  co_await model_.Raise(CrumbletonCasualGameEvent::ShowTimeBoost, [=](EventParams& p) { p.boostedValue = boost; });
}

void CrumbletonController::PlayCasualGame() { view_.SetInteractive(true); }

void CrumbletonController::StopCasualGame() { view_.SetInteractive(false); }

void CrumbletonController::UpdateCasualGame() {
  view_.Scroll(runner_.DeltaTime());
  if (pickedTiles_.empty()) return;
  const int tile = pickedTiles_.front();
  pickedTiles_.pop_front();
  // A tile can begin to fall or be removed while its tap is queued. Such a tap is dropped; the
  // view enables a fallen tile again when it has landed.
  if (grid_[tile].IsAtRest()) tasks_.Start(CoProcessGridTilePicked(tile));
}

// The count goes up before the first wait and down after the last, so a value of 1 means that no
// other pick is running. It is read again before the second check, as a new pick may have started
// during the first; that one then takes over the ending.
Task<> CrumbletonController::CoProcessGridTilePicked(int tile) {
  ++picksInProgress_;
  const CrumbletonGrid::Tiles group = grid_.FindGroup(tile);
  if (group.size() < 2) {
    co_await view_.ShowBadPick(tile);
    view_.SetInteractive(tile, true);
  } else {
    co_await CoScoreAndRemove(group, CrumbletonGrid::ScoreOfGroup(static_cast<int>(group.size())));
  }
  // The last of overlapping picks looks at what they have left.
  if (picksInProgress_ == 1) co_await CoProcessNoMatchesLeft();
  if (picksInProgress_ == 1) co_await CoProcessBonusComplete();
  --picksInProgress_;
}

Task<> CrumbletonController::CoProcessNoMatchesLeft() {
  CrumbletonGrid::Tiles tiles = grid_.FindTilesWithoutMoves();
  if (tiles.empty()) co_return;
  co_await model_.Raise(CrumbletonCasualGameEvent::NoMoreMoves);
  // Another pick may have claimed some of these tiles during the event, and they must not score
  // twice. The rest count singly: three tiles give 300 here, where a group of three gives 900.
  std::erase_if(tiles, [this](int tile) { return grid_[tile].isMatched; });
  if (!tiles.empty())
    co_await CoScoreAndRemove(tiles, CrumbletonGrid::ScoreOfClearance(static_cast<int>(tiles.size())));
}

Task<> CrumbletonController::CoProcessBonusComplete() {
  if (!IsGameOver()) co_return;
  const int score = CrumbletonGrid::ScoreOfTower(model_.secondsRemaining);
  prizes_.AddScore(score);
  co_await model_.Raise(CasualGameEvent::BonusCompleted, [=](EventParams& p) { p.winAmount = std::to_string(score); });
}

// `tiles` must not be empty, which both callers see to. The amount is shown at the first tile, for
// a group the tapped one, before the removal starts.
Task<> CrumbletonController::CoScoreAndRemove(CrumbletonGrid::Tiles tiles, int score) {
  if (const GameObject* first = view_.GetTileObject(tiles.front())) prizes_.ShowWinAmount(*first, score);
  prizes_.AddScore(score);
  co_await view_.CoRemoveMatchingTiles(std::move(tiles));
}

Task<> CrumbletonController::CoShowFinalResults() {
  prizes_.AddScore(0);
  // When time runs out, picks may still be scoring and removing; the results wait for them.
  co_await Until([this] { return picksInProgress_ == 0; });
  co_await prizes_.CoShowFinalResults(false);
}

}  // namespace velkor::casual
