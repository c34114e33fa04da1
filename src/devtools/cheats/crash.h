#pragma once

#include "base/async/task.h"
#include "engine/draw/texture.h"

#include <vector>

namespace velkor::devtools {

/// Shows how the program behaves when things go wrong.
class Crash {
 public:
  [[noreturn]] static void ThrowException();
  /// Throws in the next frame.
  static Task<> CoThrowException();
  /// Keeps another texture of 4 MB.
  void ThrowMemException();
  /// Blocks the main thread for that long, as a hang would.
  static void InfiniteLoop(int seconds);

 private:
  std::vector<Shared<Texture>> textures_;
};

}  // namespace velkor::devtools
