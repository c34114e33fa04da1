/*
 * Packs drawn letters into square textures and finds them again by file, glyph and look. Get draws
 * a letter at the first request and puts it where FindRoom has found space; later requests get the
 * kept entry. FreePages, called at the Free step of a frame, drops pages together with their
 * entries, so whoever keeps a uv must also hold the page.
 */
#include "engine/text/glyph_atlas.h"

#include "engine/scene/scene.h"

#include <algorithm>
#include <bit>

namespace velkor {
namespace {

constexpr int kPageSide = 1024;
constexpr size_t kPagesToKeep = 4;

}  // namespace

GlyphAtlas::GlyphAtlas(Scene& scene)
    : frames_(scene.Frames().At(FrameStep::Free).AddListener([this] { FreePages(); })) {}

// The bold flag shares a bit with the outline's width. That costs at most a collision, since keys
// are compared in full.
size_t GlyphAtlas::Hash::operator()(const Key& key) const {
  uint64_t hash = static_cast<uint64_t>(key.file) << 32 | key.glyph;
  const uint64_t look = static_cast<uint64_t>(std::bit_cast<uint32_t>(key.look.size)) << 32 |
                        std::bit_cast<uint32_t>(key.look.outline) | (key.look.isBold ? 1 : 0);
  hash = (hash ^ look * 0x9E3779B97F4A7C15) * 0xD6E8FEB86659FD93;
  return hash ^ hash >> 32;
}

// The glyph must have a file. Empty letters and those too large for a page keep an entry without a
// page, so they aren't drawn again at each request.
const DrawnGlyph& GlyphAtlas::Get(const Glyph& glyph, const GlyphLook& look) {
  const auto [found, isNew] = glyphs_.try_emplace({glyph.file->Id(), glyph.index, look});
  DrawnGlyph& drawn = found->second;
  if (!isNew) return drawn;
  const GlyphImage image = glyph.file->Draw(glyph.index, look);
  const int width = image.width + 2, height = image.height + 2;
  if (image.coverage.empty() || width > kPageSide || height > kPageSide) return drawn;

  const Place place = FindRoom(width, height);
  place.page->WriteCoverage(place.x + 1, place.y + 1, image.width, image.height, image.coverage);
  const auto toUv = [](int pixels) { return static_cast<float>(pixels) / kPageSide; };
  drawn.page = place.page;
  drawn.uv = {toUv(place.x), toUv(place.y), toUv(width), toUv(height)};
  // The lower left corner, with the clear edge: an image with top 20 and height 25 begins at -6
  // and ends at 21.
  drawn.pixels = {static_cast<float>(image.left - 1), static_cast<float>(image.top - image.height - 1),
                  static_cast<float>(width), static_cast<float>(height)};
  return drawn;
}

/// Glyphs are packed in rows of about their height.
GlyphAtlas::Place GlyphAtlas::FindRoom(int width, int height) {
  for (Page& page : pages_) {
    for (Shelf& shelf : page.shelves) {
      // A shelf 40 high takes heights from 30 to 40, so a letter leaves at most a quarter of it
      // empty.
      if (height > shelf.height || height * 4 < shelf.height * 3 || shelf.right + width > kPageSide) continue;
      shelf.right += width;
      return {page.texture.Get(), shelf.right - width, shelf.y};
    }
    const int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
    if (top + height > kPageSide) continue;
    page.shelves.push_back({top, height, width});
    return {page.texture.Get(), 0, top};
  }
  pages_.push_back({Texture::ForCoverage(kPageSide, kPageSide), {{0, height, width}}});
  return {pages_.back().texture.Get(), 0, 0};
}

/// Drops the pages that no text on the screen uses, once there are many.
void GlyphAtlas::FreePages() {
  if (pages_.size() <= kPagesToKeep) return;
  std::erase_if(pages_, [this](const Page& page) {
    if (!page.texture.IsOnlyOne()) return false;
    // These entries point to the page without holding it, so they have to go with it.
    std::erase_if(glyphs_, [&page](const auto& entry) { return entry.second.page == page.texture.Get(); });
    return true;
  });
}

}  // namespace velkor
