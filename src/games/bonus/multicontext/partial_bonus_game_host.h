#pragma once

#include "framework/context_binding_module.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "games/bonus/multicontext/multi_context_bonus_game_config.h"
#include "games/forward.h"

#include <utility>

namespace velkor::bonus {

class MultiContextBonusGameController;

/// Turns a bonus game's context into a part of a combined game: its state is cut from the combined game's, and its
/// advances and its end go there. Comes after the modules of its kind.
class PartialBonusGameBindingModule final : public ContextBindingModule {
 public:
  using Dependencies = Uses<games::BonusGameBetModel, BonusGameProgress, IBonusGameHost, BonusGameStateSource,
                            MultiContextBonusGameController, games::ServerGameId>;

  /// `combined` is the context of the combined game.
  PartialBonusGameBindingModule(Dependencies combined, PartialBonusGameConfig part)
      : combined_(combined), part_(std::move(part)) {}

 private:
  void OnBind() override;

  Dependencies combined_;
  PartialBonusGameConfig part_;
};

}  // namespace velkor::bonus
