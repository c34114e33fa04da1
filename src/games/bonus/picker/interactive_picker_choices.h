#pragma once

#include "games/bonus/engine/bonus_game_choices.h"
#include "games/forward.h"

namespace velkor::bonus {

/// In the interactive picker the option that the player touches is the choice of that index.
class InteractivePickerChoices final : public BonusGameChoices {
 public:
  INJECT(InteractivePickerChoices(const BonusGameModel& model, const IBonusGameHost& host))
      : BonusGameChoices(model), host_(host) {}

  BonusGameChoice GetCurrent(int selectedIndex) const override { return GetOffered(selectedIndex); }
  /// Replays the stage state. A round for which it has no usable entry gives the server's selection.
  List GetCumulative() const override;
  List GetAllForCurrentStage() const override { return {}; }

 private:
  const IBonusGameHost& host_;
};

}  // namespace velkor::bonus
