/*
 * Gives each entity a slot and the slot's generation.
 */
#include "engine/ref.h"

namespace velkor {
namespace {

constinit std::vector<uint32_t> freeSlots;

}  // namespace

namespace detail {
constinit std::vector<uint32_t> generations;
}

Entity::Entity() {
  if (freeSlots.empty()) {
    slot_ = static_cast<uint32_t>(detail::generations.size());
    detail::generations.push_back(0);
  } else {
    slot_ = freeSlots.back();
    freeSlots.pop_back();
  }
  generation_ = detail::generations[slot_];
}

Entity::~Entity() { Die(); }

void Entity::Die() {
  if (!IsAlive()) return;
  // Raised before the slot is free again: whoever held it with generation 0 is dead, and the next
  // entity there gets 1.
  ++detail::generations[slot_];
  freeSlots.push_back(slot_);
}

}  // namespace velkor
