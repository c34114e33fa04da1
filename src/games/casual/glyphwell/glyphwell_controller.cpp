/*
 * Runs the game as a state machine: a drag goes from Idle through Touched and Dragging to PassDue,
 * and the next UpdateCasualGame starts the pass that scores and removes groups. A pass that scored
 * makes another one due, because the dropped and new tiles may form groups again; a pass without
 * groups returns to Idle. Drags and updates share state_, which keeps a pass and a drag from
 * overlapping.
 */
#include "games/casual/glyphwell/glyphwell_controller.h"

#include "games/casual/glyphwell/glyphwell_model.h"
#include "games/casual/glyphwell/glyphwell_view.h"
#include "games/casual/timed/casual_game_prizes.h"

#include <cmath>

namespace velkor::casual {

// Drags can arrive from now on, but have no effect until PlayCasualGame leaves State::Intro.
GlyphwellController::GlyphwellController(CasualGameModel& model, GlyphwellModel& glyphwell, CasualGamePrizes& prizes,
                                         const GlyphwellGrid& grid, GlyphwellView& view, CoroutineRunner& runner)
    : model_(model),
      glyphwell_(glyphwell),
      prizes_(prizes),
      grid_(grid),
      view_(view),
      dragged_(view.DraggedSignal().AddListener([this](const GlyphwellDrag& drag) { OnDragged(drag); })),
      tasks_(runner) {}

Task<> GlyphwellController::CoIntro() {
  co_await model_.Raise(CasualGameEvent::TransitionToBonusFinished);
  co_await model_.Raise(CasualGameEvent::ShowInstructions);
  co_await model_.Raise(GlyphwellCasualGameEvent::HideInstructions);
}

void GlyphwellController::OnDragged(const GlyphwellDrag& drag) {
  if (isStopped_ || isBonusCompleted_) return;
  if (state_ == State::Idle && drag.phase == DragPhase::Begin) {
    state_ = State::Touched;
    finger_ = drag.finger;
  }
  if ((state_ != State::Touched && state_ != State::Dragging) || drag.finger != finger_) return;

  const Vector3 distance = drag.distance;
  if (state_ == State::Touched && (distance.x != 0 || distance.y != 0)) {
    state_ = State::Dragging;
    // A tie counts as horizontal, and the direction then holds for the whole drag: (30, 40) is
    // vertical, (40, 40) is not.
    isDraggingVertically_ = std::abs(distance.y) > std::abs(distance.x);
    view_.BeginDrag(drag.cell, isDraggingVertically_);
  }
  if (state_ == State::Dragging) view_.Offset(drag.isCanceled ? 0 : isDraggingVertically_ ? distance.y : distance.x);
  if (drag.phase != DragPhase::End) return;
  state_ = State::PassDue;
  glyphwell_.tumbleCount = 0;
}

void GlyphwellController::UpdateCasualGame() {
  if (state_ == State::PassDue && !isBonusCompleted_) tasks_.Start(CoProcessGrid());
}

Task<> GlyphwellController::CoProcessGrid() {
  state_ = State::Processing;
  model_.timeFrozen = true;
  // Only the first pass after a vertical move searches by columns; the exchange makes the later
  // ones go by rows.
  const GlyphwellGrid::Matches matches = grid_.FindAllMatches(std::exchange(isDraggingVertically_, false));
  if (matches.groups.empty()) {
    co_await view_.CoReset();
  } else {
    view_.Snap();
    Score(matches);
    co_await view_.CoRemoveMatchingTiles(grid_.GetCellsToRemove(matches));
    ++glyphwell_.tumbleCount;
  }
  if (glyphwell_.mana.AreAllFull()) {
    co_await model_.Raise(CasualGameEvent::BonusCompleted);
    isBonusCompleted_ = true;
  }
  model_.timeFrozen = false;
  state_ = matches.groups.empty() ? State::Idle : State::PassDue;
}

void GlyphwellController::Score(const GlyphwellGrid::Matches& matches) {
  int total = 0;
  for (const GlyphwellGrid::Cells& group : matches.groups) {
    const int size = static_cast<int>(group.size());
    const auto stars = std::ranges::count_if(group, [this](GlyphwellGrid::Cell cell) { return grid_[cell].hasStar; });
    glyphwell_.mana.AddGroup(grid_[group.front()].symbol, size, static_cast<int>(stars));
    // tumbleCount rises only after scoring, so the first pass has multiplier 1: groups of 3 and 4
    // then give 150 + 300.
    const int win = GlyphwellGrid::ScoreOf(size, static_cast<int>(matches.groups.size()), glyphwell_.tumbleCount);
    prizes_.ShowWinAmount(view_.GetScoreObject(group[(size - 1) / 2]), win);
    total += win;
  }
  prizes_.AddScore(total);
}

Task<> GlyphwellController::CoShowFinalResults() {
  prizes_.AddScore(0);
  // A pass under way may still add score or fill the last meter, so both are settled before the
  // results show.
  co_await Until([this] { return state_ != State::Processing; });
  co_await prizes_.CoShowFinalResults(isBonusCompleted_);
  glyphwell_.RecordResult();
}

}  // namespace velkor::casual
