#pragma once

#include "base/json/json_node.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <new>
#include <span>
#include <string_view>

namespace velkor {

/// The memory of one JSON tree, or of one level that was changed, freed as a whole when the last value that refers to
/// it goes. Large pieces return to a pool, so that parsing seldom touches fresh memory, which costs more than parsing.
///
/// Every block is preceded by the address of its arena.
class JsonArena {
 public:
  static JsonArena* Make(size_t expectedBytes = 0);
  static JsonArena* Of(const void* block) { return static_cast<JsonArena* const*>(block)[-1]; }

  void Retain() { references_.fetch_add(1, std::memory_order_relaxed); }
  static void Release(JsonArena* arena);
  bool IsShared() const { return references_.load(std::memory_order_acquire) != 1; }

  char* CopyText(std::string_view text) {
    char* memory = Allocate(sizeof(JsonArena*) + text.size());
    *reinterpret_cast<JsonArena**>(memory) = this;
    std::memcpy(memory + sizeof(JsonArena*), text.data(), text.size());
    return memory + sizeof(JsonArena*);
  }
  /// With that many slots of a hash table in front: see `JsonKeys`.
  JsonNode* NodeBlock(uint32_t capacity, uint32_t slots = 0) {
    char* memory = Allocate(slots * sizeof(uint32_t) + sizeof(NodeHeader) + capacity * sizeof(JsonNode));
    auto* header = new (memory + slots * sizeof(uint32_t)) NodeHeader{capacity, slots, this};
    return reinterpret_cast<JsonNode*>(header + 1);
  }
  static uint32_t CapacityOf(const JsonNode* nodes) { return HeaderOf(nodes).capacity; }
  static std::span<uint32_t> SlotsOf(const JsonNode* nodes) {
    const NodeHeader& header = HeaderOf(nodes);
    return {const_cast<uint32_t*>(reinterpret_cast<const uint32_t*>(&header)) - header.slots, header.slots};
  }

  /// Takes over one reference to another arena, whose blocks this one's nodes point to.
  void Keep(JsonArena* other);
  /// Counts nodes that were replaced: their memory comes back only with the whole arena.
  uint32_t& Waste() { return waste_; }

 private:
  struct NodeHeader {
    uint32_t capacity;
    uint32_t slots;
    JsonArena* arena;
  };
  static const NodeHeader& HeaderOf(const JsonNode* nodes) { return reinterpret_cast<const NodeHeader*>(nodes)[-1]; }
  struct Chunk {
    Chunk* next;
    size_t size;
  };
  struct Kept {
    Kept* next;
    JsonArena* arena;
  };

  explicit JsonArena(Chunk* chunk);
  char* Allocate(size_t bytes) {
    bytes = (bytes + 7) & ~size_t{7};
    if (bytes > static_cast<size_t>(end_ - free_)) Grow(bytes);
    char* memory = free_;
    free_ += bytes;
    return memory;
  }
  void Grow(size_t bytes);
  static Chunk* TakeChunk(size_t bytes);
  static void ReturnChunks(Chunk* chunk);

  std::atomic<uint32_t> references_{1};
  uint32_t waste_ = 0;
  char* free_;
  char* end_;
  Chunk* chunks_;
  Kept* kept_ = nullptr;
  JsonArena* nextDead_ = nullptr;
};

}  // namespace velkor
