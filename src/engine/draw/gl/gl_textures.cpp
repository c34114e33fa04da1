#include "engine/draw/gl/gl_textures.h"

#include <GLES3/gl3.h>

#include <cmath>

namespace velkor {
namespace {

Shared<Texture> MakeTexture(int width, auto&& opacityAt) {
  Image image(width, 1);
  for (int x = 0; x < width; ++x) std::fill_n(image.At(x, 0), 4, opacityAt(x));
  return Shared(new Texture(std::move(image)));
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
};

GlTextures::GlTextures()
    : gone_(new Gone),
      white_(MakeTexture(1, [](int) { return uint8_t{255}; })),
      invisible_(MakeTexture(1, [](int) { return uint8_t{0}; })),
      light_(MakeTexture(64, [](int x) {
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
  if (auto change = texture->TakeChange()) HandOver(*texture, *change);
  if (!texture->copy_) return Get(invisible_.Get());
  return static_cast<GlCopy&>(*texture->copy_).id;
}

void GlTextures::HandOver(Texture& texture, const Texture::Change& change) {
  ++changes_;
  bool isCoverage = texture.IsCoverage();
  unsigned format = isCoverage ? GL_RED : GL_RGBA;
  glActiveTexture(GL_TEXTURE0);
  if (!texture.copy_) {
    unsigned id = 0;
    glGenTextures(1, &id);
    texture.copy_ = std::make_unique<GlCopy>(id, gone_);
    glBindTexture(GL_TEXTURE_2D, id);
    for (auto [name, value] :
         {std::pair(GL_TEXTURE_MIN_FILTER, GL_LINEAR), std::pair(GL_TEXTURE_MAG_FILTER, GL_LINEAR),
          std::pair(GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE), std::pair(GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE)}) {
      glTexParameteri(GL_TEXTURE_2D, name, value);
    }
    if (isCoverage) {
      for (int channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
      }
    }
    glTexStorage2D(GL_TEXTURE_2D, 1, isCoverage ? GL_R8 : GL_RGBA8, texture.Width(), texture.Height());
  } else {
    glBindTexture(GL_TEXTURE_2D, static_cast<GlCopy&>(*texture.copy_).id);
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.Width());
  glTexSubImage2D(GL_TEXTURE_2D, 0, change.x, change.y, change.width, change.height, format, GL_UNSIGNED_BYTE,
                  change.pixels);
}

}  // namespace velkor
