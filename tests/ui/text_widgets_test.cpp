/*
 * Checks the text widgets as a player meets them, and the rules by which lines are broken. The
 * widget tests build an object from JSON, act on it with taps, typing and passing time, and
 * compare the text shown and the notes left by listeners. The line-break tests need no scene: they
 * lay text out directly or ask the wrap configuration about pairs of letters.
 */
#include "engine/content.h"
#include "engine/text/resources.h"
#include "engine/text/text_layout.h"
#include "tests/ui/widget_fixture.h"
#include "ui/widgets/text/hyper_link_text.h"
#include "ui/widgets/text/input_textfield.h"
#include "ui/widgets/text/text_block.h"
#include "ui/widgets/text/text_wrap_config.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::ui {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct TextWidgetsTest : WidgetFixture {
  // Runs one frame after the input, so that the focused field has read it before the test goes on.
  void Type(std::string_view text) {
    input.Type(text);
    Run(frameTime);
  }
};

TEST_F(TextWidgetsTest, AFieldTakesTypingBetweenATapOnItAndATapElsewhere) {
  auto& field = Make<InputTextfield>(R"({"Template": "Widgets/TextField", "Components": {
      "InputTextfield": {"IsTextClearedOnFocus": true}}})");
  const auto& shown = field.Object().Require<Text>("text");
  listeners += field.TextfieldTextModifiedEvent().AddListener(Note("modified"));
  listeners += field.TextfieldLoseFocusEvent().AddListener(Note("lost"));
  field.SetDefaultText(false, "Code");
  Tap({0, 400});
  Type("x");
  EXPECT_EQ(shown.GetText(), "Code");
  EXPECT_THAT(TakeNotes(), IsEmpty());

  Tap();
  // The backspace takes the whole ä, although that is two bytes in UTF-8. The text goes through a,
  // aä, a and ac, which makes the four notes before the loss of focus.
  Type("aä\bc");
  Tap({0, 400});
  EXPECT_EQ(field.GetText(), "ac");
  EXPECT_THAT(TakeNotes(), ElementsAre("modified", "modified", "modified", "modified", "lost"));

  // A default text only shows while the field is empty, so ac stays until the next tap clears it.
  // The line feed then ends the input with nothing typed, and Name appears while GetText stays
  // empty.
  field.SetDefaultText(false, "Name");
  EXPECT_EQ(shown.GetText(), "ac");
  Tap();
  Type("\n");
  EXPECT_EQ(field.GetText(), "");
  EXPECT_EQ(shown.GetText(), "Name");
}

TEST_F(TextWidgetsTest, AHiddenTextShowsAnAsteriskForEachLetterAndStaysInItsFrame) {
  auto& field = Make<InputTextfield>(R"({"Template": "Widgets/TextField", "Components": {
      "InputTextfield": {"IsTextHidden": true}}})");
  const auto& shown = field.Object().Require<Text>("text");
  // Three letters in six bytes: the asterisks must be counted by letters.
  field.SetText("äöü");
  EXPECT_EQ(shown.GetText(), "***");
  // Far more than fits. The visible part keeps to the frame's width, and the caret stands at its
  // right end.
  field.SetText(std::string(90, 'x'));
  EXPECT_NEAR(shown.WorldBounds().Size().x, 570, 1);
  EXPECT_NEAR(field.Object().Require("caret").Position().x, shown.WorldBounds().high.x, 1);
}

TEST_F(TextWidgetsTest, OnlyTheNewestTooltipWaitsForTheOneThatShows) {
  auto& tooltip = Make<Tooltip>(R"({"Template": "Prefabs/Widgets/Tooltip", "Components": {
      "Tooltip": {"ResizeToText": false}}})");
  const auto& text = tooltip.Object().Require<Text>("Body/Text");
  // With the game's clock stopped, the tooltip must still appear and go by itself.
  engine.frames.Clock().SetTimeScale(0);
  EXPECT_FALSE(tooltip.Object().IsActive());
  tooltip.Show("first", 500, 1);
  Run(0.5);
  EXPECT_FLOAT_EQ(tooltip.Object().Require("Body/DownPointer").LocalPosition().x, 400 / 3.f);
  tooltip.Show("second", 0, 1);
  // Takes the place of the second, which is never seen. The first still shows after 1 s in all and
  // has given way to the third by 1.5 s.
  tooltip.Show("third", 0, 60, Note("hidden"));
  Run(0.5);
  EXPECT_EQ(text.GetText(), "first");
  Run(0.5);
  EXPECT_EQ(text.GetText(), "third");
  EXPECT_EQ(tooltip.Object().LocalScale().x, 1);
  // Ends the third long before its 60 s are over, and its callback is still called, once.
  tooltip.Hide();
  Run(0.2);
  EXPECT_FALSE(tooltip.Object().IsActive());
  EXPECT_THAT(TakeNotes(), ElementsAre("hidden"));
}

TEST_F(TextWidgetsTest, ALinkCoversItsLabelAndOpensNoLocalFile) {
  auto& link = Make<HyperLinkText>(R"({"Template": "Widgets/Link"})");
  link.SetHyperLink("A rather long label for a link", std::function<void()>(Note("called")));
  // Well off the centre, so the tap only hits if the link has grown with its label.
  Tap({200, 0});
  EXPECT_THAT(TakeNotes(), ElementsAre("called"));
  log.Take();
  // Replaces the callback too: the next tap leaves no note, just one line in the log.
  link.SetLink("file:///bin/sh");
  Tap();
  EXPECT_THAT(TakeNotes(), IsEmpty());
  EXPECT_THAT(log.Take(), ElementsAre(testing::Field(&LogCapture::Line::text, testing::HasSubstr("isn't opened"))));
}

// The second block starts below the first and the gap, at -(120 + 35) = -155, and the stack is 120
// + 35 + 80 = 235 high. The order of adding counts, not that of creation.
TEST_F(TextWidgetsTest, BlocksAreStackedByTheirHeights) {
  const auto block = [&](int height) {
    return TextBlock(
        Make(fmt::format(R"({{"Components": {{"Sprite": {{"Sprite": "Common/Dot", "Size": [9, {}]}}}}}})", height)));
  };
  ScrollableTextfield stack(35);
  const TextBlock second = block(80);
  stack.AddBlock(block(120));
  stack.AddBlock(second);
  EXPECT_EQ(second.GetY(), -155);
  EXPECT_EQ(stack.Height(), 235);
}

// Each case holds the expected breaks. They are removed, the text is laid out anew, and the breaks
// found are put back for comparison. In the second case the first line ends after 8 of 9 possible
// letters, so that ジェム stays whole.
TEST(TextWrapConfigTest, LinesEndBetweenWords) {
  TextStyle style;
  Resources resources;
  AddContent(resources);
  AddTextResources(resources);
  style.font = resources.Load<Font>("Sentences");
  struct Case {
    const char* language;
    float letters;
    std::string lines;
  };
  for (const auto& [language, letters, lines] :
       std::initializer_list<Case>{{"ja", 16, "招待を送れませんでした。\nもう一度お試しください。"},
                                   {"ja", 9, "レベルが上がると\nジェムをもらう"},
                                   {"ja", 9, "店でロイヤルティポ\nイント"},  // a word longer than the line
                                   {"zh-Hant", 9, "請檢查網路連線，\n稍後再試一次。"}}) {
    // The extra 0.2 of a letter keeps rounding from pushing the last letter off a full line.
    style.wrapWidth = (letters + 0.2f) * style.size;
    std::string text = lines;
    std::erase(text, '\n');
    TextLayout layout;
    layout.Set(text, style, MakeLineBreakRule(resources, language));
    // Goes from the last line to the first, as each inserted break would shift the offsets behind
    // it.
    for (size_t i = layout.Lines().size() - 1; i > 0; --i) {
      text.insert(layout.Letters()[layout.Lines()[i].firstLetter].offset, "\n");
    }
    EXPECT_EQ(text, lines);
  }
}

TEST(TextWrapConfigTest, ChineseQuotesStayWithTheirText) {
  const TextWrapConfig chinese = TextWrapConfig::GetTextWrapConfig("zh-Hans");
  // The arguments are the letters before and after the possible break: none may follow an opening
  // quote or precede a closing one.
  EXPECT_TRUE(chinese.MayBreakLine(U'好', U'好'));
  EXPECT_FALSE(chinese.MayBreakLine(U'﹁', U'好'));
  EXPECT_FALSE(chinese.MayBreakLine(U'好', U'﹂'));
  EXPECT_EQ(TextWrapConfig::GetTextWrapConfig("zh-TW").wordDivide, WordDivideOption::Divided);
}

}  // namespace

}  // namespace velkor::ui
