/*
 * Looks up object members by key and notices keys that occur twice. Small objects are searched
 * from front to back; larger ones have a table of slots, filled by Index or IndexLast and probed
 * by Find from the place that the key's hash gives. A slot holds the member's number plus one, so
 * 0 means empty. Whoever moves or drops members must fill the table again before the next look-up.
 */
#include "base/json/json_keys.h"

#include "base/json/json.h"
#include "base/json/json_arena.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <vector>

namespace velkor {

namespace {

constexpr uint32_t kFewMembers = 16;

// The shift brings the well-mixed upper half down, because table places are taken from the lowest
// bits.
uint64_t Mix(uint64_t value) {
  value *= 0x9E37'79B9'7F4A'7C15;
  return value ^ (value >> 32);
}

/// The same for all letter cases.
uint64_t Hash(std::string_view key) {
  // Sets the bit in which ASCII letters differ by case: 'A' (0x41) and 'a' (0x61) both give 0x61.
  // Other characters may coincide too, which costs a comparison but no wrong result.
  constexpr uint64_t kLowerCase = 0x2020'2020'2020'2020;
  // Starting with the length sets "a" apart from "a" with a space behind it: the unused zero bytes
  // of the last word become spaces as well.
  uint64_t hash = key.size();
  uint64_t word = 0;
  for (; key.size() >= sizeof word; key.remove_prefix(sizeof word)) {
    std::memcpy(&word, key.data(), sizeof word);
    hash = Mix(hash ^ (word | kLowerCase));
  }
  word = 0;
  std::memcpy(&word, key.data(), key.size());
  return Mix(hash ^ (word | kLowerCase));
}

}  // namespace

// A power of two lets a mask replace the division, and at least twice the members leaves empty
// slots, at which probing ends. 17 members give 34, rounded up to 64.
uint32_t JsonKeys::SlotsFor(uint32_t members) { return members <= kFewMembers ? 0 : std::bit_ceil(members * 2); }

bool JsonKeys::IndexMember(JsonNode* nodes, uint32_t index, size_t mostAtOnePlace) {
  const std::span<uint32_t> slots = JsonArena::SlotsOf(nodes);
  const std::string_view key = KeyAt(nodes, index);
  size_t slot = Hash(key) & (slots.size() - 1);
  for (size_t others = 0; slots[slot]; slot = (slot + 1) & (slots.size() - 1)) {
    if (KeyAt(nodes, slots[slot] - 1) == key) return false;
    // Counts the occupied slots passed on the way, which bounds the work for one key.
    if (++others > mostAtOnePlace) throw JsonError("too many keys that differ in letter case only");
  }
  slots[slot] = index + 1;
  return true;
}

bool JsonKeys::Index(JsonNode* nodes, uint32_t size, size_t mostAtOnePlace) {
  // Must come first: an empty object may have no block, so there would be no table to ask for.
  if (size == 0) return true;
  const std::span<uint32_t> slots = JsonArena::SlotsOf(nodes);
  if (slots.empty()) return !HasRepeatedKey(nodes, size);
  std::ranges::fill(slots, 0);
  for (uint32_t index = 0; index < size; ++index) {
    // Stops at the first repeated key and leaves the table half filled; it has to be filled again
    // once the repetition is gone.
    if (!IndexMember(nodes, index, mostAtOnePlace)) return false;
  }
  return true;
}

void JsonKeys::IndexLast(JsonNode* nodes, uint32_t size) {
  if (!JsonArena::SlotsOf(nodes).empty()) IndexMember(nodes, size - 1);
}

/// Compares keys only where two of them fall on the same of 64 bits.
bool JsonKeys::HasRepeatedKey(const JsonNode* nodes, uint32_t size) {
  uint64_t seen = 0;
  for (uint32_t index = 0; index < size; ++index) {
    const JsonNode& key = nodes[index * 2];
    // In place, characters 0 to 7 and 6 to 13 cover the whole key, and equal keys match because
    // the bytes behind them are zero.
    uint64_t start = key.Load<uint64_t>(0), end = key.Load<uint64_t>(6);
    if (key.IsInBlock()) {
      std::memcpy(&start, key.Block(), sizeof start);
      // The second word of a key in a block holds part of its address, which differs between equal
      // keys; the length takes its place.
      end = key.BlockSize();
    }
    // The top 6 bits choose one of 64. A bit seen before only hints at a repetition, so the keys
    // themselves decide.
    const uint64_t bit = uint64_t{1} << (Mix(start ^ Mix(end)) >> 58);
    if (seen & bit) {
      for (uint32_t earlier = 0; earlier < index; ++earlier) {
        if (KeyAt(nodes, earlier) == KeyAt(nodes, index)) return true;
      }
    }
    seen |= bit;
  }
  return false;
}

size_t JsonKeys::Find(const JsonNode* nodes, uint32_t size, std::string_view key, LetterCase letterCase) {
  size_t similar = kNotFound;
  const auto matches = [&](size_t index) {
    const std::string_view other = KeyAt(nodes, index);
    if (other.size() != key.size()) return false;
    if (other == key) return true;
    // Keeps the lowest number, so the first such member wins whatever the order of the slots.
    if (letterCase == LetterCase::Ignored && index < similar && EqualIgnoringCase(other, key)) similar = index;
    return false;
  };

  const std::span<const uint32_t> slots = size ? JsonArena::SlotsOf(nodes) : std::span<uint32_t>();
  if (slots.empty()) {
    for (size_t index = 0; index < size; ++index) {
      if (matches(index)) return index;
    }
  } else {
    for (size_t slot = Hash(key) & (slots.size() - 1); slots[slot]; slot = (slot + 1) & (slots.size() - 1)) {
      if (matches(slots[slot] - 1)) return slots[slot] - 1;
    }
  }
  return similar;
}

uint32_t JsonKeys::DropOverwritten(JsonNode* nodes, uint32_t size) {
  std::vector<uint32_t> order(size);
  for (uint32_t index = 0; index < size; ++index) order[index] = index;
  // Equal keys end up side by side, the earlier member first. For a:1, b:2, a:3 the order is 0, 2,
  // 1; member 0 takes the value 3, member 2 goes, and a:3, b:2 remain.
  std::ranges::sort(order, [&](uint32_t a, uint32_t b) {
    const int difference = KeyAt(nodes, a).compare(KeyAt(nodes, b));
    return difference ? difference < 0 : a < b;
  });

  std::vector<bool> isOverwritten(size);
  for (uint32_t i = 1, first = 0; i < size; ++i) {
    if (KeyAt(nodes, order[i]) == KeyAt(nodes, order[first])) {
      nodes[order[first] * 2 + 1] = nodes[order[i] * 2 + 1];
      isOverwritten[order[i]] = true;
    } else {
      first = i;
    }
  }
  uint32_t kept = 0;
  for (uint32_t index = 0; index < size; ++index) {
    if (isOverwritten[index]) continue;
    // Never writes ahead of the reading, as kept is at most index.
    nodes[kept * 2] = nodes[index * 2];
    nodes[kept * 2 + 1] = nodes[index * 2 + 1];
    ++kept;
  }
  return kept;
}

}  // namespace velkor
