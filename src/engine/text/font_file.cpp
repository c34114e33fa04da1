/*
 * Measures letters with HarfBuzz and draws them with FreeType, both from the same mapped font
 * file. The constructor opens only the HarfBuzz side and works out the heights of lines and
 * capitals; the first Draw opens FreeType. Measures are scaled by the file's units per em, so
 * callers multiply them by a size, while Draw works in pixels. Calls fill the kerning table and
 * reuse one shaping buffer, one face and one brush, so calls on the same object must not overlap.
 */
#include "engine/text/font_file.h"

#include "engine/text/outline_brush.h"

#include <fmt/format.h>
#include <ft2build.h>
#include <hb-ot.h>

#include <cmath>
#include <limits>
#include <stdexcept>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace velkor {
namespace {

// Marks a pair that hasn't been measured yet. A measured kerning is finite and often 0, so 0
// couldn't serve.
constexpr float kUnknown = std::numeric_limits<float>::infinity();
constexpr char32_t kFirstAscii = 0x21, kAsciiLetters = 0x7F - kFirstAscii;

/// FreeType counts in 64ths.
FT_Pos To64ths(float value) { return std::lround(value * 64); }

template <auto Destroy>
struct Deleter {
  void operator()(auto* object) const { Destroy(object); }
};
template <class T, auto Destroy>
using Handle = std::unique_ptr<T, Deleter<Destroy>>;

}  // namespace

// Members are destroyed from the last to the first, and the order matters: the face has to go
// before its FreeType library, and both before the mapped file, since FreeType doesn't copy the
// bytes of a memory face.
struct FontFile::Libraries {
  Handle<hb_blob_t, hb_blob_destroy> file;  // mapped, and shared by both libraries
  Handle<hb_font_t, hb_font_destroy> measures;
  Handle<hb_buffer_t, hb_buffer_destroy> pair{hb_buffer_create()};
  float scale = 1;  // from the file's units to size 1
  int faceIndex = 0;
  // Opened when the first letter is drawn.
  Handle<std::remove_pointer_t<FT_Library>, FT_Done_FreeType> freeType;
  Handle<std::remove_pointer_t<FT_Face>, FT_Done_Face> face;
  OutlineBrush brush;

  // The face is set last, so after a failure the next call tries again from the start.
  void Open() {
    if (face) return;
    FT_Library library = nullptr;
    FT_Face newFace = nullptr;
    unsigned size = 0;
    const char* data = hb_blob_get_data(file.get(), &size);
    int error = FT_Init_FreeType(&library);
    freeType.reset(library);
    if (!error) error = FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(data), size, faceIndex, &newFace);
    if (error) throw std::runtime_error(fmt::format("FreeType can't draw this font (error {})", error));
    face.reset(newFace);
  }
};

FontFile::FontFile(const std::string& path, int face) : libraries_(new Libraries) {
  static uint32_t lastId = 0;
  // Ids count up from 1 and aren't given back, so glyphs that the atlas keeps under an old id
  // can't be taken for those of a later file.
  id_ = ++lastId;
  libraries_->faceIndex = face;
  libraries_->file.reset(hb_blob_create_from_file_or_fail(path.c_str()));
  if (!libraries_->file) throw std::runtime_error("The font file " + path + " can't be read.");
  const Handle<hb_face_t, hb_face_destroy> shapes(hb_face_create(libraries_->file.get(), static_cast<unsigned>(face)));
  // HarfBuzz gives an empty face, not null, for data that it can't read, so the number of glyphs
  // tells.
  if (hb_face_get_glyph_count(shapes.get()) == 0) throw std::runtime_error(path + " is no font file.");
  libraries_->measures.reset(hb_font_create(shapes.get()));
  libraries_->scale = 1 / static_cast<float>(hb_face_get_upem(shapes.get()));

  hb_font_extents_t line{};
  hb_font_get_h_extents(libraries_->measures.get(), &line);
  // The descender is negative below the line, so subtracting it adds: 900, -300 and no gap at 1000
  // units per em give 1.2.
  lineHeight_ = static_cast<float>(line.ascender - line.descender + line.line_gap) * libraries_->scale;
  hb_codepoint_t capital = 0;
  hb_glyph_extents_t extents{};
  const bool hasCapital = hb_font_get_nominal_glyph(libraries_->measures.get(), 'H', &capital) &&
                          hb_font_get_glyph_extents(libraries_->measures.get(), capital, &extents);
  capitalHeight_ = hasCapital ? static_cast<float>(extents.y_bearing) * libraries_->scale : 0.7f;
}

FontFile::~FontFile() = default;

std::optional<FontFile::Measure> FontFile::Find(char32_t letter) const {
  hb_codepoint_t glyph = 0;
  hb_font_t* font = libraries_->measures.get();
  if (!hb_font_get_nominal_glyph(font, letter, &glyph)) return {};
  return Measure{glyph, static_cast<float>(hb_font_get_glyph_h_advance(font, glyph)) * libraries_->scale};
}

FontFile::Measure FontFile::Missing() const {
  return {0, static_cast<float>(hb_font_get_glyph_h_advance(libraries_->measures.get(), 0)) * libraries_->scale};
}

// Only the 94 letters from '!' to '~' have a place in the table. Smaller ones, such as the space,
// wrap round to huge unsigned numbers, so one comparison refuses both ends.
float FontFile::Kerning(char32_t first, char32_t second) {
  // Other letters are seldom kerned, and there are many of them.
  if (first - kFirstAscii >= kAsciiLetters || second - kFirstAscii >= kAsciiLetters) return 0;
  if (kerning_.empty()) kerning_.resize(static_cast<size_t>(kAsciiLetters) * kAsciiLetters, kUnknown);
  // The first letter picks the row: 'A' and 'V' are at (65 - 33) * 94 + 86 - 33 = 3061.
  float& kerning = kerning_[(first - kFirstAscii) * kAsciiLetters + second - kFirstAscii];
  if (kerning == kUnknown) kerning = FindKerning(first, second);
  return kerning;
}

// Kerning is what shaping changes in the first letter's advance: 520 instead of 600 at 1000 units
// per em gives -0.08.
float FontFile::FindKerning(char32_t first, char32_t second) const {
  hb_buffer_t* buffer = libraries_->pair.get();
  hb_buffer_clear_contents(buffer);
  const std::array<uint32_t, 2> letters{first, second};
  hb_buffer_add_utf32(buffer, letters.data(), 2, 0, 2);
  hb_buffer_guess_segment_properties(buffer);
  // One shape for each letter, so that texts can appear letter by letter.
  std::array<hb_feature_t, 3> features{};
  for (size_t i = 0; i < features.size(); ++i) {
    features[i] = {HB_TAG_NONE, 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    features[i].tag = std::array{HB_TAG('l', 'i', 'g', 'a'), HB_TAG('c', 'l', 'i', 'g'), HB_TAG('c', 'a', 'l', 't')}[i];
  }
  hb_font_t* font = libraries_->measures.get();
  hb_shape(font, buffer, features.data(), features.size());
  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  if (count != 2) return 0;
  const int kerning = places[0].x_advance - hb_font_get_glyph_h_advance(font, glyphs[0].codepoint);
  return static_cast<float>(kerning) * libraries_->scale;
}

GlyphImage FontFile::Draw(uint32_t glyph, const GlyphLook& look) {
  libraries_->Open();
  FT_Face face = libraries_->face.get();
  FT_Set_Char_Size(face, 0, To64ths(look.size), 72, 72);
  if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
  // At 60 pixels this adds 2. It has to come before rendering, while the letter is still an
  // outline.
  if (look.isBold) FT_Outline_Embolden(&face->glyph->outline, To64ths(look.size * kBoldWidth));
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  GlyphImage image{face->glyph->bitmap_left,
                   face->glyph->bitmap_top,
                   static_cast<int>(bitmap.width),
                   static_cast<int>(bitmap.rows),
                   {}};
  image.coverage.reserve(static_cast<size_t>(bitmap.width) * bitmap.rows);
  for (unsigned row = 0; row < bitmap.rows; ++row) {
    // Rows may be padded, so the pitch, not the width, leads from one to the next.
    const uint8_t* pixels = bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch;
    image.coverage.insert(image.coverage.end(), pixels, pixels + bitmap.width);
  }
  return look.outline > 0 && !image.coverage.empty() ? libraries_->brush.Grow(image, look.outline) : image;
}

}  // namespace velkor
