/*
 * Keeps OpenGL's copies of textures up to date. `HandOver` takes a texture's change, makes the
 * copy if there is none and uploads some rows: for `Get` all that are left, for `Prepare` a
 * limited share ahead of time. A copy belongs to its texture; when it ends, it only leaves its id
 * in the shared `Gone`, and `Sweep` deletes those ids, for which the context must be current.
 */
#include "engine/draw/gl/gl_textures.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace velkor {
namespace {

Shared<Texture> MakeTexture(int width, auto&& opacityAt) {
  Image image(width, 1);
  // All four bytes get the same value, which is white already multiplied by that opacity.
  for (int x = 0; x < width; ++x) std::fill_n(image.At(x, 0), 4, opacityAt(x));
  return Shared(new Texture(std::move(image)));
}

void SwapRedAndBlue(uint8_t* pixel, size_t count) {
  for (const uint8_t* end = pixel + count * 4; pixel != end; pixel += 4) std::swap(pixel[0], pixel[2]);
}

}  // namespace

/// Textures may end at any time, OpenGL's copies only while it is there.
struct GlTextures::Gone : RefCounted {
  std::vector<unsigned> ids;
};

struct GlTextures::GlCopy : Texture::Copy {
  GlCopy(unsigned id, Shared<Gone> gone) : id(id), gone(std::move(gone)) {}
  ~GlCopy() override { gone->ids.push_back(id); }
  unsigned id;
  Shared<Gone> gone;
  Texture::Change change{};  // the part that isn't handed over yet
};

GlTextures::GlTextures(bool isSoftware)
    : isSoftware_(isSoftware),
      gone_(new Gone),
      white_(MakeTexture(1, [](int) { return uint8_t{255}; })),
      invisible_(MakeTexture(1, [](int) { return uint8_t{0}; })),
      light_(MakeTexture(64, [](int x) {
        // Falls from the middle to nothing 16 columns away, with a smooth curve at both ends.
        // Columns below 16 and from 48 on are 0, so clamping at the texture's border spreads no
        // light beyond the band.
        float height = std::max(0.0f, 1 - std::abs(static_cast<float>(x) - 31.5f) / 16);
        return static_cast<uint8_t>(height * height * (3 - 2 * height) * 255);
      })) {}

GlTextures::~GlTextures() = default;

void GlTextures::Sweep() {
  if (gone_->ids.empty()) return;
  glDeleteTextures(static_cast<int>(gone_->ids.size()), gone_->ids.data());
  gone_->ids.clear();
}

unsigned GlTextures::Get(Texture* texture) {
  if (!texture) texture = white_.Get();
  HandOver(*texture, texture->Height());
  // A texture without a copy has handed over no pixels yet and is drawn as nothing.
  if (!texture->copy_) return Get(invisible_.Get());
  return static_cast<GlCopy&>(*texture->copy_).id;
}

bool GlTextures::Prepare(Texture& texture) {
  constexpr int kPixels = 1 << 20;
  // About a million pixels a call: 512 rows at a width of 2048. At least one row, so that even the
  // widest texture gets done.
  return HandOver(texture, std::max(kPixels / texture.Width(), 1));
}

bool GlTextures::HandOver(Texture& texture, int rows) {
  if (auto change = texture.TakeChange()) MakeCopy(texture).change = std::move(*change);
  auto* copy = static_cast<GlCopy*>(texture.copy_.get());
  if (!copy || copy->change.height == 0) return true;
  Texture::Change& change = copy->change;
  rows = std::min(rows, change.height);
  glActiveTexture(GL_TEXTURE0);
  // This displaces what was bound to unit 0, so a caller has to bind its textures after `Get`, not
  // before.
  glBindTexture(GL_TEXTURE_2D, copy->id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  // The pixels lie in rows as wide as the whole texture, even where the change is narrower.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.Width());
  int format = texture.IsCoverage() ? GL_RED : GL_RGBA;
  if (isSoftware_ && !texture.IsCoverage()) {
    format = kBgra;
    // Swaps in place, so each row may pass here only once; moving `change.y` on below sees to
    // that.
    SwapRedAndBlue(change.image.At(0, change.y), static_cast<size_t>(rows) * texture.Width());
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, change.x, change.y, change.width, rows, format, GL_UNSIGNED_BYTE, change.pixels);
  change.y += rows;
  change.height -= rows;
  change.pixels += static_cast<size_t>(rows) * texture.Width() * (texture.IsCoverage() ? 1 : 4);
  // The rest stays in the copy, and the next call goes on from there.
  if (change.height > 0) return false;
  change = {};
  ++changes_;
  return true;
}

GlTextures::GlCopy& GlTextures::MakeCopy(Texture& texture) {
  if (texture.copy_) return static_cast<GlCopy&>(*texture.copy_);
  const bool isCoverage = texture.IsCoverage();
  glActiveTexture(GL_TEXTURE0);
  unsigned id = 0;
  glGenTextures(1, &id);
  texture.copy_ = std::make_unique<GlCopy>(id, gone_);
  glBindTexture(GL_TEXTURE_2D, id);
  // The usual filter for shrinking wants smaller levels, and there is only one.
  for (auto [name, value] :
       {std::pair(GL_TEXTURE_MIN_FILTER, GL_LINEAR), std::pair(GL_TEXTURE_MAG_FILTER, GL_LINEAR),
        std::pair(GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE), std::pair(GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE)}) {
    glTexParameteri(GL_TEXTURE_2D, name, value);
  }
  if (isCoverage) {
    for (int channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
      // The single channel is read as all four, which gives white multiplied by the coverage, so
      // the same shaders serve both kinds.
      glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    }
  }
  if (isSoftware_ && !isCoverage) {
    glTexImage2D(GL_TEXTURE_2D, 0, kBgra, texture.Width(), texture.Height(), 0, kBgra, GL_UNSIGNED_BYTE, nullptr);
  } else {
    glTexStorage2D(GL_TEXTURE_2D, 1, isCoverage ? GL_R8 : GL_RGBA8, texture.Width(), texture.Height());
  }
  return static_cast<GlCopy&>(*texture.copy_);
}

}  // namespace velkor
