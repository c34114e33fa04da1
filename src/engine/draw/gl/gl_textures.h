#pragma once

#include "engine/draw/texture.h"

#include <cstdint>

namespace velkor {

/// The textures' copies in OpenGL.
class GlTextures {
 public:
  GlTextures();
  ~GlTextures();

  /// The number OpenGL knows it by, after handing over what has changed. Null or unready ones are white or invisible.
  unsigned Get(Texture* texture);
  /// A soft upright band, for the sweep of light.
  unsigned Light() { return Get(light_.Get()); }
  /// How often pixels were handed over.
  uint64_t Changes() const { return changes_; }
  /// Deletes the copies of textures that are gone.
  void Sweep();

 private:
  struct Gone;
  struct GlCopy;
  void HandOver(Texture& texture, const Texture::Change& change);

  uint64_t changes_ = 0;
  Shared<Gone> gone_;
  Shared<Texture> white_, invisible_, light_;
};

}  // namespace velkor
