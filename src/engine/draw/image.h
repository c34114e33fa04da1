#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velkor {

/// Bytes that aren't a PNG, JPEG or lossless WebP image, or one that is too large.
class ImageError : public std::runtime_error {
  using runtime_error::runtime_error;
};

struct ImageSize {
  int width = 0, height = 0;
  bool operator==(const ImageSize&) const = default;
};

/// Pixels in memory, rows from the top. Four bytes each: red, green, blue, alpha, the colours multiplied by alpha.
class Image {
 public:
  Image() = default;
  /// With undefined pixels.
  Image(int width, int height);
  Image Copy() const;

  int Width() const { return size_.width; }
  int Height() const { return size_.height; }
  ImageSize Size() const { return size_; }
  uint8_t* At(int x, int y) { return pixels_.get() + Offset(x, y); }
  const uint8_t* At(int x, int y) const { return pixels_.get() + Offset(x, y); }
  std::span<uint8_t> Bytes() { return {pixels_.get(), Offset(0, size_.height)}; }
  std::span<const uint8_t> Bytes() const { return {pixels_.get(), Offset(0, size_.height)}; }

 private:
  size_t Offset(int x, int y) const { return (static_cast<size_t>(y) * size_.width + x) * 4; }

  ImageSize size_;
  std::unique_ptr<uint8_t[]> pixels_;
};

/// The side that every phone can draw.
inline constexpr int kLargestImageSide = 4096;

/// What an image file's header says. Nothing is decoded. Throws when the format is unknown or a side is too long.
ImageSize ReadImageSize(std::string_view file, int largestSide = kLargestImageSide);
/// Decodes PNG, JPEG or lossless WebP; the size is checked first. Safe on any thread.
Image DecodeImage(std::string_view file, int largestSide = kLargestImageSide);
std::string EncodePng(const Image& image);
void SavePng(const Image& image, const std::string& path);

}  // namespace velkor
