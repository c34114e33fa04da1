#pragma once

#include <string_view>

namespace velkor::detail {

/// Whether the codebooks of an Ogg Vorbis file are no larger than `limits::kVorbisCodebooks`, each counted as often as
/// the decoder makes a table of it. Files with several streams are refused: each has codebooks of its own.
bool HasSmallCodebooks(std::string_view file);

}  // namespace velkor::detail
