#pragma once

#include "base/reflect/message.h"

#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <vector>

namespace velkor {

namespace detail {
/// The generation that lives in each slot now; a slot is used again with the next one.
extern constinit std::vector<uint32_t> generations;

[[noreturn]] void FailOnEmptyRef(bool isDestroyed);
}  // namespace detail

/// What a `Ref` can point to: scene objects and their components.
class Entity : public MessageTarget {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  /// False from the moment it is destroyed; its memory lasts to the end of the frame.
  bool IsAlive() const { return detail::generations[slot_] == generation_; }

 protected:
  Entity();
  ~Entity() override;
  /// From now on references read empty.
  void Die();

 private:
  template <class T>
  friend class Ref;
  uint32_t slot_, generation_;
};

/// A pointer that reads as null once the object has been destroyed, and can tell "gone" from "never set".
/// `T` may also be an interface that a component implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}              // NOLINT
  Ref(T& object) : Ref(&object) {}    // NOLINT
  Ref(T* object) : object_(object) {  // NOLINT
    if (!object) return;
    const Entity* entity;
    if constexpr (std::is_base_of_v<Entity, T>) {
      entity = object;
    } else {
      entity = dynamic_cast<const Entity*>(object);
    }
    slot_ = entity->slot_;
    generation_ = entity->generation_;
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : object_(other.object_), slot_(other.slot_), generation_(other.generation_) {}  // NOLINT

  T* Get() const { return object_ && detail::generations[slot_] == generation_ ? object_ : nullptr; }
  /// Aborts the program, in every build, when the reference is empty or its object is destroyed.
  T* operator->() const {
    T* object = Get();
    if (!object) detail::FailOnEmptyRef(object_ != nullptr);
    return object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool IsGone() const { return object_ && !Get(); }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }

 private:
  template <class U>
  friend class Ref;
  T* object_ = nullptr;
  uint32_t slot_ = 0, generation_ = 0;
};

}  // namespace velkor
