#pragma once

#include "base/json/json_node.h"
#include "base/text/letter_case.h"

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace velkor {

/// Finds members of an object by key. Objects with many members have a hash table in front of their nodes. It
/// disregards letter case, so that one table serves exact and forgiving look-ups.
class JsonKeys {
 public:
  static constexpr size_t kNotFound = SIZE_MAX;

  /// How large the table of an object with space for so many members is; 0 for small ones.
  static uint32_t SlotsFor(uint32_t members);

  /// Fills the table, if there is one. False when a key occurs twice. A `JsonError` when so many keys fall on one place
  /// of it that filling it would take long.
  static bool Index(JsonNode* nodes, uint32_t size, size_t mostAtOnePlace = SIZE_MAX);
  /// Takes up the last of the members, whose key is new.
  static void IndexLast(JsonNode* nodes, uint32_t size);

  /// The member's number. An exact match goes before those in other letter case.
  static size_t Find(const JsonNode* nodes, uint32_t size, std::string_view key, LetterCase letterCase);

  /// Of members with the same key keeps the last value, in the place of the first. Returns how many are left.
  static uint32_t DropOverwritten(JsonNode* nodes, uint32_t size);

 private:
  static std::string_view KeyAt(const JsonNode* nodes, size_t index) { return nodes[index * 2].Characters(); }
  static bool IndexMember(JsonNode* nodes, uint32_t index, size_t mostAtOnePlace = SIZE_MAX);
  static bool HasRepeatedKey(const JsonNode* nodes, uint32_t size);
};

}  // namespace velkor
