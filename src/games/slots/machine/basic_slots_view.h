#pragma once

#include "base/reflect/inject.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

namespace velkor::slots {

class StickySymbolsController;
class WinningCombinationsCelebrationController;

/// Builds the pieces of a slot's screen in their order. For the symbols on the reels see `SlotSymbolLookup`.
class BasicSlotsView final : public games::IGameEngineView {
 public:
  using Dependencies = Uses<NewPopsicleMessage, player::PlayerProgressManager, ReelsInteractionController, ReelsView,
                            SlotHooks, SlotSidebar, StickySymbolsController, WinningCombinationsCelebrationController,
                            WinningCombinationsController>;

  INJECT(BasicSlotsView(Dependencies services, NewPopsicle& popsicle)) : services_(services), popsicle_(popsicle) {}

  Task<> CoInit() override;
  void CleanUp() override;

  // For tutorials.
  /// The button that the player's level has just unlocked something for; null when there is none.
  GameObject* GetGameObjectOfUnlockedItem() const;
  GameObject* GetBetPlusButton() const;

 private:
  Dependencies services_;
  NewPopsicle& popsicle_;
};

}  // namespace velkor::slots
