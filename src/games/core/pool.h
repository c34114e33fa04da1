#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

namespace velkor::games {

/// Hands out reusable objects, the earliest added first, and takes them back. `T` is a handle such as a pointer or a
/// `Ref`: the pool doesn't own the objects. A call that throws changes nothing.
template <class T>
class Pool {
 public:
  /// Replaces the content; all of these are free.
  void Populate(const std::vector<T>& objects) {
    entries_.emplace();
    for (const T& object : objects) entries_->push_back({object, true});
  }

  /// From now on an empty pool creates another object instead of throwing.
  void SetAutoExpanding(std::function<T()> createPooledObject) { create_ = std::move(createPooledObject); }

  T GetPooled() {
    Require("Cannot Get Pooled before Populating.");
    if (const auto entry = std::ranges::find_if(*entries_, &Entry::isInPool); entry != entries_->end()) {
      entry->isInPool = false;
      return entry->object;
    }
    if (!create_) throw std::logic_error("Cannot get pooled because pool is empty.");
    T object = create_();
    entries_->push_back({object, false});
    return object;
  }

  /// Adopts an object that it doesn't know.
  void ReturnToPool(const T& object) {
    if (!object) throw std::invalid_argument("component");
    Require("Cannot Return to Pool before Populating.");
    const auto entry = Find(object);
    if (entry == entries_->end()) return entries_->push_back({object, true});
    if (entry->isInPool) throw std::invalid_argument("Cannot return an object because it is already in the pool.");
    entry->isInPool = true;
  }

  /// Tracks an object that was created elsewhere and is in use.
  void AddInUseObjectToPool(const T& object) {
    Require("Cannot add to pool before Populating.");
    if (Find(object) == entries_->end()) entries_->push_back({object, false});
  }

  /// Whether it is free or in use.
  void RemoveFromPool(const T& object) {
    if (!object) throw std::invalid_argument("component");
    Require("Cannot remove from pool before Populating.");
    const auto entry = Find(object);
    if (entry == entries_->end()) {
      throw std::invalid_argument("Cannot remove object from pool because it is not in the pool.");
    }
    entries_->erase(entry);
  }

  /// Whether the object is known and free.
  bool IsInPool(const T& object) const {
    return entries_ && std::ranges::any_of(*entries_, [&](const Entry& e) { return e.isInPool && e.object == object; });
  }

  /// Free and in use.
  std::vector<T> GetAll() const {
    Require("Cannot get all before Populating.");
    std::vector<T> all;
    for (const Entry& entry : *entries_) all.push_back(entry.object);
    return all;
  }

 private:
  struct Entry {
    T object;
    bool isInPool;
  };

  void Require(const char* message) const {
    if (!entries_) throw std::logic_error(message);
  }
  auto Find(const T& object) { return std::ranges::find(*entries_, object, &Entry::object); }

  std::optional<std::vector<Entry>> entries_;
  std::function<T()> create_;
};

}  // namespace velkor::games
