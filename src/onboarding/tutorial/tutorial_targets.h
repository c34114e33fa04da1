#pragma once

#include "engine/scene/ref.h"
#include "onboarding/forward.h"
#include "ui/navigation/open_screen.h"

#include <string_view>

namespace velkor::onboarding {

/// The objects that whoever starts a tutorial event hands in. Each may be null.
struct TutorialContext {
  Ref<GameObject> sagaTasksButton = {}, boosterHighlightButton = {}, boosterTriggerButton = {};
  Ref<GameObject> forceShroudObject = {};  // the target of every step, whatever its id
};

/// Finds what tutorials point at on the open screen. Each answer is null on a screen that has no such thing.
class TutorialTargets {
 public:
  using Dependencies = Uses<ui::IMainController>;

  explicit TutorialTargets(Dependencies services) : services_(services) {}

  /// A service of the open screen's own context.
  template <class T>
  T* Find() const {
    return ui::FindInScreen<T>(services_.Get<ui::IMainController>());
  }
  bool IsSlots() const;
  /// `target`, or null when no slot is open.
  GameObject* InSlot(GameObject* target) const;

  /// The first card in view, in either lobby.
  GameObject* FirstCard() const;
  /// That game's card in the grid lobby, or else the first one.
  GameObject* GameCard(std::string_view configId) const;
  GameObject* SpinButton() const;
  GameObject* BetPlusButton() const;
  /// The item of the bet bar that the player's level has unlocked.
  GameObject* UnlockedItem() const;
  GameObject* DiceRollButton() const;
  GameObject* GachaDrawButton() const;
  /// What holds the last collectible of the capsule machine in view.
  GameObject* LastCollectibleHolder() const;

 private:
  Dependencies services_;
};

}  // namespace velkor::onboarding
