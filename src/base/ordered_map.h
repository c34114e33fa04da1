#pragma once

#include <cstddef>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

namespace velkor {

/// The house's map for what comes from documents: entries keep the order in which they were added.
/// Adding and removing entries invalidates references to them.
template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<Key, Value>;
  using Entries = std::vector<Entry>;

  OrderedMap() = default;
  /// Their keys must differ.
  explicit OrderedMap(Entries entries) : entries_(std::move(entries)) {}
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }

  // Keys may be looked up by anything that compares with them, such as a string_view.
  template <class K>
  Value* Find(const K& key) {
    for (Entry& entry : entries_) {
      if (entry.first == key) return &entry.second;
    }
    return nullptr;
  }
  template <class K>
  const Value* Find(const K& key) const {
    return const_cast<OrderedMap*>(this)->Find(key);
  }
  template <class K>
  bool Contains(const K& key) const {
    return Find(key) != nullptr;
  }
  /// Throws std::out_of_range for a key that isn't there.
  template <class K>
  const Value& At(const K& key) const {
    if (const Value* value = Find(key)) return *value;
    throw std::out_of_range("the key is not in the map");
  }

  /// The entry of that key, added at the end if there was none.
  template <class K>
  Value& operator[](const K& key) {
    if (Value* value = Find(key)) return *value;
    return entries_.emplace_back(Key(key), Value()).second;
  }
  template <class K>
  bool Remove(const K& key) {
    return std::erase_if(entries_, [&](const Entry& entry) { return entry.first == key; }) > 0;
  }
  void Clear() { entries_.clear(); }

  size_t Size() const { return entries_.size(); }
  bool IsEmpty() const { return entries_.empty(); }
  std::span<Entry> All() { return entries_; }
  std::span<const Entry> All() const { return entries_; }

  // `for (auto& [key, value] : map)`; keys must stay as they are.
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

  bool operator==(const OrderedMap&) const = default;

 private:
  Entries entries_;
};

}  // namespace velkor
