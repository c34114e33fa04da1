// What OpenGL makes of a draw list, seen in its pixels.

#include "engine/draw/draw_list.h"
#include "engine/draw/gl/shown_list.h"
#include "engine/draw/graphics.h"

#include <gtest/gtest.h>

#include <random>

namespace velkor {
namespace {

// The window's side in pixels. The views below span the same range, so one unit of a position is
// one pixel.
constexpr int kSide = 64;

// Fills a texture of 4 x 4 pixels with one colour, so that it doesn't matter where a square
// samples it. The caller must hold on to the result while drawing, because a Paint gets just the
// plain pointer.
Shared<Texture> PlainTexture(Color color) {
  Image image(4, 4);
  uint32_t packed = Paint{}.Pack(color);
  for (int i = 0; i < 16; ++i) std::memcpy(image.Bytes().data() + i * 4, &packed, 4);
  return Shared(new Texture(std::move(image)));
}

class DrawImage : public testing::Test {
 protected:
  /// One hidden window for all tests, because opening it takes a while. It closes before others open one.
  static void SetUpTestSuite() { window_ = OpenWindow({.width = kSide, .height = kSide, .isHidden = true}); }
  // The window is static and would otherwise live until the program ends, beyond the tests of this
  // suite.
  static void TearDownTestSuite() { window_.reset(); }

  // The list has to know how many textures the window takes in one call, since that decides where
  // it splits its calls. Every test starts with a black view.
  DrawImage() : list_(window_->TexturesPerCall()) {
    list_.BeginView(Matrix::Orthographic(0, kSide, 0, kSide, -1, 1), Color{0, 0, 0, 1});
  }

  // The corners run from the lower left over the upper left and upper right to the lower right.
  // Texture coordinates have y down, so the lower corners get 1. The paint packs the colour
  // itself, which is why colour and corners go through the same paint.
  void AddSquare(const Paint& paint, float x, float y, float side, Color color = {}) {
    Vertex* corner = list_.AddQuads(paint, 1);
    uint32_t packed = paint.Pack(color);
    corner[0].Set({x, y}, {0, 1}, packed);
    corner[1].Set({x, y + side}, {0, 0}, packed);
    corner[2].Set({x + side, y + side}, {1, 0}, packed);
    corner[3].Set({x + side, y}, {1, 1}, packed);
  }

  void Draw() {
    window_->Draw(list_);
    image_ = window_->Capture();
  }
  /// Red, green and blue at a point, y up.
  std::array<int, 3> At(int x, int y) {
    // The captured image starts with its top row: y = 0 reads row 63.
    const uint8_t* pixel = image_.At(x, kSide - 1 - y);
    return {pixel[0], pixel[1], pixel[2]};
  }

  static inline std::unique_ptr<Graphics> window_;
  DrawList list_;
  Image image_;
};

using Pixel = std::array<int, 3>;

// The red square lies below the three others, each of which covers a part of it with another
// blend.
TEST_F(DrawImage, BlendsAndTints) {
  Shared<Texture> white = PlainTexture({});
  AddSquare({.texture = white.Get()}, 0, 0, 32, {1, 0, 0, 1});
  AddSquare({.texture = white.Get()}, 0, 0, 16, {0, 0, 1, 0.5f});
  AddSquare({.texture = white.Get(), .blend = Blend::Additive}, 16, 16, 16, {0, 0.4f, 0, 0.5f});
  AddSquare({.blend = Blend::Multiply}, 16, 0, 16, {0.2f, 1, 1, 1});
  Draw();
  // Half blue over red leaves about half of each. Additive green brings 0.4 * 0.5 * 255 = 51 and
  // keeps the red, and multiplying takes the red to 0.2 * 255 = 51. The last point lies beyond all
  // squares.
  EXPECT_EQ(At(8, 8), (Pixel{127, 0, 128}));
  EXPECT_EQ(At(24, 24), (Pixel{255, 51, 0}));
  EXPECT_EQ(At(24, 8), (Pixel{51, 0, 0}));
  EXPECT_EQ(At(40, 40), (Pixel{0, 0, 0}));
}

TEST_F(DrawImage, DrawsWithSeveralTexturesAtOnce) {
  // Replaces the list that the constructor prepared, so the view has to begin again.
  list_ = DrawList(DrawList::kMostTextures);  // as on a GPU
  list_.BeginView(Matrix::Orthographic(0, kSide, 0, kSide, -1, 1), Color{0, 0, 0, 1});
  std::vector<Shared<Texture>> textures;
  for (int i = 0; i < 10; ++i) {
    textures.push_back(PlainTexture({static_cast<float>(i * 20) / 255, 0, 1, 1}));
    AddSquare({.texture = textures[i].Get()}, static_cast<float>(i * 6), 0, 6);
  }
  Draw();
  // Ten textures in two calls: more than one texture shares a call, yet not all fit into one.
  EXPECT_EQ(list_.Calls().size(), 2u);
  // Each square has its own red, so a texture bound to the wrong place would show: square 3 is
  // read at x = 21 and must have 60.
  for (int i = 0; i < 10; ++i) EXPECT_EQ(At(i * 6 + 3, 3), (Pixel{i * 20, 0, 255})) << i;
}

TEST_F(DrawImage, ChangesColoursByShader) {
  Shared<Texture> red = PlainTexture({1, 0, 0, 1});
  Effect effect{.hue = 120};
  // The light's coordinate is x / 16 - 2, which runs from 0 to 1 across the third square: at x =
  // 40 it is 0.5, at x = 33 it is 0.06 and still outside the bright band.
  effect.lightU = {1.0f / 16, 0, 0, -2};  // the band's middle at x = 40
  AddSquare({.texture = red.Get(), .shader = Shader::Grey, .effect = &effect}, 0, 0, 16);
  AddSquare({.texture = red.Get(), .shader = Shader::Hue, .effect = &effect}, 16, 0, 16);
  AddSquare({.texture = red.Get(), .shader = Shader::Sweep, .effect = &effect}, 32, 0, 16);
  Draw();
  // Grey weighs the channels by brightness, and red counts 0.299 * 255 = 76. Turning the hue by
  // 120 degrees makes red green.
  EXPECT_EQ(At(8, 8), (Pixel{76, 76, 76}));
  EXPECT_EQ(At(24, 8), (Pixel{0, 255, 0}));
  EXPECT_EQ(At(33, 8), (Pixel{255, 0, 0}));
  EXPECT_GT(At(40, 8)[1], 240);
}

TEST_F(DrawImage, LooksTheSameWithoutItsHiddenParts) {
  Image gradient(16, 16);
  for (int y = 0; y < 16; ++y) {
    for (int x = 0; x < 16; ++x) {
      // Neighbouring pixels differ clearly, so a quad that was cut with wrong texture coordinates
      // would show. Alpha is full, as the opaque areas below require.
      const uint8_t pixel[] = {static_cast<uint8_t>(x * 16), static_cast<uint8_t>(y * 16), 99, 255};
      std::ranges::copy(pixel, gradient.At(x, y));
    }
  }
  const Shared<Texture> texture(new Texture(std::move(gradient)));
  // A fixed seed repeats the same squares in each run, so the round named in a failure can be
  // found again.
  std::mt19937 random(7);
  const auto pick = [&random](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  size_t left = 0, added = 0;
  for (int round = 0; round < 50; ++round) {
    list_.Clear();
    list_.BeginView(Matrix::Orthographic(0, kSide, 0, kSide, -1, 1), Color{0, 0, 0, 1});
    for (int i = 0; i < 20; ++i) {
      // Width and height may be negative, which mirrors the quad and gives AddOpaque its corners
      // in swapped order.
      const float x = pick(-20, 60), y = pick(-20, 60), width = pick(-40, 40), height = pick(-40, 40),
                  tilt = pick(-9, 9);
      // A third are upright and opaque, a third tilted and translucent, and a third upright and
      // translucent. Only the opaque ones are announced as hiding what lies below them; a tilted
      // quad wouldn't fill its rectangle.
      const bool isOpaque = i % 3 == 0, isTilted = i % 3 == 1;
      if (isOpaque) list_.AddOpaque({x, y}, {x + width, y + height});
      const Paint paint{.texture = texture.Get()};
      const uint32_t color = paint.Pack({1, 1, 1, isOpaque ? 1 : pick(0, 0.9f)});
      Vertex* corner = list_.AddQuads(paint, 1);
      corner[0].Set({x, y}, {0, 1}, color);
      corner[1].Set({x + (isTilted ? tilt : 0), y + height}, {0, 0}, color);
      corner[2].Set({x + width, y + height}, {1, 0}, color);
      corner[3].Set({x + width, y}, {1, 1}, color);
    }
    added += list_.Indices().Size();
    Draw();
    // A copy, because the second Draw replaces image_.
    const Image all = image_.Copy();
    list_.RemoveHidden({kSide, kSide});
    left += list_.Indices().Size();
    Draw();
    int largest = 0;
    for (size_t i = 0; i < all.Bytes().size(); ++i) {
      largest = std::max(largest, std::abs(all.Bytes()[i] - image_.Bytes()[i]));
    }
    // One step of 255 is allowed, as cutting a quad may round its interpolated values differently.
    EXPECT_LE(largest, 1) << "in round " << round;
  }
  // Without this the test would also pass if RemoveHidden left every list as it was.
  EXPECT_NE(left, added);
}

TEST_F(DrawImage, LooksTheSameWhenOnlyChangesAreDrawn) {
  const Shared<Texture> textures[] = {PlainTexture({}), PlainTexture({1, 0, 0, 1}), PlainTexture({0, 1, 1, 1})};
  struct Square {
    size_t texture;
    float x, y, side;
    Color color;
  };
  // Draws the same hundred rounds at a given pace and returns an image of each. The generator
  // starts anew with the same seed, so both paces see the same squares.
  const auto play = [&](Pace pace) {
    std::mt19937 random(7);
    const auto pick = [&random](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
    const auto make = [&] {
      // Values in braces are evaluated from left to right, so each random number goes to the same
      // member every time.
      return Square{
          random() % 3, pick(-10, 60), pick(-10, 60), pick(2, 20), {pick(0, 1), pick(0, 1), pick(0, 1), pick(0.3f, 1)}};
    };
    std::vector<Square> squares;
    for (int i = 0; i < 30; ++i) squares.push_back(make());
    std::vector<Image> images;
    window_->SetPace(pace);
    for (int round = 0; round < 100; ++round) {
      // Some move far, some come and some go.
      for (int i = 0; i < 3; ++i) squares[random() % squares.size()] = make();
      // Over 100 rounds 34 squares go and 25 come, so about 20 of the 30 remain and the divisions
      // by the size never meet zero. Removing from the middle shifts the places of those behind.
      if (round % 3 == 0) squares.erase(squares.begin() + static_cast<ptrdiff_t>(random() % squares.size()));
      if (round % 4 == 0) squares.insert(squares.begin() + static_cast<ptrdiff_t>(random() % squares.size()), make());
      list_.Clear();
      list_.BeginView(Matrix::Orthographic(0, kSide, 0, kSide, -1, 1), Color{0, 0, 0, 1});
      // The light moves on by 0.2 * 32 = 6.4 pixels a round and starts over after ten. Squares
      // with Sweep thus change although their corners stay, and this has to be noticed too.
      const Effect light{.lightU = {1.0f / 32, 0, 0, -static_cast<float>(round % 10) / 5}};
      for (const Square& square : squares) {
        Paint paint{.texture = textures[square.texture].Get()};
        if (square.texture == 2) paint.shader = Shader::Sweep, paint.effect = &light;
        AddSquare(paint, square.x, square.y, square.side, square.color);
      }
      window_->Draw(list_);
      // Captured before Present, so that the image is what this round has drawn.
      images.push_back(window_->Capture());
      window_->Present();
    }
    return images;
  };
  const std::vector<Image> changed = play(Pace::Rest), whole = play(Pace::Full);
  for (size_t round = 0; round < whole.size(); ++round) {
    // Exact equality, with no step allowed: what wasn't drawn again must be the very pixels of the
    // full drawing.
    ASSERT_TRUE(std::ranges::equal(changed[round].Bytes(), whole[round].Bytes())) << "in round " << round;
  }
}

TEST(ShownList, TellsWhatSomebodyWouldSee) {
  DrawList list;
  ShownList shown;
  // Places the particles first, from x = 1000 in steps of 40, and the square at x last. A change
  // in the number of particles therefore shifts the square within the list.
  const auto draw = [&](float x, int particles = 0, float side = 20, uint32_t color = 0xFFFFFFFF) {
    list.Clear();
    list.BeginView(Matrix::Orthographic(0, 1920, 0, 1080, -1, 1), Color{0, 0, 0, 1});
    for (int i = 0; i <= particles; ++i) {
      Vertex* corner = list.AddQuads({}, 1);
      const float left = i < particles ? 1000 + static_cast<float>(i) * 40 : x;
      corner[0].Set({left, 100}, {0, 1}, color);
      corner[1].Set({left, 100 + side}, {0, 0}, color);
      corner[2].Set({left + side, 100 + side}, {1, 0}, color);
      corner[3].Set({left + side, 100}, {1, 1}, color);
    }
  };
  // Compares with what was shown before and then accepts the list, so each call to draw is
  // measured against the earlier ones.
  const auto compare = [&](bool isExact = false) {
    const ShownList::Difference difference = shown.Compare(list, isExact);
    shown.Accept(list);
    return difference;
  };
  draw(100);
  EXPECT_TRUE(compare().isFast);  // nothing was shown before
  EXPECT_TRUE(compare(true).cells.IsEmpty());
  // A step of 0.3 is too small to see. Accepting it must not make it the new reference, or the
  // next step to 100.6 would be ignored as well, and the square could creep any distance unseen.
  draw(100.3f);
  EXPECT_TRUE(compare().cells.IsEmpty());
  draw(100.6f);
  const ShownList::Difference slow = compare();  // small movements add up
  ASSERT_EQ(slow.cells.Areas().size(), 1u);
  EXPECT_LE(slow.cells.Areas()[0].Size(), 2);
  EXPECT_FALSE(slow.isFast);
  // The small square jumps by 14.4 and still counts as slow, while the 35 of the next step is
  // neither slow nor fast.
  draw(115);
  const ShownList::Difference spark = compare();
  EXPECT_TRUE(spark.isSlow && !spark.isFast);
  draw(150);
  const ShownList::Difference coin = compare();
  EXPECT_FALSE(coin.isSlow || coin.isFast);
  draw(150, 0, 100);
  compare();
  // The large square is judged more strictly: 20 units are fast, 1 is slow, and 4 are neither.
  draw(170, 0, 100);
  EXPECT_TRUE(compare().isFast);  // the eye follows what is large
  draw(171, 0, 100);
  EXPECT_TRUE(compare().isSlow);
  draw(175, 0, 100);
  EXPECT_FALSE(compare().isSlow);
  // The place stays and just the colour changes, which is neither slow nor fast.
  draw(175, 0, 100, 0x40404040);
  const ShownList::Difference faded = compare();
  EXPECT_FALSE(faded.isSlow || faded.isFast);
  draw(110);
  compare();
  draw(110, 2);
  EXPECT_FALSE(compare().isFast);  // a few particles come
  // The particle at 1040 goes, right of the middle at 960. The square at 110 moves up in the list
  // but must not be reported.
  draw(110, 1);
  const ShownList::Difference gone = compare();
  EXPECT_FALSE(gone.isFast);
  ASSERT_EQ(gone.cells.Areas().size(), 1u);
  EXPECT_GT(gone.cells.Areas()[0].left, WindowCells::kColumns / 2);  // what comes behind it in the list stayed
  draw(110.2f, 1);
  // An exact comparison reports even 0.2 units, which the ordinary one would pass over.
  EXPECT_FALSE(compare(true).cells.IsEmpty());
}

TEST(ShownList, PostponesSmallChangesAwayFromLargeOnes) {
  DrawList list;
  ShownList shown;
  // Compares without accepting, because PostponeSmallChanges has to come between the two, and a
  // list that isn't accepted leaves the reference as it was.
  const auto draw = [&](std::initializer_list<float> places) {
    list.Clear();
    list.BeginView(Matrix::Orthographic(0, 1920, 0, 1080, -1, 1), Color{0, 0, 0, 1});
    for (const float x : places) {
      Vertex* corner = list.AddQuads({}, 1);
      corner[0].Set({x, 100}, {0, 1}, ~0u);
      corner[1].Set({x, 200}, {0, 0}, ~0u);
      corner[2].Set({x + 100, 200}, {1, 0}, ~0u);
      corner[3].Set({x + 100, 100}, {1, 1}, ~0u);
    }
    return shown.Compare(list, false).cells;
  };
  // Areas in the view's coordinates from -1 to 1. The first square, at 100 to 200, lies in the
  // left one; the other two overlap each other in the right one.
  const WindowCells::Area left = WindowCells::Touched({-1, -1}, {-0.1f, 1}),
                          right = WindowCells::Touched({0, -1}, {1, 1});
  draw({100, 1000, 1050});
  shown.Accept(list);
  draw({101, 1001, 1051});
  // Each square has moved by one unit. With no large change among them, nothing needs drawing yet.
  EXPECT_TRUE(shown.PostponeSmallChanges().IsEmpty());
  // The second square is now 5 units from its accepted place, which is large. The third overlaps
  // it and has to be drawn along with it, while the first can wait.
  draw({101, 1005, 1051});
  const WindowCells drawn = shown.PostponeSmallChanges();
  EXPECT_TRUE(drawn.Overlaps(right) && !drawn.Overlaps(left));
  shown.Accept(list);
  // The same list again: what was postponed still differs from what is shown, so accepting must
  // not have forgotten it.
  const WindowCells postponed = draw({101, 1005, 1051});
  EXPECT_TRUE(postponed.Overlaps(left) && !postponed.Overlaps(right));  // what overlapped has been drawn with the other
}

TEST(ShownList, TellsOnlyThePlaceOfWhatComesOrGoesBetweenOthers) {
  const Shared<Texture> badge = PlainTexture({});
  DrawList list(1);  // so that the badge splits the others' call
  ShownList shown;
  const auto compare = [&](bool hasBadge) {
    list.Clear();
    list.BeginView(Matrix::Orthographic(0, 1920, 0, 1080, -1, 1), Color{0, 0, 0, 1});
    for (const float x : {0.0f, 400.0f, 800.0f, 1200.0f}) {
      const bool isBadge = x == 400;
      if (isBadge && !hasBadge) continue;
      Vertex* corner = list.AddQuads({.texture = isBadge ? badge.Get() : nullptr}, 1);
      corner[0].Set({x, 100}, {0, 1}, 0xFFFFFFFF);
      corner[1].Set({x, 120}, {0, 0}, 0xFFFFFFFF);
      corner[2].Set({x + 20, 120}, {1, 0}, 0xFFFFFFFF);
      corner[3].Set({x + 20, 100}, {1, 1}, 0xFFFFFFFF);
    }
    const ShownList::Difference difference = shown.Compare(list, false);
    shown.Accept(list);
    return difference;
  };
  compare(false);
  // The badge comes and then goes. The squares behind it change their place in the list and their
  // call, yet the one small area must be the badge's own.
  for (const bool hasBadge : {true, false}) {
    const ShownList::Difference difference = compare(hasBadge);
    EXPECT_FALSE(difference.isFast);
    ASSERT_EQ(difference.cells.Areas().size(), 1u);
    EXPECT_LE(difference.cells.Areas()[0].Size(), 2);
  }
}

TEST_F(DrawImage, ShowsLettersAsTheyAreWritten) {
  Shared<Texture> letters = Texture::ForCoverage(64, 64);
  // The list isn't cleared, so the second call lays another square over the first. Both show the
  // same texture, hence the result is the same.
  auto draw = [&] {
    AddSquare({.texture = letters.Get()}, 0, 0, kSide, {0, 1, 1, 1});
    Draw();
  };
  std::vector<uint8_t> solid(100, 255);
  letters->WriteCoverage(10, 0, 10, 10, solid);
  draw();
  // Coverage has y down: the point (15, 60) reads row 3, inside the block written at columns 10 to
  // 19. The tint colours what is covered, and the rest stays black.
  EXPECT_EQ(At(15, 60), (Pixel{0, 255, 255}));
  EXPECT_EQ(At(5, 60), (Pixel{0, 0, 0}));
  // Two separate blocks after the texture has been drawn once: both must reach the GPU before the
  // next drawing, not just the later one.
  letters->WriteCoverage(0, 0, 10, 10, solid);
  letters->WriteCoverage(30, 30, 10, 10, solid);
  draw();
  EXPECT_EQ(At(5, 60), (Pixel{0, 255, 255}));
  EXPECT_EQ(At(35, 30), (Pixel{0, 255, 255}));
  // 60 + 10 goes beyond the width of 64.
  EXPECT_THROW(letters->WriteCoverage(60, 0, 10, 10, solid), std::out_of_range);
}

}  // namespace
}  // namespace velkor
