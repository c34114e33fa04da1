#pragma once

#include <cstddef>

/// The most that one thing from outside may cost: a download, a reply of a server, a file on the device. Whoever
/// decodes it refuses what exceeds these with an error; its user logs that, and goes on without it. Two more limits
/// stand where they are defaults: `Request::largestReply`, and `kLargestImageSide` for what can be drawn.
namespace velkor::limits {

inline constexpr size_t kDownload = 256 << 20;  // bytes, of an asset bundle, which goes to the disk
inline constexpr size_t kFile = 64 << 20;       // on the device or in an archive, unpacked

inline constexpr size_t kJsonDepth = 500;
inline constexpr size_t kJsonValues = 1'500'000;  // 16 bytes each, twice while they are read
/// Keys that may fall on one place of an object's hash table. Chance puts 60 there at most.
inline constexpr size_t kJsonKeysAtOnePlace = 400;

inline constexpr int kJpegScans = 50;  // cameras and image editors write up to 12
/// Pictures from the web may be made for larger screens than 1920 × 1080, such as 2048 × 2048 pixels.
inline constexpr size_t kWebImagePixels = 1 << 22, kWebImageFile = 8 << 20;
inline constexpr size_t kWebImagesKept = 32 << 20;  // bytes of pixels, for when they are shown again

inline constexpr size_t kDecodedSound = 64 << 20;  // bytes: five minutes. Music is streamed instead.
/// Numbers in the tables of an Ogg Vorbis file. Encoders write up to 160,000; the decoder takes up to 50 bytes for
/// each.
inline constexpr long kVorbisCodebooks = 1 << 19;

}  // namespace velkor::limits
