/*
 * Gives each entity a slot and that slot's current generation, which references compare to learn
 * whether it still lives.
 */
#include "engine/scene/ref.h"

namespace velkor {
namespace {

constinit std::vector<uint32_t> freeSlots;

}  // namespace

namespace detail {

void FailOnEmptyRef(bool isDestroyed) {
  std::fputs(isDestroyed ? "A Ref to a destroyed object was used.\n" : "An empty Ref was used.\n", stderr);
  std::abort();
}
constinit std::vector<uint32_t> generations;
}  // namespace detail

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
  // The destructor calls this again after an earlier `Die`; without the check the slot would be
  // listed as free twice.
  if (!IsAlive()) return;
  ++detail::generations[slot_];
  freeSlots.push_back(slot_);
}

}  // namespace velkor
