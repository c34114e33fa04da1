#pragma once

#include "engine/draw/draw_list.h"

#include <array>
#include <cstddef>
#include <optional>

namespace velkor {

/// A compiled shader and the places of its values; -1 where it has no such value.
struct GlProgram {
  unsigned id = 0;
  int worldToClip = -1, amount = -1, hue = -1, tint = -1, lightU = -1, lightV = -1;
};

/// The built-in shaders, compiled when they are first drawn with, or before.
class GlShaders {
 public:
  /// With `isWhite`, for vertices that all are: software drawing is faster without their colours.
  const GlProgram& Get(Shader shader, bool usesOneTexture, bool isWhite);
  /// Compiles one that is still missing. Called every frame, it spares later ones the wait.
  void CompileNext();

 private:
  static constexpr size_t kShaders = 4;
  std::array<std::optional<GlProgram>, kShaders + 2> programs_;  // the last: plain with several textures, and white
};

}  // namespace velkor
