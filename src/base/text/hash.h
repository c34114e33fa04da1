#pragma once

#include <cstdint>
#include <string_view>

namespace velkor {

/// The FNV-1a hash, which is the same in every run and on every machine. Not cryptographic.
constexpr uint32_t Fnv1a(std::string_view text) {
  uint32_t hash = 2166136261;
  for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
  return hash;
}

}  // namespace velkor
