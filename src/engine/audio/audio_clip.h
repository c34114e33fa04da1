#pragma once

#include "base/ref_counted.h"
#include "engine/forward.h"

#include <memory>
#include <stdexcept>
#include <string>

namespace velkor {

/// Bytes that aren't a sound.
class SoundError : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// A sound that sources can play.
class AudioClip final : public RefCounted {
 public:
  /// Of a WAV or Ogg Vorbis file. Throws `SoundError` when it is neither. The comment "VERSIONS=4" tells that the file
  /// has four versions of the sound, equally long, of which another one is heard each time.
  AudioClip(std::string name, std::string file);

  /// The file's, without folder and extension.
  const std::string& Name() const { return name_; }
  /// In seconds.
  double Length() const;

 private:
  friend class Audio;
  friend class AudioSource;
  std::string name_;
  std::shared_ptr<detail::Sound> sound_;
};

}  // namespace velkor
