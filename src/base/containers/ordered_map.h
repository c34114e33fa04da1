#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

namespace detail {

/// Finds the keys of a map by hash, once there are more than a few. The map keeps the keys; they are told apart from
/// their values by the distance between two, so that maps of different values share this code.
template <class Key>
class KeyIndex {
 public:
  using Wanted = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;
  struct Keys {
    const void* first;
    size_t distance;
    size_t count;
  };
  static constexpr size_t kNotFound = SIZE_MAX;

  size_t Find(const Wanted& key, const Keys& keys) const;
  /// The last key is new.
  void Add(const Keys& keys);
  void Rebuild(const Keys& keys);

 private:
  static const Key& At(const Keys& keys, size_t index) {
    return *reinterpret_cast<const Key*>(static_cast<const char*>(keys.first) + index * keys.distance);
  }
  size_t SlotOf(const Wanted& key) const { return std::hash<Wanted>()(key) * kMix >> shift_; }
  void Insert(const Keys& keys, size_t index);

  static constexpr size_t kMix = 0x9E37'79B9'7F4A'7C15;  // standard hashes of numbers are the numbers
  std::vector<uint32_t> slots_;                          // a key's index + 1
  int shift_ = 0;
};
extern template class KeyIndex<std::string>;

}  // namespace detail

/// The map for what comes from documents: entries keep the order in which they were added.
/// Adding and removing entries invalidates references to them.
template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<Key, Value>;
  using Wanted = typename detail::KeyIndex<Key>::Wanted;  // keys that are texts are looked up by string_view

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }

  /// Null when there is none.
  Value* Find(const Wanted& key) {
    const size_t index = index_.Find(key, Keys());
    return index < entries_.size() ? &entries_[index].second : nullptr;
  }
  const Value* Find(const Wanted& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Wanted& key) const { return Find(key) != nullptr; }
  /// Throws `std::out_of_range` for a key that isn't there.
  const Value& At(const Wanted& key) const {
    if (const Value* value = Find(key)) return *value;
    throw std::out_of_range("The key is not in the map.");
  }

  /// The value of that key, added at the end if there was none.
  Value& operator[](const Wanted& key) {
    if (Value* value = Find(key)) return *value;
    entries_.emplace_back(Key(key), Value());
    index_.Add(Keys());
    return entries_.back().second;
  }
  bool Remove(const Wanted& key) {
    const size_t index = index_.Find(key, Keys());
    if (index >= entries_.size()) return false;
    entries_.erase(entries_.begin() + static_cast<ptrdiff_t>(index));
    index_.Rebuild(Keys());
    return true;
  }
  void Clear() { *this = OrderedMap(); }

  size_t Size() const { return entries_.size(); }
  bool IsEmpty() const { return entries_.empty(); }

  // `for (auto& [key, value] : map)`. Keys must stay as they are.
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

  /// Starts again with so many entries, to be filled in place; call `TakeUpKeys` when that is done.
  std::span<Entry> Renew(size_t size) {
    entries_ = std::vector<Entry>(size);
    return entries_;
  }
  void TakeUpKeys() { index_.Rebuild(Keys()); }

  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

 private:
  typename detail::KeyIndex<Key>::Keys Keys() const { return {entries_.data(), sizeof(Entry), entries_.size()}; }

  std::vector<Entry> entries_;
  detail::KeyIndex<Key> index_;
};

namespace detail {

template <class Key>
size_t KeyIndex<Key>::Find(const Wanted& key, const Keys& keys) const {
  if (slots_.empty()) {
    for (size_t index = 0; index < keys.count; ++index) {
      if (At(keys, index) == key) return index;
    }
    return kNotFound;
  }
  for (size_t slot = SlotOf(key); slots_[slot]; slot = (slot + 1) & (slots_.size() - 1)) {
    if (At(keys, slots_[slot] - 1) == key) return slots_[slot] - 1;
  }
  return kNotFound;
}

template <class Key>
void KeyIndex<Key>::Insert(const Keys& keys, size_t index) {
  size_t slot = SlotOf(At(keys, index));
  while (slots_[slot]) slot = (slot + 1) & (slots_.size() - 1);
  slots_[slot] = static_cast<uint32_t>(index + 1);
}

template <class Key>
void KeyIndex<Key>::Add(const Keys& keys) {
  if (keys.count * 2 <= slots_.size()) return Insert(keys, keys.count - 1);
  Rebuild(keys);
}

template <class Key>
void KeyIndex<Key>::Rebuild(const Keys& keys) {
  constexpr size_t kFew = 16;
  slots_.clear();
  if (keys.count <= kFew) return;
  int bits = 0;
  while (size_t{1} << bits < keys.count * 3) ++bits;
  shift_ = 64 - bits;
  slots_.resize(size_t{1} << bits);
  for (size_t index = 0; index < keys.count; ++index) Insert(keys, index);
}

}  // namespace detail
}  // namespace velkor
