#pragma once

#include "games/casual/glyphwell/glyphwell_grid.h"
#include "games/casual/timed/casual_game_controller.h"
#include "games/forward.h"

namespace velkor::casual {

class GlyphwellModel;
class GlyphwellView;
struct GlyphwellDrag;

/// Besides those of `CasualGameEvent`.
enum class GlyphwellCasualGameEvent { HideInstructions };
ENUM_NAMES(GlyphwellCasualGameEvent, HideInstructions)

/// The player drags rows and columns into groups until all meters are full or the time is up.
class GlyphwellController final : public IGameSpecificCasualGameController {
 public:
  INJECT(GlyphwellController(CasualGameModel& model, GlyphwellModel& glyphwell, CasualGamePrizes& prizes,
                             const GlyphwellGrid& grid, GlyphwellView& view, CoroutineRunner& runner));

  Task<> CoIntro() override;
  void PlayCasualGame() override { state_ = State::Idle; }
  bool IsGameOver() const override { return isBonusCompleted_; }
  /// Starts the pass that is due.
  void UpdateCasualGame() override;
  void StopCasualGame() override { isStopped_ = true; }
  Task<> CoShowFinalResults() override;

 private:
  enum class State { Intro, Idle, Touched, Dragging, PassDue, Processing };

  void OnDragged(const GlyphwellDrag& drag);
  /// Scores and removes the groups, or undoes a move that has formed none. The clock is paused meanwhile.
  Task<> CoProcessGrid();
  void Score(const GlyphwellGrid::Matches& matches);

  CasualGameModel& model_;
  GlyphwellModel& glyphwell_;
  CasualGamePrizes& prizes_;
  const GlyphwellGrid& grid_;
  GlyphwellView& view_;
  State state_ = State::Intro;
  int finger_ = 0;
  bool isDraggingVertically_ = false, isBonusCompleted_ = false, isStopped_ = false;
  Subscription dragged_;
  TaskScope tasks_;
};

}  // namespace velkor::casual
