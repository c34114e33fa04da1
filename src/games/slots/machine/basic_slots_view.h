#pragma once

#include "base/reflect/inject.h"
#include "games/core/game_engine.h"

namespace velkor {
class GameObject;
}

namespace velkor::slots {

class NewPopsicle;

/// Builds the pieces of a slot's screen in their order. For the symbols on the reels see `SlotSymbolLookup`.
class BasicSlotsView final : public games::IGameEngineView {
 public:
  INJECT(BasicSlotsView(Services& services, NewPopsicle& popsicle)) : services_(services), popsicle_(popsicle) {}

  Task<> CoInit() override;
  void CleanUp() override;

  // For tutorials.
  /// The button that the player's level has just unlocked something for; null when there is none.
  GameObject* GetGameObjectOfUnlockedItem() const;
  GameObject* GetBetPlusButton() const;

 private:
  Services& services_;
  NewPopsicle& popsicle_;
};

}  // namespace velkor::slots
