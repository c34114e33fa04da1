#include "engine/draw/image.h"

#include "base/files.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <cstring>
#include <mutex>

namespace velkor {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

unsigned ReadBigEndian(const char* bytes, int count) {
  unsigned value = 0;
  for (int i = 0; i < count; ++i) value = value << 8 | static_cast<unsigned char>(bytes[i]);
  return value;
}

std::optional<ImageSize> ReadJpegSize(std::string_view file) {
  for (size_t at = 2; at + 9 <= file.size();) {
    unsigned marker = ReadBigEndian(&file[at], 2);
    if (marker == 0xFFFF) {  // padding before a marker
      ++at;
      continue;
    }
    const bool hasNoLength = marker >= 0xFFD0 && marker <= 0xFFD9;  // and no place here: they would hide another frame
    if (marker < 0xFFC0 || hasNoLength) return {};
    bool startsFrame = marker <= 0xFFCF && marker != 0xFFC4 && marker != 0xFFC8 && marker != 0xFFCC;
    if (startsFrame) {
      return ImageSize{static_cast<int>(ReadBigEndian(&file[at + 7], 2)),
                       static_cast<int>(ReadBigEndian(&file[at + 5], 2))};
    }
    at += 2 + ReadBigEndian(&file[at + 2], 2);
  }
  return {};
}

/// Of the lossless kind only, whose header has 14 bits for each side, less one.
std::optional<ImageSize> ReadWebPSize(std::string_view file) {
  if (file.size() < 25 || file.substr(8, 8) != "WEBPVP8L") return {};
  const unsigned bits = __builtin_bswap32(ReadBigEndian(&file[21], 4));
  return ImageSize{static_cast<int>(bits & 0x3FFF) + 1, static_cast<int>(bits >> 14 & 0x3FFF) + 1};
}

std::optional<ImageSize> ReadSize(std::string_view file) {
  constexpr unsigned char kPng[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
  if (file.size() >= 24 && std::memcmp(file.data(), kPng, sizeof kPng) == 0) {
    return ImageSize{static_cast<int>(ReadBigEndian(&file[16], 4)), static_cast<int>(ReadBigEndian(&file[20], 4))};
  }
  if (file.size() >= 4 && ReadBigEndian(&file[0], 2) == 0xFFD8) return ReadJpegSize(file);
  if (file.starts_with("RIFF")) return ReadWebPSize(file);
  return {};
}

/// Rounded; 255 stays 255.
uint8_t Multiply(unsigned value, unsigned alpha) {
  unsigned product = value * alpha + 128;
  return static_cast<uint8_t>((product + (product >> 8)) >> 8);
}

void MultiplyRow(const uint8_t* from, uint8_t* to, int width) {
  for (const uint8_t* end = from + static_cast<ptrdiff_t>(width) * 4; from != end; from += 4, to += 4) {
    const unsigned alpha = from[3];
    to[0] = Multiply(from[0], alpha);
    to[1] = Multiply(from[1], alpha);
    to[2] = Multiply(from[2], alpha);
    to[3] = from[3];
  }
}

}  // namespace

Image::Image(int width, int height)
    : size_{width, height}, pixels_(new uint8_t[static_cast<size_t>(width) * height * 4]) {}

Image Image::Copy() const {
  Image copy(Width(), Height());
  std::ranges::copy(Bytes(), copy.pixels_.get());
  return copy;
}

ImageSize ReadImageSize(std::string_view file, int largestSide) {
  std::optional<ImageSize> size = ReadSize(file);
  if (!size) throw ImageError("This is not a PNG, JPEG or lossless WebP file.");
  if (size->width <= 0 || size->height <= 0 || size->width > largestSide || size->height > largestSide) {
    throw ImageError(fmt::format("An image of {} × {} pixels can't be drawn; {} is the longest side.", size->width,
                                 size->height, largestSide));
  }
  return *size;
}

Image DecodeImage(std::string_view file, int largestSide) {
  const ImageSize size = ReadImageSize(file, largestSide);
  static std::once_flag formatsLoaded;  // loading them isn't safe on several threads
  std::call_once(formatsLoaded, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); });

  Surface surface(IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1), &SDL_FreeSurface);
  if (!surface) {
    ImageError error(fmt::format("An image can't be read: {}", IMG_GetError()));
    SDL_TLSCleanup();  // on threads that SDL hasn't made, it would leak its message
    throw error;
  }
  if (ImageSize{surface->w, surface->h} != size) throw ImageError("An image isn't as large as its head says.");
  bool hasAlpha = SDL_ISPIXELFORMAT_ALPHA(surface->format->format) || SDL_HasColorKey(surface.get());
  if (surface->format->format != SDL_PIXELFORMAT_RGBA32) {
    surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) throw ImageError(fmt::format("An image can't be converted: {}", SDL_GetError()));
  }

  Image image(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y) {
    const uint8_t* from = static_cast<const uint8_t*>(surface->pixels) + static_cast<size_t>(y) * surface->pitch;
    uint8_t* to = image.At(0, y);
    if (hasAlpha) {
      MultiplyRow(from, to, surface->w);
    } else {
      std::memcpy(to, from, static_cast<size_t>(surface->w) * 4);
    }
  }
  return image;
}

std::string EncodePng(const Image& image) {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, image.Width(), image.Height(), 32, SDL_PIXELFORMAT_RGBA32),
                  &SDL_FreeSurface);
  if (!surface) throw ImageError(fmt::format("The image can't be written: {}", SDL_GetError()));
  for (int y = 0; y < image.Height(); ++y) {
    const uint8_t* from = image.At(0, y);
    uint8_t* to = static_cast<uint8_t*>(surface->pixels) + static_cast<size_t>(y) * surface->pitch;
    for (int x = 0; x < image.Width(); ++x, from += 4, to += 4) {
      int alpha = from[3];
      for (int channel = 0; channel < 3; ++channel) {
        to[channel] = alpha == 0 ? 0 : static_cast<uint8_t>(std::min(255, (from[channel] * 255 + alpha / 2) / alpha));
      }
      to[3] = from[3];
    }
  }
  // What can't be compressed gets a little larger.
  std::string png(image.Bytes().size() + image.Bytes().size() / 100 + (64 << 10), '\0');
  SDL_RWops* file = SDL_RWFromMem(png.data(), static_cast<int>(png.size()));
  const bool isWritten = IMG_SavePNG_RW(surface.get(), file, 0) == 0;
  png.resize(isWritten ? static_cast<size_t>(SDL_RWtell(file)) : 0);
  SDL_RWclose(file);
  if (!isWritten) throw ImageError(fmt::format("The image can't be written: {}", IMG_GetError()));
  return png;
}

void SavePng(const Image& image, const std::string& path) { WriteFile(path, EncodePng(image)); }

}  // namespace velkor
