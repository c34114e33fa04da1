/*
 * Shows a win on the slot: marked symbols that pulse, coins, and a number counting up to 27,500.
 * The tweens are started without being awaited, so all of this runs at once, and the end of the
 * coins decides when the number is checked.
 */
#include "engine/animation/particle_system.h"
#include "engine/animation/tween.h"
#include "framework/context.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairSlot(Stage& stage) {
  GameObject& slot = stage.Add("Screens/Slot", nullptr, &stage.StartRootContext());
  Text& win = *slot.Find("Controls/Win")->GetComponent<Text>();
  win.SetText("0");

  co_await stage.Step("Two foxes and a wild win");
  for (const char* reel : {"Reel1", "Reel2", "Reel3"}) {
    GameObject& symbol = *slot.Find("Cabinet/Reels")->Find(reel)->Find("Symbol2");
    // Added beside the symbol, under the same parent, so the symbol's pulse doesn't scale it; the
    // sorting layers put it behind.
    GameObject& cell = stage.AddSprite("Slot/WinCell", {}, symbol.Parent());
    cell.GetComponent<SpriteRenderer>()->SetSortingLayer(SortingLayer::SymbolWinBG);
    symbol.GetComponent<SpriteRenderer>()->SetSortingLayer(SortingLayer::SymbolWinFG);
    Tween(symbol, 0.25, Ease::BackOut).ScaleTo(0.94f).Then(0.25).ScaleTo(0.82f).Start();
  }
  auto& coins = *stage.Add("Parts/Coins", slot.Find("Cabinet")).GetComponent<ParticleSystem>();
  Tween(slot, 0.8)
      .Value(
          0.0f, 27'500.0f,
          [&win](float chips) {
            const int whole = static_cast<int>(chips);
            // 27,500 splits into 27 and 500; the rest is filled up to three digits, so 1,005
            // doesn't become "1,5".
            win.SetText(whole < 1000 ? fmt::format("{}", whole) : fmt::format("{},{:03}", whole / 1000, whole % 1000));
          })
      .Start();
  // Shorter than the 0.8 seconds of the count, so the step begins with the number still on its
  // way.
  co_await Seconds(0.45);

  co_await stage.Step("The coins are counted");
  co_await Until([&coins] { return !coins.IsPlaying(); });
  EXPECT_EQ(win.GetText(), "27,500");
}

}  // namespace velkor::scenes
