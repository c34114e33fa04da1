/*
 * Decodes Ogg Vorbis from memory with libvorbisfile, which reaches the bytes through callbacks
 * that read `file_` and move `filePosition_`. `Read` serves streaming voices from any position and
 * always gives stereo, while `ReadNext` goes through the file in order with its own channels. An
 * empty `decoder_` means that the file was refused or that decoding failed; `Read` then gives
 * silence.
 */
#include "engine/audio/vorbis_stream.h"

#include "engine/audio/vorbis_codebooks.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

namespace velkor::detail {

VorbisStream::VorbisStream(std::string_view file) : file_(file) {
  // Checked before the library opens the file, since that is when it builds its tables.
  if (!HasSmallCodebooks(file)) return;
  decoder_.reset(new OggVorbis_File{});
  const auto tell = [](void* self) { return static_cast<long>(static_cast<VorbisStream*>(self)->filePosition_); };
  // The library keeps `this` for its callbacks, so the object must stay where it is. There is
  // nothing to close, hence no callback for that.
  if (ov_open_callbacks(this, decoder_.get(), nullptr, 0, {&ReadFile, &SeekFile, nullptr, tell}) != 0) decoder_.reset();
}

void VorbisStream::Close::operator()(OggVorbis_File* decoder) const {
  // Frees what the decoder holds, but not the struct itself.
  ov_clear(decoder);
  delete decoder;
}

int VorbisStream::Channels() const { return ov_info(decoder_.get(), -1)->channels; }
int VorbisStream::Rate() const { return static_cast<int>(ov_info(decoder_.get(), -1)->rate); }

std::span<const int16_t> VorbisStream::Read(size_t first, size_t count) {
  // Zeros first, so whatever can't be decoded stays silent.
  samples_.assign(2 * count, 0);
  // Seeking is needed only after a jump: reading 512 steps from 4096 makes 4608 the next place
  // that needs none.
  const bool isInPlace = std::exchange(nextFrame_, first + count) == first;
  if (decoder_ && !isInPlace && ov_pcm_seek(decoder_.get(), static_cast<int64_t>(first)) != 0) decoder_.reset();
  if (!decoder_) return samples_;
  const bool isMono = Channels() == 1;
  for (auto left = std::as_writable_bytes(std::span(samples_).first(isMono ? count : 2 * count)); !left.empty();) {
    const size_t read = Decode(left);
    if (read == 0) break;
    left = left.subspan(read);
  }
  if (isMono) {
    // From the back, so that no sample is overwritten before it is copied: a, b becomes a, a, b,
    // b.
    for (size_t i = 2 * count; i-- > 0;) samples_[i] = samples_[i / 2];
  }
  return samples_;
}

std::span<const int16_t> VorbisStream::ReadNext() {
  constexpr size_t kBlock = 4096;
  samples_.resize(kBlock);
  return std::span(samples_).first(Decode(std::as_writable_bytes(std::span(samples_))) / sizeof(int16_t));
}

size_t VorbisStream::Decode(std::span<std::byte> to) {
  // The library may give fewer bytes than asked for, which is why `Read` calls this in a loop.
  const long read = ov_read(decoder_.get(), reinterpret_cast<char*>(to.data()), static_cast<int>(to.size()),
                            /*bigendianp=*/0, sizeof(int16_t), /*sgned=*/1, nullptr);
  // After a gap in the data the decoder can go on; other errors end it.
  if (read < 0 && read != OV_HOLE) decoder_.reset();
  return static_cast<size_t>(std::max(read, 0L));
}

size_t VorbisStream::ReadFile(void* to, size_t size, size_t count, void* self) {
  auto& stream = *static_cast<VorbisStream*>(self);
  // `copy` stops at the end of the bytes. It would throw for a position beyond them, which
  // `SeekFile` refuses.
  const size_t copied = stream.file_.copy(static_cast<char*>(to), size * count, stream.filePosition_);
  stream.filePosition_ += copied;
  return copied / size;
}

int VorbisStream::SeekFile(void* self, int64_t offset, int origin) {
  auto& stream = *static_cast<VorbisStream*>(self);
  const size_t base = origin == SEEK_CUR ? stream.filePosition_ : origin == SEEK_END ? stream.file_.size() : 0;
  // A negative offset works by wrapping around: 100 and -20 make 80. A place before the beginning
  // becomes a huge number and is refused below.
  const size_t position = base + static_cast<size_t>(offset);
  if (position > stream.file_.size()) return -1;
  stream.filePosition_ = position;
  return 0;
}

}  // namespace velkor::detail
