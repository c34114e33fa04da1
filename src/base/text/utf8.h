#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace velkor {

/// How many bytes the character at the beginning has in valid UTF-8, otherwise 0.
size_t CharacterSize(std::string_view text);

/// Takes the first character off a text that isn't empty. A byte that isn't UTF-8 gives U+FFFD.
char32_t TakeCharacter(std::string_view& text);
/// Some editors begin a file with a byte order mark, which means nothing in UTF-8.
std::string_view WithoutByteOrderMark(std::string_view text);

/// Nothing happens to an empty text.
void DropLastCharacter(std::string& text);

}  // namespace velkor
