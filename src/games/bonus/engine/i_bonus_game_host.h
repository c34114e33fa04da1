#pragma once

#include "base/async/task.h"
#include "base/decimal.h"

#include <vector>

namespace velkor::bonus {

/// Who a picker, wheel or reel plays for: the server itself (`StandAloneBonusGameHost`), or a combined game of which it
/// is a part. The host also provides the context's `BonusGameStateSource`.
class IBonusGameHost {
 public:
  virtual ~IBonusGameHost() = default;

  /// What the player has touched: one entry for each advance in this game's stages.
  virtual std::vector<int> GetStageState() const = 0;
  /// False while the server's current stage is that of another part.
  virtual bool IsTurn() const = 0;
  /// Until the player may play this game: another part has also presented its last stage.
  virtual Task<> CoWaitForTurn() { co_return; }
  /// Commits a choice; the reply has replaced the state when this returns. False, with the state as it was, when the
  /// request has failed: the error dialog takes over then.
  virtual Task<bool> CoAdvance(int choiceId, int stageStateIndex) = 0;
  /// How much of this running total the chip meter hasn't been given yet. From now on all of it counts as given.
  virtual Decimal TakeUnclaimedChips(Decimal total) = 0;
  /// The game has built new things to tap.
  virtual void OnControlsBuilt() {}
  /// The game has presented its end.
  virtual void End() = 0;
};

}  // namespace velkor::bonus
