#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace velkor {

/// Base of small shared objects that stay on one thread; kept by `Shared<T>`.
class RefCounted {
 public:
  RefCounted() = default;
  RefCounted(const RefCounted&) = delete;
  RefCounted& operator=(const RefCounted&) = delete;

 protected:
  virtual ~RefCounted() = default;

 private:
  template <class T>
  friend class Shared;
  uint32_t references_ = 0;
};

/// A counted pointer to a `RefCounted` object: one word, no atomic operations.
template <class T>
class Shared {
 public:
  Shared() = default;
  explicit Shared(T* object) : object_(object) { Add(); }
  Shared(const Shared& other) : object_(other.object_) { Add(); }
  Shared(Shared&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Shared(const Shared<U>& other) : Shared(other.Get()) {}
  Shared& operator=(Shared other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }
  ~Shared() {
    if (object_ && --static_cast<RefCounted*>(object_)->references_ == 0) delete static_cast<RefCounted*>(object_);
  }

  T* Get() const { return object_; }
  /// Whether nobody else holds the object.
  bool IsOnlyOne() const { return object_ && static_cast<const RefCounted*>(object_)->references_ == 1; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  explicit operator bool() const { return object_ != nullptr; }
  bool operator==(const Shared& other) const { return object_ == other.object_; }

 private:
  void Add() {
    if (object_) ++static_cast<RefCounted*>(object_)->references_;
  }

  T* object_ = nullptr;
};

}  // namespace velkor
