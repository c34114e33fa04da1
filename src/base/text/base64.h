#pragma once

#include <string>
#include <string_view>

namespace velkor {

std::string EncodeBase64(std::string_view bytes);
/// Empty when the text isn't Base64.
std::string DecodeBase64(std::string_view text);

}  // namespace velkor
