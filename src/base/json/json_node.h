#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace velkor {

enum class JsonKind : uint8_t { Missing, Null, Bool, Number, Text, Array, Object };

/// What a `Json` consists of, without its ownership. Short texts and numbers stay in place; longer ones, and the items
/// of arrays and objects, are blocks of an arena.
struct alignas(8) JsonNode {
  static constexpr size_t kLongestInPlace = 14;
  static constexpr uint8_t kInBlock = 0xFF;

  JsonKind kind = JsonKind::Missing;
  uint8_t length = 0;  // of the characters in place
  char bytes[kLongestInPlace] = {};

  constexpr bool IsInBlock() const { return length == kInBlock; }
  uint32_t BlockSize() const { return Load<uint32_t>(2); }  // in characters, items or members
  char* Block() const { return Load<char*>(6); }
  /// Of an array its items, of an object each key and its value.
  JsonNode* Nodes() const { return reinterpret_cast<JsonNode*>(Block()); }
  void SetBlock(void* block, uint32_t size) {
    length = kInBlock;
    std::memcpy(bytes + 2, &size, sizeof size);
    std::memcpy(bytes + 6, &block, sizeof block);
  }

  /// Of a text or number.
  std::string_view Characters() const {
    return IsInBlock() ? std::string_view(Block(), BlockSize()) : std::string_view(bytes, length);
  }
  void SetInPlace(std::string_view text) {
    length = static_cast<uint8_t>(text.size());
    std::memcpy(bytes, text.data(), text.size());
  }

  template <class T>
  T Load(size_t offset) const {
    T value;
    std::memcpy(&value, bytes + offset, sizeof value);
    return value;
  }
};

}  // namespace velkor
