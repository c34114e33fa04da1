#pragma once

#include "games/bonus/engine/bonus_game_progress.h"
#include "games/casual/glyphwell/glyphwell_mana.h"
#include "games/casual/timed/casual_game_model.h"
#include "games/forward.h"

namespace velkor::casual {

/// The meters of this game, and what the device remembers of earlier ones.
class GlyphwellModel final : public IGameSpecificCasualGameModel {
 public:
  using Dependencies = Uses<bonus::BonusGameStateSource, Named<Logger, "OMBRANT">, Random>;

  INJECT(GlyphwellModel(Dependencies services, PlayerPrefs& prefs)) : services_(services), prefs_(prefs) {}

  void Init() override;
  /// `Args` has a text such as "3 / 8" for each meter, and `CumulativeTumble` is the tumble count.
  void UpdateCommonEventParams(sequencer::EventParams& params) const override;

  /// A game that ends with a meter unfilled makes the next one easier.
  void RecordResult();

  GlyphwellMana mana;
  int tumbleCount = 0;  // passes that have scored since the player's move

 private:
  Dependencies services_;
  PlayerPrefs& prefs_;
};

}  // namespace velkor::casual
