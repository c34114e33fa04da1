/*
 * Changes a JSON tree without disturbing other values that share parts of it. Setting, appending
 * and removing first go through Reserve, which puts the nodes of this one level into an unshared
 * arena with enough space; only then are nodes written. Deeper levels stay shared, kept alive by
 * the arena that refers to them. Replaced and removed entries leave their memory behind, and a
 * waste count tells Reserve when to copy the level afresh.
 */
#include "base/json/json.h"
#include "base/json/json_arena.h"
#include "base/json/json_keys.h"

#include <algorithm>

namespace velkor {

namespace {

/// Copies the nodes of one level into an arena of their own. Texts are copied too; what lies deeper is shared.
void CopyNodes(const JsonNode* from, JsonNode* to, uint32_t count, JsonArena& arena) {
  for (uint32_t i = 0; i < count; ++i) {
    to[i] = from[i];
    if (!to[i].IsInBlock()) continue;
    if (to[i].kind == JsonKind::Text || to[i].kind == JsonKind::Number) {
      to[i].SetBlock(arena.CopyText(from[i].Characters()), from[i].BlockSize());
    } else {
      JsonArena* owner = JsonArena::Of(from[i].Block());
      // Keep takes over a reference, so one is added for it first; the source goes on holding its
      // own.
      owner->Retain();
      arena.Keep(owner);
    }
  }
}

}  // namespace

/// Makes this an array or object whose nodes nobody else sees, with space for that many.
void Json::Reserve(JsonKind kind, uint32_t nodes) {
  if (node_.kind != kind) {
    *this = Json();
    node_.kind = kind;
  }
  constexpr uint32_t kFewest = 8, kSomeWaste = 16;
  const uint32_t size = node_.BlockSize();
  const uint32_t used = kind == JsonKind::Object ? size * 2 : size;
  JsonArena* arena = node_.IsInBlock() ? JsonArena::Of(node_.Block()) : nullptr;
  const uint32_t capacity = arena ? JsonArena::CapacityOf(node_.Nodes()) : 0;
  // Too much waste counts like sharing: with 4 items, a count of 21 exceeds 4 + 16, and the live
  // nodes move to a new arena.
  const bool isOwn = arena && !arena->IsShared() && arena->Waste() <= used + kSomeWaste;
  if (isOwn && nodes <= capacity) return;

  // Growth doubles the space: a ninth item for a full block of 8 gives max(9, 16, 8) = 16 nodes.
  if (nodes > capacity) nodes = std::max({nodes, capacity * 2, kFewest});
  nodes = std::max(nodes, used);
  if (!isOwn) arena = JsonArena::Make(nodes * sizeof(JsonNode));
  JsonNode* copy = arena->NodeBlock(nodes, kind == JsonKind::Object ? JsonKeys::SlotsFor(nodes / 2) : 0);
  if (isOwn) {
    // The arena stays the same and already holds the texts and nested arenas, so bare nodes
    // suffice.
    std::copy_n(node_.Nodes(), used, copy);
  } else {
    CopyNodes(node_.Nodes(), copy, used, *arena);
    // Must follow the copying, as it may free the nodes that were just read.
    if (node_.IsInBlock()) Release();
  }
  node_.SetBlock(copy, size);
  // The table lies with its block, so a new block needs its own filled.
  if (kind == JsonKind::Object) JsonKeys::Index(copy, size);
}

/// Moves the value into one of this value's own nodes.
void Json::Put(size_t place, Json value) {
  // Needs a block, hence Reserve beforehand. The value's reference passes to this arena; emptying
  // its node below keeps it from being given up twice.
  if (value.node_.IsInBlock()) JsonArena::Of(node_.Block())->Keep(JsonArena::Of(value.node_.Block()));
  node_.Nodes()[place] = std::exchange(value.node_, {});
}

Json& Json::Set(std::string_view key, Json value) {
  if (value.IsMissing()) {
    Remove(key);
    return *this;
  }
  const auto size = static_cast<uint32_t>(IsObject() ? Size() : 0);
  const size_t index = JsonKeys::Find(node_.Nodes(), size, key, LetterCase::Exact);
  if (index != JsonKeys::kNotFound) {
    // The copy keeps the order of members, so the index found before still holds. The key isn't
    // read after this, since its text may be gone.
    Reserve(JsonKind::Object, size * 2);
    if (node_.Nodes()[index * 2 + 1].IsInBlock()) ++JsonArena::Of(node_.Block())->Waste();
    Put(index * 2 + 1, std::move(value));
  } else {
    Json name(key);  // first: the key may be a text of this very tree
    Reserve(JsonKind::Object, size * 2 + 2);
    Put(size * 2, std::move(name));
    Put(size * 2 + 1, std::move(value));
    node_.SetBlock(node_.Block(), size + 1);
    JsonKeys::IndexLast(node_.Nodes(), size + 1);
  }
  return *this;
}

Json& Json::Append(Json item) {
  // An item that is missing still takes up a place, as null.
  if (item.IsMissing()) item = nullptr;
  const auto size = static_cast<uint32_t>(IsArray() ? Size() : 0);
  Reserve(JsonKind::Array, size + 1);
  Put(size, std::move(item));
  node_.SetBlock(node_.Block(), size + 1);
  return *this;
}

void Json::Remove(std::string_view key) {
  if (!IsObject()) return;
  const size_t index = JsonKeys::Find(node_.Nodes(), node_.BlockSize(), key, LetterCase::Exact);
  if (index == JsonKeys::kNotFound) return;
  RemoveNodes(index * 2, 2);
  // Members behind the gap have new numbers, so the whole table is filled again.
  JsonKeys::Index(node_.Nodes(), node_.BlockSize());
}

void Json::Remove(size_t index) {
  if (IsArray() && index < Size()) RemoveNodes(index, 1);
}

// The count is in nodes per entry: 1 for an item, 2 for a member. Removing the second of three
// members moves nodes 4 and 5 to places 2 and 3.
void Json::RemoveNodes(size_t first, uint32_t count) {
  const uint32_t size = node_.BlockSize();
  Reserve(node_.kind, size * count);
  ++JsonArena::Of(node_.Block())->Waste();
  JsonNode* nodes = node_.Nodes();
  std::copy(nodes + first + count, nodes + size * count, nodes + first);
  node_.SetBlock(nodes, size - 1);
}

}  // namespace velkor
