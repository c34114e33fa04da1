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
  Type("aä\bc");
  Tap({0, 400});
  EXPECT_EQ(field.GetText(), "ac");
  EXPECT_THAT(TakeNotes(), ElementsAre("modified", "modified", "modified", "modified", "lost"));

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
  field.SetText("äöü");
  EXPECT_EQ(shown.GetText(), "***");
  field.SetText(std::string(90, 'x'));
  EXPECT_NEAR(shown.WorldBounds().Size().x, 570, 1);
  EXPECT_NEAR(field.Object().Require("caret").Position().x, shown.WorldBounds().high.x, 1);
}

TEST_F(TextWidgetsTest, OnlyTheNewestTooltipWaitsForTheOneThatShows) {
  auto& tooltip = Make<Tooltip>(R"({"Template": "Prefabs/Widgets/Tooltip", "Components": {
      "Tooltip": {"ResizeToText": false}}})");
  const auto& text = tooltip.Object().Require<Text>("Body/Text");
  engine.frames.Clock().SetTimeScale(0);
  EXPECT_FALSE(tooltip.Object().IsActive());
  tooltip.Show("first", 500, 1);
  Run(0.5);
  EXPECT_FLOAT_EQ(tooltip.Object().Require("Body/DownPointer").LocalPosition().x, 400 / 3.f);
  tooltip.Show("second", 0, 1);
  tooltip.Show("third", 0, 60, Note("hidden"));
  Run(0.5);
  EXPECT_EQ(text.GetText(), "first");
  Run(0.5);
  EXPECT_EQ(text.GetText(), "third");
  EXPECT_EQ(tooltip.Object().LocalScale().x, 1);
  tooltip.Hide();
  Run(0.2);
  EXPECT_FALSE(tooltip.Object().IsActive());
  EXPECT_THAT(TakeNotes(), ElementsAre("hidden"));
}

TEST_F(TextWidgetsTest, ALinkCoversItsLabelAndOpensNoLocalFile) {
  auto& link = Make<HyperLinkText>(R"({"Template": "Widgets/Link"})");
  link.SetHyperLink("A rather long label for a link", std::function<void()>(Note("called")));
  Tap({200, 0});
  EXPECT_THAT(TakeNotes(), ElementsAre("called"));
  log.Take();
  link.SetLink("file:///bin/sh");
  Tap();
  EXPECT_THAT(TakeNotes(), IsEmpty());
  EXPECT_THAT(log.Take(), ElementsAre(testing::Field(&LogCapture::Line::text, testing::HasSubstr("isn't opened"))));
}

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

TEST(TextWrapConfigTest, JapaneseLinesEndWithPhrases) {
  TextStyle style;
  Resources resources;
  AddContent(resources);
  AddTextResources(resources);
  style.font = resources.Load<Font>("Sentences");
  style.wrapWidth = 9.2f * style.size;
  const auto lineEnds = [&](std::string_view text) {
    TextLayout layout;
    layout.Set(text, style, MayBreakJapaneseLine);
    std::vector<uint32_t> ends;
    for (const TextLine& line : layout.Lines()) ends.push_back(line.endLetter);
    return ends;
  };
  EXPECT_THAT(lineEnds("レベルが上がるとジェムをもらう"), ElementsAre(8, 15));  // not inside "ジェム"
  EXPECT_THAT(lineEnds("ページを閉じて、あとで"), ElementsAre(8, 11));
  EXPECT_THAT(lineEnds("店でロイヤルティポイント"), ElementsAre(9, 12));  // a phrase longer than the line
}

TEST(TextWrapConfigTest, ChineseQuotesStayWithTheirText) {
  const TextWrapConfig chinese = TextWrapConfig::GetTextWrapConfig("zh-Hans");
  EXPECT_TRUE(chinese.MayBreakLine(U'好', U'好'));
  EXPECT_FALSE(chinese.MayBreakLine(U'﹁', U'好'));
  EXPECT_FALSE(chinese.MayBreakLine(U'好', U'﹂'));
  EXPECT_EQ(TextWrapConfig::GetTextWrapConfig("zh-TW").wordDivide, WordDivideOption::Divided);
}

}  // namespace

}  // namespace velkor::ui
