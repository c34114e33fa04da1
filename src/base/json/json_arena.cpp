/*
 * Supplies the memory of JSON trees. An arena lives in its own first chunk and cuts blocks off the
 * front of the newest one; Grow adds another when that is full. The last Release returns all
 * chunks, large ones to a shared pool while it has room, others to the heap. The mutex guards only
 * the pool, not allocation within an arena.
 */
#include "base/json/json_arena.h"

#include <bit>
#include <cstdlib>
#include <mutex>
#include <new>

namespace velkor {

namespace {

constexpr size_t kSmallestChunk = 256;
constexpr size_t kSmallestPooled = 64 << 10;
constexpr size_t kLargestGrowth = 1 << 20;
#if __has_feature(address_sanitizer)
constexpr size_t kLargestPool = 0;  // so that the sanitizer sees what is used after its end
#else
constexpr size_t kLargestPool = 32 << 20;
#endif

/// Free chunks by their size, a power of two.
struct Pool {
  std::mutex mutex;
  // Slot n starts the list of chunks of 2^n bytes: 64 KiB chunks are in slot 16.
  void* free[64] = {};
  size_t bytes = 0;
};

constinit Pool pool;

}  // namespace

JsonArena* JsonArena::Make(size_t expectedBytes) {
  // The cap leaves room for both headers: expecting 1 MiB asks for 512 KiB plus headers, which
  // rounds up to 1 MiB.
  Chunk* chunk = TakeChunk(sizeof(Chunk) + sizeof(JsonArena) + std::min(expectedBytes, kLargestGrowth / 2));
  return new (chunk + 1) JsonArena(chunk);
}

JsonArena::JsonArena(Chunk* chunk)
    : free_(reinterpret_cast<char*>(this + 1)), end_(reinterpret_cast<char*>(chunk) + chunk->size), chunks_(chunk) {}

void JsonArena::Grow(size_t bytes) {
  // Chunks double up to 1 MiB, but a larger block still gets a chunk that holds it. The rest of
  // the old chunk stays unused.
  Chunk* chunk = TakeChunk(std::max(sizeof(Chunk) + bytes, std::min(chunks_->size * 2, kLargestGrowth)));
  chunk->next = chunks_;
  chunks_ = chunk;
  free_ = reinterpret_cast<char*>(chunk + 1);
  end_ = reinterpret_cast<char*>(chunk) + chunk->size;
}

JsonArena::Chunk* JsonArena::TakeChunk(size_t bytes) {
  const size_t size = std::bit_ceil(std::max(bytes, kSmallestChunk));
  if (size >= kSmallestPooled) {
    std::lock_guard lock(pool.mutex);
    void*& first = pool.free[std::countr_zero(size)];
    if (first) {
      auto* chunk = static_cast<Chunk*>(first);
      first = chunk->next;
      pool.bytes -= size;
      // Otherwise ReturnChunks would run on from this chunk into those still in the pool.
      chunk->next = nullptr;
      return chunk;
    }
  }
  void* memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  return new (memory) Chunk{nullptr, size};
}

void JsonArena::ReturnChunks(Chunk* chunk) {
  while (chunk) {
    Chunk* next = chunk->next;
    if (chunk->size >= kSmallestPooled) {
      std::lock_guard lock(pool.mutex);
      if (pool.bytes + chunk->size <= kLargestPool) {
        void*& first = pool.free[std::countr_zero(chunk->size)];
        chunk->next = static_cast<Chunk*>(first);
        first = chunk;
        pool.bytes += chunk->size;
        chunk = next;
        continue;
      }
    }
    std::free(chunk);
    chunk = next;
  }
}

void JsonArena::Keep(JsonArena* other) {
  // Only the newest entry is compared. The surplus reference can go at once, as that entry holds
  // another.
  if (kept_ && kept_->arena == other) return Release(other);
  kept_ = new (Allocate(sizeof(Kept))) Kept{kept_, other};
}

// Arenas can form long chains, so the ones that end are listed instead of freed recursively.
void JsonArena::Release(JsonArena* arena) {
  // Acquire and release order make the other threads' last uses happen before the memory is freed.
  if (arena->references_.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
  while (arena) {
    JsonArena* dead = arena->nextDead_;
    for (const Kept* kept = arena->kept_; kept; kept = kept->next) {
      if (kept->arena->references_.fetch_sub(1, std::memory_order_acq_rel) != 1) continue;
      kept->arena->nextDead_ = dead;
      dead = kept->arena;
    }
    // The arena and its kept list lie in these chunks, so nothing of them may be read afterwards.
    ReturnChunks(arena->chunks_);
    arena = dead;
  }
}

}  // namespace velkor
