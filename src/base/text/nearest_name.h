#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// `; did you mean "Bell"?`, to end a message about an unknown name. Empty when no known name is similar.
std::string SuggestName(std::string_view unknown, const std::vector<std::string_view>& known);
/// The same for the keys of a map.
template <class Map>
std::string SuggestKey(std::string_view unknown, const Map& map) {
  std::vector<std::string_view> keys;
  for (const auto& [key, value] : map) keys.emplace_back(key);
  return SuggestName(unknown, keys);
}

}  // namespace velkor
