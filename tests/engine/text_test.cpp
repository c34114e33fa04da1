// Texts in a scene, as they reach the draw list.

#include "engine/text/text.h"

#include "engine/content.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/scene/scene.h"
#include "engine/text/resources.h"

#include <gtest/gtest.h>

#include <set>

namespace velkor {
namespace {

class TextTest : public testing::Test {
 protected:
  TextTest() {
    AddContent(resources_);
    AddTextResources(resources_);
    // Drawing gets a plain pointer; graphics_ is declared before scene_ and so outlives it.
    scene_.System<Drawing>().SetGraphics(graphics_.get());
    scene_.Create("Camera").AddComponent<Camera>().Object().SetLocalPosition({0, 0, -1000});
    text_ = &scene_.Create("Text").AddComponent<Text>();
    text_->SetFont(resources_.Load<Font>("Numbers"));
  }

  /// The corners of all letters drawn.
  std::vector<Vertex> Draw() {
    // The list is filled by running a frame. The corners are copied, so that a later frame can't
    // change what a test holds.
    frames_.Run(0.01);
    const auto& vertices = scene_.System<Drawing>().List().Vertices();
    return {vertices.Data(), vertices.Data() + vertices.Size()};
  }

  Resources resources_;
  FrameLoop frames_;
  std::unique_ptr<Graphics> graphics_ = MakeNullGraphics({1280, 720});
  Scene scene_{frames_};
  Text* text_;
};

// No frame runs here: sizes and bounds have to be right straight after a setter.
TEST_F(TextTest, MeasuresAreRightAtOnce) {
  text_->SetText("25,000");
  const Vector2 size = text_->TextSize();
  text_->SetText("25,000 chips");
  EXPECT_GT(text_->TextSize().x, size.x);
  EXPECT_EQ(text_->Measure("25,000"), size);
  EXPECT_EQ(text_->LocalBounds().Size().XY(), text_->TextSize());
  text_->SetWrapWidth(size.x);
  // "chips" goes to a second line, so the text is as wide as "25,000" and twice as high.
  EXPECT_EQ(text_->TextSize(), Vector2(size.x, 2 * size.y));
  text_->SetArea(Rectangle{100, 0, 1000, 300});
  text_->SetAnchor(AnchorLocation::UpperLeft);
  // In the area, 1000 wide, the text fits on one line again. It hangs from the upper edge, so its
  // lower edge is at 300 minus the height of one line.
  EXPECT_EQ(text_->LocalBounds().low.XY(), Vector2(100, 300 - size.y));
  EXPECT_FLOAT_EQ(text_->LetterBox(0).x, 100);
}

TEST_F(TextTest, LeavesOutWhatIsLargerThanItsBounds) {
  const Vector2 bounds = text_->Measure("Löwenz");
  // The second text is too wide for the room of "Löwenz" and is cut until the dots fit as well.
  // Where not even those fit, nothing is left.
  for (const auto& [text, shown] : {std::pair("Löwe", "Löwe"), {"Löwenzahnwiese", "Löwe..."}}) {
    text_->SetBoundedText(text, bounds);
    EXPECT_EQ(text_->GetText(), shown);
  }
  text_->SetBoundedText("Löwe", {1, 1});
  EXPECT_EQ(text_->GetText(), "");
}

TEST_F(TextTest, DrawsOutlinesBelowAllLetters) {
  text_->SetText("1 2\n3");
  text_->SetOutline({{0, 0, 1, 1}, 4});
  text_->SetColor({1, 0, 0, 0.5f});
  const std::vector<Vertex> corners = Draw();
  // Outline and letter for each of the three digits, four corners apiece; the space and the line
  // break draw nothing.
  ASSERT_EQ(corners.size(), 2U * 3 * 4);
  // The first 12 corners are the outlines of both lines, so no outline covers a neighbouring
  // letter. Red is in the lowest byte and alpha in the highest. Colours are multiplied by alpha:
  // 0.5 gives 0x80, and the outline fades along with the text.
  for (size_t i = 0; i < corners.size(); ++i) EXPECT_EQ(corners[i].color, i < 12 ? 0x80800000U : 0x80000080U) << i;

  text_->SetVisibleLetters(2);  // the space is one
  EXPECT_EQ(Draw().size(), 2U * 4);
}

TEST_F(TextTest, GradientsRunFromTheTopToTheBottomOfALine) {
  text_->SetText("HH");
  text_->SetGradient(TextGradient{{1, 0, 0, 1}, {1, 0, 0, 1}, {0, 0, 0, 1}, {0, 0, 0, 1}});
  const std::vector<Vertex> corners = Draw();
  ASSERT_EQ(corners.size(), 8U);
  // Corner 0 is at the bottom of the first letter, corner 1 at the top, and corner 6 at the top of
  // the second. The lowest byte is red; the limits leave room for letters that don't fill the
  // height of the line.
  EXPECT_LT(corners[0].color & 255, 70U);
  EXPECT_GT(corners[1].color & 255, 240U);
  EXPECT_EQ(corners[1].color, corners[6].color);
}

TEST_F(TextTest, LettersAreAsSharpAsTheScreen) {
  text_->SetText("8");
  text_->SetSize(60);
  // Texels of the letter divided by the pixels it covers: 1 means that it was made in just the
  // size in which it is shown. The factor 2 / 3 turns units of the scene into pixels.
  const auto texelsPerPixel = [this] {
    Draw();
    // The first frame still sees a change of size; the letter is measured in the second, when
    // nothing moves any more.
    const std::vector<Vertex> corners = Draw();  // at rest
    const float texels = (corners[2].uv.x - corners[0].uv.x) * 1024;
    return texels / ((corners[2].position.x - corners[0].position.x) * 2 / 3);
  };
  EXPECT_NEAR(texelsPerPixel(), 1, 0.01f);
  text_->Object().SetLocalScale({2.5f, 2.5f, 1});
  EXPECT_NEAR(texelsPerPixel(), 1, 0.01f);
}

// The scale grows from 0.02 to 1.07 in 22 frames. The letter's part of the texture must keep one
// width throughout, so it isn't made again for each step.
TEST_F(TextTest, AGrowingTextIsNotDrawnAnewInEveryFrame) {
  text_->SetText("8");
  std::set<float> sizes;
  for (float scale = 0.02f; scale < 1.1f; scale += 0.05f) {
    text_->Object().SetLocalScale({scale, scale, 1});
    const std::vector<Vertex> corners = Draw();
    sizes.insert(corners[2].uv.x - corners[0].uv.x);
  }
  EXPECT_EQ(sizes.size(), 1U);
}

TEST_F(TextTest, FollowsItsFontAndTheRulesForLines) {
  text_->SetText("燈");
  Draw();
  const float width = text_->TextSize().x;
  const Shared<Font> font = resources_.Load<Font>("Numbers");
  font->AddFallback(resources_.Load<Font>("Chinese"));
  // The fallback changes the font behind the text's back; the text has to measure again without
  // being set, and 燈 keeps its width.
  EXPECT_EQ(text_->TextSize().x, width);
  text_->SetText("ab ab");
  text_->SetWrapWidth(text_->Measure("ab a").x);
  // By the usual rule the line ends after the space, at 3. The new rule allows a break just before
  // a "b"; "ab a" fits, so it ends at 4. The text itself wasn't touched in between.
  EXPECT_EQ(text_->Layout().Lines()[0].endLetter, 3U);
  scene_.System<LineBreaks>().SetRule([](char32_t, char32_t after) { return after == 'b'; });
  EXPECT_EQ(text_->Layout().Lines()[0].endLetter, 4U);
}

}  // namespace
}  // namespace velkor
