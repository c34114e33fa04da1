/*
 * A Graphics that draws nothing: it keeps only a screen size, ignores draw lists and pace, and
 * reports each texture as prepared.
 */
#include "engine/draw/draw_list.h"
#include "engine/draw/graphics.h"

namespace velkor {
namespace {

class NullGraphics final : public Graphics {
 public:
  explicit NullGraphics(Screen screen) : screen_(screen) {}

  Screen GetScreen() const override { return screen_; }
  int TexturesPerCall() const override { return DrawList::kMostTextures; }
  void Draw(const DrawList&) override {}
  void SetPace(Pace) override {}
  bool Prepare(Texture&) override { return true; }
  Image Capture() override {
    Image image(screen_.width, screen_.height);
    // Every byte is set, so a capture depends on nothing but the screen's size.
    std::ranges::fill(image.Bytes(), 0);
    return image;
  }
  void Present() override {}

 private:
  Screen screen_;
};

}  // namespace

std::unique_ptr<Graphics> MakeNullGraphics(Screen screen) { return std::make_unique<NullGraphics>(screen); }

}  // namespace velkor
