/*
 * Shows what texts can do: gradient and outline, markup, wrapping in several scripts, digits of
 * equal width, letters that appear one by one, and scaling. What can be measured is checked,
 * namely the wrapped width and the width of a running number; the rest is there to be looked at.
 */
#include "engine/animation/tween.h"
#include "scenes/stage.h"

namespace velkor::scenes {
namespace {

const Color kCream = Color::FromRgb(0xfdf6e3);

Text& AddParagraph(Stage& stage, const char* words, Vector3 place) {
  Text& text = stage.AddText(words, place, 34);
  text.SetColor(kCream);
  // The paragraphs stand 470 apart, so a width of 420 leaves 50 between neighbours.
  text.SetWrapWidth(420);
  return text;
}

}  // namespace

Task<> CoEngineTexts(Stage& stage) {
  Text& logo = stage.AddText("Dunmarrow", {0, 330}, 190, "Names");
  const Color light = Color::FromRgb(0xffe9a8), dark = Color::FromRgb(0xb8741f);
  logo.SetGradient(TextGradient{light, light, dark, dark});
  logo.SetOutline({Color::FromRgb(0x2c1030), 20});
  AddParagraph(stage,
               "The fair has a <color=#f8c04e>gift</color> for you: fill the lantern string, and the <b>fox</b> "
               "opens the gate.",
               {-705, 0});
  Text& german = AddParagraph(
      stage, "Der Jahrmarkt hat ein Geschenk für dich: Fülle die Lichterkette, und der Fuchs öffnet das Tor.",
      {-235, 0});
  AddParagraph(stage, "お祭りから贈り物があります。ランタンを灯すと、「きつね」が門を開けてくれますよ！", {235, 0});
  AddParagraph(stage, "夜市為你準備了一份禮物。點亮燈籠，「狐狸」就會打開大門！", {705, 0});
  Text& win = stage.AddText("", {0, -230}, 90, "Numbers");
  win.SetColor(kCream);
  // Has to be on before the width is measured below; with digits of different widths the number
  // would shift as it counts.
  win.SetEvenDigits(true);
  EXPECT_LE(german.TextSize().x, 420);

  co_await stage.Step("A win is counted; its commas stand still");
  win.SetText("1,000,000");
  const float width = win.TextSize().x;
  // Starts at 1,000,000 and ends at 9,888,904, so there are seven digits in each of the 73 frames
  // and the widths can be compared.
  for (int64_t chips = 1'000'000; chips < 9'999'999; chips += 123'457) {
    // The lower groups are filled up with zeros; without that 1,000,000 would read "1,0,0".
    win.SetText(fmt::format("{},{:03},{:03}", chips / 1'000'000, chips / 1'000 % 1'000, chips % 1'000));
    EXPECT_NEAR(win.TextSize().x, width, 0.01f);
    co_await NextFrame();
  }

  co_await stage.Step("A line appears letter by letter");
  Text& line = stage.AddText("Counting your coins…", {0, -380}, 50);
  line.SetColor(kCream);
  // Runs up to and including the number of letters: the first round shows none, the last one all.
  for (size_t shown = 0; shown <= line.Layout().Letters().size(); ++shown) {
    line.SetVisibleLetters(static_cast<int>(shown));
    co_await Seconds(0.03);
  }

  co_await stage.Step("The logo grows and is as sharp as before");
  co_await Tween(logo.Object(), 0.4, Ease::BackOut).ScaleTo(1.3f);
}

}  // namespace velkor::scenes
