/*
 * Looks up the objects that tutorials point at, starting from the screen open at the time of the
 * call. Nothing is kept between calls, so an answer holds only for that screen. The lobbies are
 * recognised by casting the screen itself, the rest by searching its context for a view or
 * controller, and a failed search ends in null.
 */
#include "onboarding/tutorial/tutorial_targets.h"

#include "engine/scene/game_object.h"
#include "games/casual/dice/basic_dice_view.h"
#include "games/casual/gacha/basic_gacha_view.h"
#include "games/slots/machine/basic_slots_controller.h"
#include "games/slots/machine/basic_slots_view.h"
#include "games/slots/machine/spin_button_controller.h"
#include "lobby/grid/lobby_context_view.h"
#include "lobby/slider/lobby_view.h"
#include "meta/collections/collection_inventory_controller.h"

namespace velkor::onboarding {

bool TutorialTargets::IsSlots() const { return Find<slots::BasicSlotsController>(); }

GameObject* TutorialTargets::InSlot(GameObject* target) const { return IsSlots() ? target : nullptr; }

GameObject* TutorialTargets::FirstCard() const {
  const ui::ISubViewController* screen = services_.Get<ui::IMainController>().GetSubview();
  if (const auto* grid = dynamic_cast<const lobby::LobbyContextView*>(screen)) return grid->GetFirstElementGameObject();
  const auto* slider = dynamic_cast<const lobby::LobbyView*>(screen);
  // On a screen that is neither lobby the list stays empty, which gives the same null as a page
  // without cards.
  const std::vector<GameObject*> cards = slider ? slider->GetActivePageCards() : std::vector<GameObject*>();
  return cards.empty() ? nullptr : cards.front();
}

GameObject* TutorialTargets::GameCard(std::string_view configId) const {
  const auto* grid = dynamic_cast<const lobby::LobbyContextView*>(services_.Get<ui::IMainController>().GetSubview());
  GameObject* card = grid ? grid->GetGameCard(configId) : nullptr;
  // The slider lobby and a game that the grid doesn't find both end here, and FirstCard repeats
  // the casts. The result can still be null.
  return card ? card : FirstCard();
}

GameObject* TutorialTargets::SpinButton() const {
  const auto* button = Find<slots::SpinButtonController>();
  return button ? button->GetSpinButtonGameObject() : nullptr;
}

GameObject* TutorialTargets::BetPlusButton() const {
  const auto* view = Find<slots::BasicSlotsView>();
  return view ? view->GetBetPlusButton() : nullptr;
}

GameObject* TutorialTargets::UnlockedItem() const {
  const auto* view = Find<slots::BasicSlotsView>();
  return view ? view->GetGameObjectOfUnlockedItem() : nullptr;
}

GameObject* TutorialTargets::DiceRollButton() const {
  const auto* view = Find<casual::BasicDiceView>();
  // The view returns a reference here, unlike the other buttons, so only the view itself needs the
  // null test.
  return view ? &view->GetRollButtonGameObject() : nullptr;
}

GameObject* TutorialTargets::GachaDrawButton() const {
  const auto* view = Find<casual::BasicGachaView>();
  return view ? view->GetDrawButtonGameObject() : nullptr;
}

GameObject* TutorialTargets::LastCollectibleHolder() const {
  const auto* view = Find<casual::BasicGachaView>();
  // Each link of the chain may be missing: the view, the page's inventory or a collectible in it.
  const meta::CollectionInventoryController* inventory = view ? view->GetInventory(view->CurrentPage()) : nullptr;
  const GameObject* collectible = inventory ? inventory->GetLastCollectibleGameObject() : nullptr;
  return collectible ? collectible->Parent() : nullptr;
}

}  // namespace velkor::onboarding
