#pragma once

#include "base/async/subscription.h"
#include "engine/draw/texture.h"
#include "engine/forward.h"
#include "engine/math.h"
#include "engine/text/font.h"

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

namespace velkor {

/// A letter as it has been drawn, with a clear edge around it.
struct DrawnGlyph {
  Texture* page = nullptr;  // none: there is nothing to see
  Rectangle uv;
  Rectangle pixels;  // seen from the letter's place on the line, y up
};

/// Draws letters when they are first needed, and keeps them in textures: `scene.System<GlyphAtlas>()`.
class GlyphAtlas {
 public:
  explicit GlyphAtlas(Scene& scene);

  /// It stays where it is at least to the end of the frame, and as long as somebody holds its page.
  const DrawnGlyph& Get(const Glyph& glyph, const GlyphLook& look);

 private:
  struct Key {
    uint32_t file, glyph;
    GlyphLook look;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const;
  };
  struct Shelf {
    int y, height, right;
  };
  struct Page {
    Shared<Texture> texture;
    std::vector<Shelf> shelves;
  };
  struct Place {
    Texture* page;
    int x, y;
  };

  Place FindRoom(int width, int height);
  void FreePages();

  std::unordered_map<Key, DrawnGlyph, Hash> glyphs_;
  std::vector<Page> pages_;
  Subscription frames_;
};

}  // namespace velkor
