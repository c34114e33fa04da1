/*
 * Reads PNG, JPEG and lossless WebP files into pixels multiplied by alpha, and writes such pixels
 * back as PNG. The header is parsed by hand first, which gives the size and the decoder to use.
 * Only when that size is accepted is an image allocated, and the decoder fills it. As the buffer's
 * length is settled before a library sees the file, each decoder has to make sure that the library
 * stays within it.
 */
#include "engine/draw/image.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/limits.h"

#include <fmt/format.h>
#include <png.h>
#include <turbojpeg.h>
#include <webp/decode.h>
#include <zlib.h>

namespace velkor {
namespace {

unsigned ReadBigEndian(const char* bytes, int count) {
  unsigned value = 0;
  for (int i = 0; i < count; ++i) value = value << 8 | static_cast<unsigned char>(bytes[i]);
  return value;
}

// Walks from segment to segment until one starts a frame. The walk begins behind the two bytes
// that open the file, and needs 9 bytes at each stop: marker 2, length 2, precision 1, height 2,
// width 2.
std::optional<ImageSize> ReadJpegSize(std::string_view file) {
  for (size_t at = 2; at + 9 <= file.size();) {
    unsigned marker = ReadBigEndian(&file[at], 2);
    if (marker == 0xFFFF) {  // padding before a marker
      ++at;
      continue;
    }
    const bool hasNoLength = marker >= 0xFFD0 && marker <= 0xFFD9;  // and no place here: they would hide another frame
    if (marker < 0xFFC0 || hasNoLength) return {};
    // Three numbers within the range of frame markers mean something else: C4 holds Huffman
    // tables, C8 is reserved, CC sets up arithmetic coding.
    bool startsFrame = marker <= 0xFFCF && marker != 0xFFC4 && marker != 0xFFC8 && marker != 0xFFCC;
    if (startsFrame) {
      return ImageSize{static_cast<int>(ReadBigEndian(&file[at + 7], 2)),
                       static_cast<int>(ReadBigEndian(&file[at + 5], 2))};
    }
    // The length counts its own two bytes but not the marker's: a length of 16 leads 18 bytes on.
    at += 2 + ReadBigEndian(&file[at + 2], 2);
  }
  return {};
}

/// Of the lossless kind only, whose header has 14 bits for each side, less one.
std::optional<ImageSize> ReadWebPSize(std::string_view file) {
  // A file in the extended layout has "VP8X" here and is refused, even if its pixels are lossless.
  if (file.size() < 25 || file.substr(8, 8) != "WEBPVP8L") return {};
  // The bits are stored with the lowest byte first, hence the swap. The bytes 63 40 0C 00 become
  // 0xC4063: the low 14 bits are 99, the next 14 are 49, so the image has 100 × 50 pixels.
  const unsigned bits = __builtin_bswap32(ReadBigEndian(&file[21], 4));
  return ImageSize{static_cast<int>(bits & 0x3FFF) + 1, static_cast<int>(bits >> 14 & 0x3FFF) + 1};
}

[[noreturn]] void FailToRead(std::string_view reason) {
  throw ImageError(fmt::format("An image can't be read: {}", reason));
}

constexpr std::string_view kWrongSize = "it isn't as large as its head says";

// These fill an image of the size that `FindHead` has found. The colours aren't multiplied by alpha yet.

bool UnpacksToMoreThan(size_t size, std::string_view packed) {
  std::array<uint8_t, 1 << 14> unpacked;
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  if (inflateInit(&stream) != Z_OK) throw std::bad_alloc();
  // Each round overwrites the same buffer, as only the count matters. It stops at most one buffer
  // beyond `size`, however much would follow. Damaged data end the loop too, and are left for the
  // decoder to report.
  do {
    stream.next_out = unpacked.data();
    stream.avail_out = unpacked.size();
  } while (inflate(&stream, Z_NO_FLUSH) == Z_OK && stream.total_out <= size);
  inflateEnd(&stream);
  return stream.total_out > size;
}

/// The chunks that pixels come from. The decoder would also unpack and keep all texts and profiles, and unpack what
/// goes on behind the last pixel, which may be gigabytes.
std::string KeepPixels(std::string_view png, ImageSize size) {
  constexpr std::array<std::string_view, 8> kNeeded{"IHDR", "PLTE", "tRNS", "gAMA", "cHRM", "sRGB", "IDAT", "IEND"};
  constexpr size_t kSignature = 8, kLengthNameAndChecksum = 12;
  std::string kept(png.substr(0, kSignature)), packed;
  // A chunk is a length, a name, the data and a checksum; the length counts the data alone. Where
  // it leads beyond the file, `substr` takes what is there.
  for (size_t at = kSignature; at + kLengthNameAndChecksum <= png.size();) {
    const size_t length = ReadBigEndian(&png[at], 4);
    const std::string_view name = png.substr(at + 4, 4);
    if (Contains(kNeeded, name)) kept += png.substr(at, kLengthNameAndChecksum + length);
    if (name == "IDAT") packed += png.substr(at + 8, length);
    at += kLengthNameAndChecksum + length;
  }
  // Two for each channel, and one for each row, which has a pixel at least.
  constexpr size_t kMostBytesOfPixel = 9;
  // For 100 × 50 pixels up to 45,000 bytes may come out, though 8-bit RGBA needs only 20,050.
  if (UnpacksToMoreThan(kMostBytesOfPixel * static_cast<size_t>(size.width) * static_cast<size_t>(size.height), packed))
    FailToRead("its data go on behind the last pixel");
  return kept;
}

void DecodePng(std::string_view whole, Image& image) {
  const std::string file = KeepPixels(whole, image.Size());
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) FailToRead(png.message);
  png.format = PNG_FORMAT_RGBA;
  // Without this, 16-bit files that don't name their colour space would be taken for linear light
  // and come out too bright.
  png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
  // The library reads the header on its own. Equal byte counts keep it from writing past the
  // buffer.
  if (PNG_IMAGE_SIZE(png) != image.Bytes().size()) {
    // Needed on this way out only: the library cleans up itself when beginning or finishing fails.
    png_image_free(&png);
    FailToRead(kWrongSize);
  }
  if (!png_image_finish_read(&png, nullptr, image.Bytes().data(), 0, nullptr)) FailToRead(png.message);
}

void DecodeJpeg(std::string_view file, Image& image) {
  constexpr std::string_view kScan = "\xFF\xDA";
  int scans = 0;
  // Within compressed data a byte FF is followed by 00 or a restart marker, so scan data don't add
  // to the count. A thumbnail's scans inside another segment do.
  for (size_t at = file.find(kScan); at != file.npos; at = file.find(kScan, at + 1)) ++scans;
  // Each goes through the whole image, however short it is.
  if (scans > limits::kJpegScans) FailToRead(fmt::format("it has more than {} scans", limits::kJpegScans));
  const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
  const std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
  int width = 0, height = 0, subsampling = 0, colors = 0;
  if (tjDecompressHeader3(decoder.get(), bytes, file.size(), &width, &height, &subsampling, &colors) != 0) {
    FailToRead(tjGetErrorStr2(decoder.get()));
  }
  // Has to come before decompressing, which writes as many rows and columns as the library found,
  // without knowing the buffer's length.
  if (ImageSize{width, height} != image.Size()) FailToRead(kWrongSize);
  const int result =
      tjDecompress2(decoder.get(), bytes, file.size(), image.Bytes().data(), width, 0, height, TJPF_RGBA, 0);
  // After a warning, such as that the file ends early, there is still something to see.
  if (result != 0 && tjGetErrorCode(decoder.get()) != TJERR_WARNING) FailToRead(tjGetErrorStr2(decoder.get()));
}

void DecodeWebP(std::string_view file, Image& image) {
  // The decoder gets the buffer's length and gives null if the pixels don't fit.
  const bool isDecoded = WebPDecodeRGBAInto(reinterpret_cast<const uint8_t*>(file.data()), file.size(),
                                            image.Bytes().data(), image.Bytes().size(), image.Width() * 4);
  if (!isDecoded) FailToRead("the WebP data is damaged");
}

/// What an image file begins with.
struct Head {
  ImageSize size;
  // Expects an image of exactly `size`, and may leave it half filled when it throws.
  void (*decode)(std::string_view file, Image& image);
};

std::optional<Head> FindHead(std::string_view file) {
  const auto with = [](std::optional<ImageSize> size, auto decode) {
    return size ? std::optional(Head{*size, decode}) : std::nullopt;
  };
  // The first chunk's data start at 16, behind 8 bytes of signature, 4 of length and 4 of name.
  if (file.size() >= 24 && file.starts_with("\x89PNG\r\n\x1A\n")) {
    return Head{{static_cast<int>(ReadBigEndian(&file[16], 4)), static_cast<int>(ReadBigEndian(&file[20], 4))},
                &DecodePng};
  }
  if (file.size() >= 4 && ReadBigEndian(&file[0], 2) == 0xFFD8) return with(ReadJpegSize(file), &DecodeJpeg);
  if (file.starts_with("RIFF")) return with(ReadWebPSize(file), &DecodeWebP);
  return {};
}

/// Rounded; 255 stays 255.
uint8_t Multiply(unsigned value, unsigned alpha) {
  // Divides by 255 without a division: 200 at alpha 128 gives 25728, then (25728 + 100) >> 8 =
  // 100.
  unsigned product = value * alpha + 128;
  return static_cast<uint8_t>((product + (product >> 8)) >> 8);
}

void MultiplyByAlpha(std::span<uint8_t> pixels) {
  for (uint8_t *pixel = pixels.data(), *end = pixel + pixels.size(); pixel != end; pixel += 4) {
    for (int channel = 0; channel < 3; ++channel) pixel[channel] = Multiply(pixel[channel], pixel[3]);
  }
}

/// Throws when the format is unknown or a side is too long.
Head ReadHead(std::string_view file, int largestSide) {
  const std::optional<Head> head = FindHead(file);
  if (!head) throw ImageError("This is not a PNG, JPEG or lossless WebP file.");
  const auto [width, height] = head->size;
  // A PNG side of 2^31 or more has turned negative in the cast to `int`, and is caught by the
  // lower bound.
  if (width <= 0 || height <= 0 || width > largestSide || height > largestSide) {
    throw ImageError(
        fmt::format("An image of {} × {} pixels can't be drawn; {} is the longest side.", width, height, largestSide));
  }
  return *head;
}

}  // namespace

Image::Image(int width, int height)
    : size_{width, height}, pixels_(new uint8_t[static_cast<size_t>(width) * height * 4]) {}

Image Image::Copy() const {
  Image copy(Width(), Height());
  std::ranges::copy(Bytes(), copy.pixels_.get());
  return copy;
}

ImageSize ReadImageSize(std::string_view file, int largestSide) { return ReadHead(file, largestSide).size; }

Image DecodeImage(std::string_view file, int largestSide) {
  const Head head = ReadHead(file, largestSide);
  Image image(head.size.width, head.size.height);
  head.decode(file, image);
  // Must run once only, or the edges get darker. JPEG pixels have alpha 255 and stay as they are.
  MultiplyByAlpha(image.Bytes());
  return image;
}

std::string EncodePng(const Image& image) {
  Image plain = image.Copy();
  for (uint8_t *pixel = plain.Bytes().data(), *end = pixel + plain.Bytes().size(); pixel != end; pixel += 4) {
    const int alpha = pixel[3];
    for (int channel = 0; channel < 3; ++channel) {
      // Undoes the multiplication as far as rounding allows: 100 at alpha 128 gives 199, even if
      // it was 200 once, but 199 multiplies to 100 again. Clear pixels have no colour to recover
      // and would divide by zero; the limit catches colours greater than their alpha.
      pixel[channel] = alpha == 0 ? 0 : static_cast<uint8_t>(std::min(255, (pixel[channel] * 255 + alpha / 2) / alpha));
    }
  }
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = image.Width();
  png.height = image.Height();
  png.format = PNG_FORMAT_RGBA;
  // An upper bound for the file's size. Writing replaces it with the true one, to which the string
  // is cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string file(size, '\0');
  if (!png_image_write_to_memory(&png, file.data(), &size, 0, plain.Bytes().data(), 0, nullptr)) {
    throw ImageError(fmt::format("The image can't be written: {}", png.message));
  }
  file.resize(size);
  return file;
}

void SavePng(const Image& image, const std::string& path) { WriteFile(path, EncodePng(image)); }

}  // namespace velkor
