#pragma once

#include <string>
#include <string_view>

namespace velkor::network {

/// The text of a JSON body as it may be logged: without the values of passwords, tokens, names and e-mail addresses.
/// Works on broken JSON too. Long bodies are cut, and of binary ones only the size is told.
std::string MaskSecrets(std::string_view body);

}  // namespace velkor::network
