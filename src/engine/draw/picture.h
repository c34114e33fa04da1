#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velkor {

/// Bytes that aren't a PNG or JPEG picture, or one that is too large.
class PictureError : public std::runtime_error {
  using runtime_error::runtime_error;
};

struct PictureSize {
  int width = 0, height = 0;
  bool operator==(const PictureSize&) const = default;
};

/// Pixels in memory, rows from the top. Four bytes each: red, green, blue, alpha, the colours multiplied by alpha.
class Picture {
 public:
  Picture() = default;
  /// With undefined pixels.
  Picture(int width, int height);
  Picture Copy() const;

  int Width() const { return size_.width; }
  int Height() const { return size_.height; }
  PictureSize Size() const { return size_; }
  uint8_t* At(int x, int y) { return pixels_.get() + Offset(x, y); }
  const uint8_t* At(int x, int y) const { return pixels_.get() + Offset(x, y); }
  std::span<uint8_t> Bytes() { return {pixels_.get(), Offset(0, size_.height)}; }
  std::span<const uint8_t> Bytes() const { return {pixels_.get(), Offset(0, size_.height)}; }

 private:
  size_t Offset(int x, int y) const { return (static_cast<size_t>(y) * size_.width + x) * 4; }

  PictureSize size_;
  std::unique_ptr<uint8_t[]> pixels_;
};

/// The side that every phone can draw.
inline constexpr int kLargestPictureSide = 4096;

/// What the head of a PNG or JPEG file says. Nothing is decoded. Throws when it is neither or has a side too long.
PictureSize ReadPictureSize(std::string_view file, int largestSide = kLargestPictureSide);
/// Decodes PNG or JPEG; the size is checked first. Safe on any thread.
Picture DecodePicture(std::string_view file, int largestSide = kLargestPictureSide);
std::string EncodePng(const Picture& picture);
void SavePng(const Picture& picture, const std::string& path);

}  // namespace velkor
