/*
 * Drives a list, a text field and a button with simulated input and checks how they answer. The
 * parts run one after the other on the same objects, and the last builds on the first: the click
 * counter has to be 0 after the drag for the final check to hold.
 */
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/button.h"
#include "engine/gui/input_text.h"
#include "engine/gui/scroll_rectangle.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineControls(Stage& stage) {
  GameObject& controls = stage.Add("Samples/Controls");
  GameObject& rows = *controls.Find("Games/Rows");
  for (const auto& [game, jackpot] :
       std::initializer_list<std::pair<const char*, const char*>>{{"Lantern Moor", "12,480,500"},
                                                                  {"Owl Hours", "340"},
                                                                  {"Toadstool Tumble", "8,204,115"},
                                                                  {"Belfry", "25,000"},
                                                                  {"ランタンムーア", "1,111,111"},
                                                                  {"Jäger-Straße", "4,888,000"},
                                                                  {"Moon Wheel", "27,500"},
                                                                  {"Quarry Dice", "5,000"}}) {
    GameObject& row = stage.Add("Samples/GameRow", &rows);
    row.Find("Game")->GetComponent<Text>()->SetText(game);
    row.Find("Jackpot")->GetComponent<Text>()->SetText(jackpot);
  }
  co_await stage.Step("A finger throws the list upwards; it swings back at its end");
  const auto& content = *rows.GetComponent<AnchoredRectangle>();
  int clicks = 0;
  const Subscription rowClicks =
      rows.Children()[3]->GetComponent<Button>()->Clicked().AddListener([&clicks] { ++clicks; });
  stage.Press({-500, -100});
  // Fourteen moves, from -100 to 225 in steps of 25, one in each frame. The finger lifts without a
  // rest after the last, which makes it a throw.
  for (float y = -100; y < 250; y += 25) {
    stage.Move({-500, y});
    co_await NextFrame();
  }
  stage.Lift();
  // Time for the list to run past its end and come back.
  co_await Seconds(2);
  EXPECT_EQ(clicks, 0) << "a drag presses no button";
  // A content 1,000 high would have to rest at 200.
  EXPECT_NEAR(content.AnchoredPosition().y, content.Size().y - 800, 1);

  co_await stage.Step("A name is written and ended with the return key");
  auto& name = *controls.Find("Gift/PlayerName")->GetComponent<InputText>();
  co_await stage.CoTap(name.Object());
  // Strings, not characters: the ü takes two bytes in UTF-8. The line break ends the writing and
  // isn't part of the text.
  for (const char* letter : {"F", "ü", "c", "h", "s", "i", "n", "\n"}) {
    stage.GetInput().Type(letter);
    co_await Seconds(0.1);
  }
  EXPECT_EQ(name.GetText(), "Füchsin");
  EXPECT_FALSE(name.HasFocus());

  co_await stage.Step("The button is pressed");
  auto& collect = *controls.Find("Gift/Collect")->GetComponent<Button>();
  const Subscription collected = collect.Clicked().AddListener([&clicks] { ++clicks; });
  co_await stage.CoTap(collect.Object());
  EXPECT_EQ(clicks, 1);
}

}  // namespace velkor::scenes
