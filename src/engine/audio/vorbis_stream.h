#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

struct OggVorbis_File;

namespace velkor::detail {

/// Decodes an Ogg Vorbis file block by block.
class VorbisStream {
 public:
  /// The file must outlive the stream.
  explicit VorbisStream(std::string_view file);
  VorbisStream(const VorbisStream&) = delete;
  VorbisStream& operator=(const VorbisStream&) = delete;

  /// Whether the file can be decoded. Only then it has channels and a rate.
  bool IsValid() const { return decoder_ != nullptr; }
  int Channels() const;
  int Rate() const;

  /// Of a file with one or two channels: the interleaved stereo samples of `count` frames from frame `first` on. What
  /// can't be decoded is silence. The result is valid until the next call, here and below.
  std::span<const int16_t> Read(size_t first, size_t count);
  /// Some interleaved samples more, none at the end.
  std::span<const int16_t> ReadNext();

 private:
  /// Answers how many bytes were decoded; 0 at the end.
  size_t Decode(std::span<std::byte> to);
  static size_t ReadFile(void* to, size_t size, size_t count, void* self);
  static int SeekFile(void* self, int64_t offset, int origin);

  std::string_view file_;
  size_t filePosition_ = 0;
  struct Close {
    void operator()(OggVorbis_File* decoder) const;
  };
  std::unique_ptr<OggVorbis_File, Close> decoder_;  // null from the first damage on, which it doesn't survive
  size_t nextFrame_ = 0;
  std::vector<int16_t> samples_;
};

}  // namespace velkor::detail
