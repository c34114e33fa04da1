/*
 * Presses a lobby card and lifts the finger, then checks which card reported the click. Every card
 * has a listener, so a click on a wrong one would show.
 */
#include "engine/interface/button.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairLobby(Stage& stage) {
  GameObject& cards = *stage.Add("Screens/Lobby").Find("Cards");
  std::string chosen;
  Subscriptions clicks;
  for (GameObject* card : cards.Children()) {
    // card is copied because it changes with each round; chosen is shared by all.
    clicks += card->GetComponent<Button>()->Clicked().AddListener([&chosen, card] { chosen = card->Name(); });
  }
  co_await stage.Step("A finger presses Owl Hours");
  const GameObject& owl = *cards.Find("OwlHours");
  stage.Press(owl.Position().XY());
  co_await Seconds(0.1);
  co_await stage.Step("It is lifted");
  stage.Lift();
  co_await Seconds(0.1);
  EXPECT_EQ(chosen, "OwlHours");
}

}  // namespace velkor::scenes
