#pragma once

#include "engine/draw/texture.h"

#include <cstdint>

namespace velkor {

inline constexpr int kBgra = 0x80E1;  // GL_BGRA_EXT

/// The textures' copies in OpenGL.
class GlTextures {
 public:
  /// Software drawing reads textures several times faster in the window's order of colours.
  explicit GlTextures(bool isSoftware);
  ~GlTextures();

  /// The number OpenGL knows it by, after handing over what has changed. Null or unready ones are white or invisible.
  unsigned Get(Texture* texture);
  /// Hands over some rows of a texture that is needed soon, so that a large one doesn't hold up a frame. Returns
  /// whether that was all.
  bool Prepare(Texture& texture);
  /// A soft upright band, for the sweep of light.
  unsigned Light() { return Get(light_.Get()); }
  /// How often pixels were handed over.
  uint64_t Changes() const { return changes_; }
  /// Deletes the copies of textures that are gone.
  void Sweep();

 private:
  struct Gone;
  struct GlCopy;
  GlCopy& MakeCopy(Texture& texture);
  /// At most so many rows. Returns whether nothing is left.
  bool HandOver(Texture& texture, int rows);

  const bool isSoftware_;
  uint64_t changes_ = 0;
  Shared<Gone> gone_;
  Shared<Texture> white_, invisible_, light_;
};

}  // namespace velkor
