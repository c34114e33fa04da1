// Glyph positions, measured from the program's own fonts.

#include "engine/text/text_layout.h"

#include "base/files.h"
#include "base/text/utf8.h"
#include "engine/content.h"
#include "engine/text/font.h"
#include "engine/text/resources.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

// Style and layout are shared by the calls within a test: a changed style holds for what is laid
// out afterwards.
class TextLayoutTest : public testing::Test {
 protected:
  TextLayoutTest() {
    AddContent(resources_);
    AddTextResources(resources_);
    style_.font = resources_.Load<Font>("Sentences");
  }

  // Returns the one layout that the next call overwrites, so take values out of it before laying
  // out another text.
  const TextLayout& LayOut(std::string_view text) {
    layout_.Set(text, style_);
    return layout_;
  }
  float Width(std::string_view text) { return LayOut(text).Size().x; }
  /// The text of each line, without tags.
  std::vector<std::string> Lines(std::string_view text) {
    LayOut(text);
    std::vector<std::string> lines;
    for (const TextLine& line : layout_.Lines()) {
      // Added before its letters are read, so an empty line gives an empty string: "One\n\nTwo"
      // has three.
      std::string& words = lines.emplace_back();
      for (uint32_t i = line.firstLetter; i < line.endLetter; ++i) {
        // The offset counts bytes in the text as it was given, tags included, so the letters are
        // cut from there.
        const uint32_t begin = layout_.Letters()[i].offset;
        // At least one byte is taken, also where CharacterSize gives 0.
        words += text.substr(begin, std::max<size_t>(CharacterSize(text.substr(begin)), 1));
      }
    }
    return lines;
  }

  Resources resources_;
  TextStyle style_;
  TextLayout layout_;
};

TEST_F(TextLayoutTest, BreaksLinesAsTheLanguageWantsIt) {
  style_.wrapWidth = 200;  // five ideographs
  struct Case {
    const char* text;
    std::vector<std::string> lines;
  };
  // A space stays at the end of its line, and a newline belongs to none. In "夜市為你準。備「了」" five
  // would fit, but 。 would begin the next line, so 準 goes down with it. The second line could hold
  // 準。備「了, but 」 may not begin a line nor 「 end one, so it breaks before 「.
  for (const Case& c : {
           Case{"The fair has a gift", {"The fair ", "has a gift"}},
           Case{"One\n\nTwo", {"One", "", "Two"}},
           Case{"Lichterkettenfest", {"Lichterket", "tenfest"}},  // longer than a line
           Case{"Abend-Karussell", {"Abend-", "Karussell"}},
           Case{"夜市為你準備了禮物", {"夜市為你準", "備了禮物"}},
           Case{"夜市為你準。備「了」", {"夜市為你", "準。備", "「了」"}},  // no line begins with a full stop,
           Case{"夜市為你「準備」", {"夜市為你", "「準備」"}},              // or ends with an opening bracket
           Case{"夜市為你說\"好\"", {"夜市為你", "說\"好\""}},
           Case{"コインをちょっと", {"コインを", "ちょっと"}},
       }) {
    EXPECT_EQ(Lines(c.text), c.lines) << c.text;
    for (const TextLine& line : layout_.Lines()) EXPECT_LE(line.width, 200.1f) << c.text;
  }
  // Lines beyond the limit are dropped, here "for you"; the last one that is kept doesn't grow to
  // take them in.
  style_.mostLines = 2;
  EXPECT_THAT(Lines("The fair has a gift for you"), ElementsAre("The fair ", "has a gift "));
}

TEST_F(TextLayoutTest, LeavesNoSingleWordToTheLastLine) {
  struct Case {
    const char* text;
    const char* firstLine;  // as wide as the text may be
    std::vector<std::string> lines;
  };
  // In the first case "2" would still fit, but then "minutes" would stand alone, so both go down.
  // In the second, eight of nine would fit, and three go down instead of one. A break written into
  // the text stays, even with a single word after it.
  for (const Case& c : {
           Case{"Wins pay 50% more for 2 minutes", "Wins pay 50% more for 2", {"Wins pay 50% more for ", "2 minutes"}},
           Case{"夜市為你準備了禮物", "夜市為你準備了禮", {"夜市為你準備", "了禮物"}},
           Case{"Collect your bonus", "Collect your", {"Collect your ", "bonus"}},  // else the last would be the longer
           Case{"Wins pay 50% more for\nyou", "Wins pay 50% more for", {"Wins pay 50% more for", "you"}},
       }) {
    // Width measures with the current style, so the limit of the case before has to be lifted
    // first; 0 means no wrapping.
    style_.wrapWidth = 0;
    style_.wrapWidth = Width(c.firstLine);
    EXPECT_EQ(Lines(c.text), c.lines) << c.text;
    for (const TextLine& line : layout_.Lines()) {
      // A line that gave a word away is shorter, and its letters have to stand where its new left
      // edge is.
      EXPECT_NEAR(layout_.Letters()[line.firstLetter].place.x, line.left, 0.01f) << c.text;
    }
  }
}

// The measured width is used as the limit unchanged, so rounding in between must not cause a
// break.
TEST_F(TextLayoutTest, FitsTheWidthThatItWasMeasuredToHave) {
  for (const char* text : {"The fair has a gift for you", "Über Größe, Äpfel", "お祭りから贈り物"}) {
    style_.wrapWidth = 0;
    style_.wrapWidth = Width(text);
    EXPECT_EQ(Lines(text).size(), 1U) << text;
  }
}

TEST_F(TextLayoutTest, EvenDigitsStandStill) {
  style_.font = resources_.Load<Font>("Numbers");
  // Makes sure that the font's digits differ in width; otherwise the comparison below would prove
  // nothing.
  EXPECT_NE(Width("1,111,111"), Width("4,888,000"));
  style_.hasEvenDigits = true;
  // Letters 1 and 5 are the commas of a number like "1,111,111".
  const auto commas = [this](std::string_view number) {
    LayOut(number);
    return std::pair(layout_.Letters()[1].place.x, layout_.Letters()[5].place.x);
  };
  EXPECT_EQ(commas("1,111,111"), commas("4,888,000"));
  EXPECT_FLOAT_EQ(Width("1,111,111"), Width("4,888,000"));
}

TEST_F(TextLayoutTest, StandsAtItsAnchor) {
  for (int anchor = 0; anchor < 9; ++anchor) {
    style_.anchor = static_cast<AnchorLocation>(anchor);
    LayOut("Level\n18!");
    const Rectangle box = layout_.Box();
    // The point of the box that the anchor names, which has to lie at the origin; for MiddleRight
    // it is the middle of the right edge.
    const Vector2 point = box.Low() + Scale(ToPoint(style_.anchor), box.Size());
    EXPECT_LT(Length(point), 0.01f) << EnumName(style_.anchor);
    // Y runs upwards, so the second line has the smaller baseline, still above the lower edge of
    // the box.
    EXPECT_LT(layout_.Lines()[1].baseline, layout_.Lines()[0].baseline);
    EXPECT_GT(layout_.Lines()[1].baseline, box.y);
  }
  style_.anchor = AnchorLocation::MiddleRight;
  LayOut("Level\n18!");
  // The lines differ in width, but both have to end at x 0, not just the wider one.
  for (const TextLine& line : layout_.Lines()) EXPECT_NEAR(line.left + line.width, 0, 0.01f);
}

TEST_F(TextLayoutTest, TagsChangeColourSizeAndWeight) {
  struct Case {
    const char* text;
    std::string shown;
    float size;  // of the letter x
    bool isBold;
    std::optional<Color> color;
  };
  const Color red{1, 0, 0, 1}, gold = Color::FromRgb(0xF8C04E);
  // The style's own size is 40, so 150% gives 60. A closing tag ends the latest open tag of its
  // kind, whatever was opened in between: </b> leaves the red, and </size> goes back from 30 to
  // 20. One without a beginning does nothing. Tags with unknown names or values are shown as text.
  for (const Case& c : {
           Case{"a<color=red>x</color>b", "axb", 40, false, red},
           Case{"<color=\"#F8C04E\">a<size=150%>x", "ax", 60, false, gold},
           Case{"<b><color=red></b>x</color>", "x", 40, false, red},
           Case{"<size=20><size=30></size>x</size>", "x", 20, false, {}},
           Case{"</b><b>x</b>", "x", 40, true, {}},
           Case{"3 < 4 <i>x<color=mud><size=0>", "3 < 4 <i>x<color=mud><size=0>", 40, false, {}},
       }) {
    EXPECT_THAT(Lines(c.text), ElementsAre(c.shown));
    const auto letter = std::ranges::find(layout_.Letters(), U'x', &PlacedLetter::letter);
    EXPECT_EQ(layout_.StyleOf(*letter), (LetterStyle{c.color, c.size, c.isBold})) << c.text;
  }
  style_.hasMarkup = false;
  EXPECT_THAT(Lines("<b>x"), ElementsAre("<b>x"));
}

// 0xFF can't begin a character in UTF-8, and 0xC3 lacks its second byte. Both become U+FFFD, so
// three bytes give three letters.
TEST_F(TextLayoutTest, BytesThatAreNoTextShowAsOneMissingLetterEach) {
  LayOut("a\xFF\xC3");
  ASSERT_EQ(layout_.Letters().size(), 3U);
  EXPECT_EQ(layout_.Letters()[2].letter, 0xFFFDU);
}

TEST_F(TextLayoutTest, TheLatestFallbackComesFirst) {
  const Shared<Font> font = resources_.Load<Font>("Names"), chinese = resources_.Load<Font>("Chinese");
  FontFile* before = font->Find(U'燈').file;
  FontFile* own = font->Find(U'L').file;
  // The new fallback goes before those the font has already, but after the font's own letters.
  // Adding it once more must not make the list longer.
  font->AddFallback(chinese);
  EXPECT_NE(font->Find(U'燈').file, before);
  EXPECT_EQ(font->Find(U'L').file, own);
  const size_t count = font->Fallbacks().size();
  font->AddFallback(chinese);
  EXPECT_EQ(font->Fallbacks().size(), count);
}

TEST(FontTest, FilesThatAreNoFontsAreLeftOut) {
  const TemporaryFolder folder;
  Resources resources;
  resources.AddFolder(folder.Path());
  AddTextResources(resources);
  std::filesystem::create_directory(folder / "Fonts");
  // Three ways to fail with the same empty result: the named file is missing, then it is there but
  // holds no font, and last there is no description at all. Fonts are looked up in the folder
  // "Fonts", which Load's name leaves out.
  WriteFile(folder / "Fonts/Broken.font", R"({"File": "Broken.ttf"})");
  EXPECT_FALSE(resources.Load<Font>("Broken"));
  WriteFile(folder / "Fonts/Broken.ttf", "no font at all, but long enough to look at");
  EXPECT_FALSE(resources.Load<Font>("Broken"));
  EXPECT_FALSE(resources.Load<Font>("Missing"));
}

}  // namespace
}  // namespace velkor
