#pragma once

#include "base/async/task.h"
#include "engine/draw/texture.h"
#include "engine/forward.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// Throws `ImageError` unless an image that isn't the game's own is a PNG or JPEG, and no larger than
/// `limits::kWebImagePixels`.
void CheckWebImage(std::string_view file);

/// Makes textures of files: decodes them on worker threads, and gives them to the graphics before they are drawn.
class TextureLoader {
 public:
  /// Where nothing is drawn, images need not be decoded before somebody asks for them.
  explicit TextureLoader(Workers& workers, bool decodesAtOnce = true)
      : workers_(workers), decodesAtOnce_(decodesAtOnce) {}

  /// Its size is known at once; throws `ImageError` when the header of the file is wrong already. The same file, such
  /// as an atlas page that the program and a bundle have, gives the same texture for as long as somebody uses it.
  Shared<Texture> Load(std::string file);
  /// One that isn't the game's own, see `CheckWebImage`.
  Shared<Texture> LoadWebImage(std::string file);
  /// Once a frame: hands over one that has been decoded. A large page takes several milliseconds, so a screen that
  /// shows many new ones would falter.
  void HandOver(Graphics& graphics);
  /// Whether some have not been handed over yet.
  bool IsBusy() const { return std::ranges::any_of(textures_, &Loaded::isWaiting); }
  /// Ends when all have been. Await it before you show something new, so that it doesn't appear without its images. Bad
  /// images and long downloads hold it up for a second at most, and without a window there is nothing to wait for.
  Task<> CoWaitUntilReady() const;
  /// For tests without a window: how long each such wait takes.
  void SimulateDecoding(std::function<double()> seconds) { simulatedSeconds_ = std::move(seconds); }

 private:
  struct Loaded {
    Shared<Texture> texture;
    size_t size, hash;  // of the file
    bool isWaiting = true;
  };
  void FreeUnused();

  Workers& workers_;
  const bool decodesAtOnce_;
  std::vector<Loaded> textures_;
  std::function<double()> simulatedSeconds_;
};

}  // namespace velkor
