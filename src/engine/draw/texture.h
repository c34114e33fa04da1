#pragma once

#include "base/ref_counted.h"
#include "engine/draw/image.h"
#include "engine/forward.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace velkor {

/// An image on the GPU. It can be made before there is a window: the graphics take its pixels when they first need
/// them.
class Texture final : public RefCounted {
 public:
  explicit Texture(Image image);
  /// Decodes an image file on a worker thread, from the first time that somebody asks whether it is ready; its
  /// size is known at once. Throws `ImageError` when the head of the file is wrong already.
  Texture(std::string file, Workers& workers);
  /// Empty, with one byte a pixel: white of that opacity. For letters, written in one by one.
  static Shared<Texture> ForCoverage(int width, int height);
  ~Texture() override;

  int Width() const { return size_.width; }
  int Height() const { return size_.height; }
  bool IsCoverage() const { return !coverage_.empty(); }
  /// Whether it can be drawn. Until then it shows nothing.
  bool IsReady();
  /// The same without starting to decode: where there is no window, every texture counts as ready.
  bool IsReadyOrUnused();
  /// The file turned out to be broken: it will never be ready.
  bool HasFailed();
  /// Replaces a part of a coverage texture; rows from the top, without gaps.
  void WriteCoverage(int x, int y, int width, int height, std::span<const uint8_t> pixels);

  /// The graphics' own copy, which ends with the texture.
  struct Copy {
    virtual ~Copy() = default;
  };
  /// The pixels that have changed since the last call.
  struct Change {
    int x = 0, y = 0, width = 0, height = 0;
    const uint8_t* pixels = nullptr;  // of the first one; rows are as long as the texture is wide
    Image image;                      // keeps them where the texture doesn't need them any more
  };

 private:
  friend class GlTextures;  // takes the changes and keeps the copy
  struct Decoding;
  explicit Texture(ImageSize size);
  void Decode();
  std::optional<Change> TakeChange();

  ImageSize size_;
  std::shared_ptr<Decoding> decoding_;  // until its pixels have been uploaded
  bool hasFailed_ = false;
  Image image_;  // until the graphics have it
  std::vector<uint8_t> coverage_;
  int left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;  // the changed part
  std::unique_ptr<Copy> copy_;
};

}  // namespace velkor
