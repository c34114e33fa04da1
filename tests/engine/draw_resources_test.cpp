// Images, atlases and materials, as files bring them.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/json/json.h"
#include "engine/draw/atlas.h"
#include "engine/draw/material.h"
#include "engine/draw/resources.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture_loader.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "tests/support/happens_soon.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

class DrawResources : public testing::Test {
 protected:
  // Registers the drawing types with the resources, which then find files in the temporary folder
  // by name. The loader works on the single worker, so the workers are declared before it and
  // outlive it.
  DrawResources() {
    resources_.AddFolder(folder_.Path());
    AddDrawingResources(resources_, textures_);
  }
  void WritePage(const std::string& name, int width, int height) {
    Image image(width, height);
    std::ranges::fill(image.Bytes(), 128);
    SavePng(image, (folder_ / name).string());
  }
  void Write(std::string_view name, std::string_view text) { WriteFile(folder_ / name, text); }

  TemporaryFolder folder_;
  Workers workers_{1};
  TextureLoader textures_{workers_};
  Resources resources_;
};

TEST_F(DrawResources, FindsSpritesInAtlases) {
  WritePage("Fair-0.png", 100, 50);
  Write("Fair.atlas", R"({"Pages": ["Fair-0.png"], "Sprites": {
    "Night/Moon": {"Page": 0, "At": [20, 10, 30, 20], "Size": [45, 30], "Border": [1, 2, 3, 4],
                   "Opaque": [2, 2, 5, 6]}}})");
  Shared<Sprite> moon = resources_.Load<Sprite>("Fair/Night/Moon");
  ASSERT_TRUE(moon);
  // The table counts pixels, the sprite fractions of the page: 20 / 100, 10 / 50, 30 / 100 and 20
  // / 50.
  EXPECT_EQ(moon->uv, (Rectangle{0.2f, 0.2f, 0.3f, 0.4f}));
  EXPECT_EQ(moon->size, Vector2(45, 30));
  EXPECT_EQ(moon->border, (Border{1, 2, 3, 4}));
  EXPECT_EQ(moon->opaque, (Border{2, 2, 5, 6}));

  EXPECT_FALSE(resources_.Load<Sprite>("Fair/Sun"));
  // An image outside any table is a sprite of its own, as large as the image. Its size is known at
  // once, while the pixels arrive later from the worker.
  Shared<Sprite> whole = resources_.Load<Sprite>("Fair-0");
  ASSERT_TRUE(whole);
  EXPECT_EQ(whole->size, Vector2(100, 50));
  EXPECT_TRUE(HappensSoon([&] { return whole->texture->IsReady(); }));
}

TEST_F(DrawResources, RefusesTablesThatDontFitTheirPages) {
  WritePage("Page.png", 10, 10);
  // A page that doesn't exist, a sprite that ends at 6 + 5 = 11 on a page 10 wide, a negative
  // place and an empty width.
  for (const char* row : {R"({"Page": 1, "At": [0, 0, 5, 5]})", R"({"Page": 0, "At": [6, 0, 5, 5]})",
                          R"({"Page": 0, "At": [-1, 0, 5, 5]})", R"({"Page": 0, "At": [0, 0, 0, 5]})"}) {
    // Doubled braces are fmt's way to write single ones; the row goes into the remaining pair.
    Json table = Json::Parse(fmt::format(R"({{"Pages": ["Page.png"], "Sprites": {{"Fox": {}}}}})", row));
    auto read = [this](const std::string& page) { return *ReadFile(folder_ / page); };
    EXPECT_THROW(Atlas(table, read, textures_), JsonError) << row;
  }
}

TEST_F(DrawResources, ReadsMaterials) {
  Write("Glint.material", R"({"Shader": "Sweep", "Blend": "Additive", "_Brightness": 0.5, "_TintColor": "#FF0000FF"})");
  Shared<Material> glint = resources_.Load<Material>("Glint");
  ASSERT_TRUE(glint);
  EXPECT_EQ(*glint->Get<float>("_Brightness"), 0.5f);
  EXPECT_EQ(*glint->Get<Color>("_TintColor"), (Color{1, 0, 0, 1}));
  // Names neither a shader nor a blend. Loading then gives nothing instead of throwing.
  Write("Wrong.material", R"({"_Brightness": 0.5})");
  EXPECT_FALSE(resources_.Load<Material>("Wrong"));
}

/// A head that claims a size, with nothing behind it.
std::string PngHead(uint32_t width, uint32_t height) {
  // The length is given because the text contains zeros, at which it would otherwise end.
  std::string head("\x89PNG\r\n\x1A\n\0\0\0\rIHDR", 16);
  for (uint32_t size : {width, height}) {
    // Highest byte first, as PNG wants it: 640 becomes 0, 0, 2, 128.
    for (int shift : {24, 16, 8, 0}) head += static_cast<char>(size >> shift);
  }
  return head + std::string("\x08\x06\0\0\0\0\0\0\0", 9);
}

TEST_F(DrawResources, LooksAtImagesBeforeDecodingThem) {
  EXPECT_EQ(ReadImageSize(PngHead(640, 480)), (ImageSize{640, 480}));
  const std::string webp("RIFF\0\0\0\0WEBPVP8L\0\0\0\0\x2F\x7F\xC2\x77\0", 25);
  EXPECT_EQ(ReadImageSize(webp), (ImageSize{640, 480}));
  // A marker without a length: whoever reads one finds the small frame, and a decoder the large one before it.
  const std::string hidden("\xFF\xD8\xFF\xD0\xFF\xC0\0\x11\x08\xFF\xFF\xFF\xFF", 13);
  // Sizes that are too large or zero, files that are empty, cut off or of another kind, and a WebP
  // head that lacks its last byte.
  for (const std::string& file :
       {PngHead(100'000, 100'000), PngHead(0, 5), PngHead(0xFFFFFFFF, 5), std::string(), std::string("GIF89a"),
        std::string("\xFF\xD8\xFF\xE0\0\0", 6), hidden, webp.substr(0, 24)}) {
    EXPECT_THROW(ReadImageSize(file), ImageError) << file.size();
  }
  // An optional chunk where the file ends: the decoder would wait for the next one.
  const std::string cut = EncodePng(Image(3, 2)).substr(0, 33) + std::string("\0\0\0\3tEXta\0b\0\0\0\0", 15);
  EXPECT_THROW(DecodeImage(cut), ImageError);
  // The constructor doesn't throw for a bad image. The worker finds out while decoding, and the
  // texture then reports it through HasFailed.
  Texture broken(PngHead(64, 64), workers_);
  EXPECT_TRUE(HappensSoon([&] { return broken.HasFailed(); }));
  EXPECT_FALSE(broken.IsReady());
}

TEST_F(DrawResources, LoadsTheSameFileOnce) {
  WritePage("Page.png", 10, 10);
  WritePage("Other.png", 12, 10);
  // Load gets the file's contents and not its name, so equal contents are what leads to the same
  // texture.
  const auto load = [this](const char* name) { return textures_.Load(*ReadFile(folder_ / name)); };
  const Shared<Texture> page = load("Page.png");
  EXPECT_EQ(load("Page.png"), page);
  EXPECT_NE(load("Other.png"), page);
}

TEST_F(DrawResources, TakesAFilesPixelsAsTheyAre) {
  Image image(3, 2);
  // Each fourth byte is alpha and stays full; the others reach at most 22 * 10 = 220 and fit into
  // a byte. Distinct values would reveal swapped channels or rows.
  for (int i = 0; i < 24; ++i) image.Bytes()[i] = static_cast<uint8_t>(i % 4 == 3 ? 255 : i * 10);
  SavePng(image, (folder_ / "Three.png").string());
  Image read = DecodeImage(*ReadFile(folder_ / "Three.png"));
  EXPECT_TRUE(std::ranges::equal(read.Bytes(), image.Bytes()));
}

}  // namespace
}  // namespace velkor
