/*
 * Builds three cards from one template, changes one and checks that another is untouched, then
 * loads resources of several types by path. Each card gets its own sprites and name after it was
 * made, so whatever the copies shared would show up as a change in the neighbour.
 */
#include "engine/audio/audio_clip.h"
#include "engine/gui/button.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineTemplates(Stage& stage) {
  co_await stage.Step("Three cards are copies of one template");
  std::vector<GameObject*> cards;
  for (const auto& [game, figure] : std::initializer_list<std::pair<std::string, std::string>>{
           {"LanternMoor", "Fox"}, {"MoonWheel", "Wild"}, {"QuarryDice", "Dice"}}) {
    GameObject& card = stage.Add("Parts/GameCard");
    // The card joins the list at the end of the round, so size() is its index here: 0, 1 and 2
    // give x = -560, 0 and 560.
    card.SetLocalPosition({static_cast<float>(cards.size()) * 560 - 560, 0});
    auto show = [&stage](GameObject& part, const std::string& sprite) {
      part.GetComponent<SpriteRenderer>()->SetSprite(stage.GetResources().Load<Sprite>(sprite));
    };
    // The game's name picks the card's picture and is also the text written on it.
    show(card, "Cards/" + game);
    show(*card.Find("Figure"), "Symbols/" + figure);
    card.Find("Name")->GetComponent<Text>()->SetText(game);
    cards.push_back(&card);
  }
  EXPECT_FALSE(cards[0]->Find("Lock")->IsActive()) << "inactive parts are found, too";

  co_await stage.Step("One is locked; the others stay as they are");
  cards[1]->Find("Lock")->SetActive(true);
  cards[1]->GetComponent<Button>()->SetInteractable(false);
  EXPECT_FALSE(cards[2]->Find("Lock")->IsActive());
  EXPECT_TRUE(cards[2]->GetComponent<Button>()->IsInteractable());

  co_await stage.Step("Other files are resources, too: by type, without their endings");
  Resources& resources = stage.GetResources();
  EXPECT_TRUE(resources.Load<TextAsset>("Localization/Texts/Localization_en"));
  EXPECT_TRUE(resources.Load<Font>("Names"));
  EXPECT_TRUE(resources.Load<AudioClip>("audio/WinBig"));
  // A missing resource comes back as an empty result that can be tested, not as an exception.
  EXPECT_FALSE(resources.Load<Template>("Parts/Unheard"));
}

}  // namespace velkor::scenes
