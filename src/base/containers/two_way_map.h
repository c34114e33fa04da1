/*
 * Keeps one-to-one pairs in two maps, one for each direction, so that a lookup from either side is
 * a search by key. Adding and removing change both maps together.
 */
#pragma once

#include <fmt/format.h>

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace velkor {

/// Pairs that can be looked up by either side.
template <class F, class B>
class TwoWayMap {
 public:
  /// Throws when either key is present.
  void Add(const F& forward, const B& backward) {
    // Both checks come before the first insertion, so a refused pair leaves both maps as they
    // were.
    if (ContainsForward(forward)) throw std::invalid_argument(Message("Forward", forward, "already exists"));
    if (ContainsBackward(backward)) throw std::invalid_argument(Message("Backward", backward, "already exists"));
    forward_.emplace(forward, backward);
    backward_.emplace(backward, forward);
  }

  bool ContainsForward(const F& key) const { return forward_.contains(key); }
  bool ContainsBackward(const B& key) const { return backward_.contains(key); }

  // These throw for a key that is absent.
  const B& Forward(const F& key) const { return At("Forward", forward_, key); }
  const F& Backward(const B& key) const { return At("Backward", backward_, key); }
  // The key is a copy because RemoveBackward passes a reference into `backward_`, whose entry the
  // first erase destroys before the second needs the key.
  void RemoveForward(F key) {
    // For an absent key, Forward throws before anything is erased.
    backward_.erase(Forward(key));
    forward_.erase(key);
  }
  void RemoveBackward(const B& key) { RemoveForward(Backward(key)); }

 private:
  template <class Key>
  static std::string Message(std::string_view side, const Key& key, std::string_view problem) {
    // fmt doesn't format pointers to objects directly, so their address is printed.
    if constexpr (std::is_pointer_v<Key>) {
      return fmt::format("{} key '{}' {}.", side, fmt::ptr(key), problem);
    } else {
      return fmt::format("{} key '{}' {}.", side, key, problem);
    }
  }
  template <class Key, class Value>
  static const Value& At(std::string_view side, const std::map<Key, Value>& map, const Key& key) {
    const auto found = map.find(key);
    if (found == map.end()) throw std::out_of_range(Message(side, key, "not found"));
    return found->second;
  }

  std::map<F, B> forward_;
  std::map<B, F> backward_;
};

}  // namespace velkor
