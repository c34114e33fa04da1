#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

struct OggVorbis_File;

namespace velkor::detail {

/// Decodes a stereo Ogg Vorbis file block by block while it plays.
class VorbisStream {
 public:
  /// The file must outlive the stream.
  explicit VorbisStream(std::string_view file);
  ~VorbisStream();
  VorbisStream(const VorbisStream&) = delete;
  VorbisStream& operator=(const VorbisStream&) = delete;

  /// The interleaved samples of `count` frames from frame `first` on, valid until the next call. What can't be decoded
  /// is silence.
  std::span<const int16_t> Read(size_t first, size_t count);

 private:
  static size_t ReadFile(void* to, size_t size, size_t count, void* self);
  static int SeekFile(void* self, int64_t offset, int origin);

  std::string_view file_;
  size_t filePosition_ = 0;
  std::unique_ptr<OggVorbis_File> decoder_;  // null when the file is damaged
  size_t nextFrame_ = 0;
  std::vector<int16_t> samples_;
};

}  // namespace velkor::detail
