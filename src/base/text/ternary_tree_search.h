#pragma once

#include "base/log/static_logger.h"
#include "base/text/letter_case.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// A ternary search tree: a multimap from text keys, for prefix lookups. Keys are compared without regard to ASCII
/// case, and come out sorted. An empty key or prefix logs an error and finds nothing.
template <class T>
class TernaryTreeSearch {
 public:
  /// The number of keys.
  size_t Count() const { return count_; }

  void Add(std::string_view key, T value) {
    if (key.empty()) return QvLog::LogError("Can't add null or empty string to the Tree!");
    if (nodes_.empty()) nodes_.emplace_back(Fold(key[0]));
    size_t at = 0;
    for (size_t i = 0;;) {
      const Side side = SideOf(key[i], nodes_[at]);
      if (side == &Node::mid && ++i == key.size()) break;
      if (nodes_[at].*side == kNone) {
        nodes_[at].*side = nodes_.size();
        nodes_.emplace_back(Fold(key[i]));
      }
      at = nodes_[at].*side;
    }
    if (nodes_[at].values.empty()) {
      nodes_[at].key = key;
      ++count_;
    }
    nodes_[at].values.push_back(std::move(value));
  }

  /// Whether it is a key or the prefix of one.
  bool Contains(std::string_view key) const { return Get(key) != nullptr; }
  /// The key's values in the order they were added, or null. Valid until the next `Add`.
  const std::vector<T>* operator[](std::string_view key) const {
    const Node* node = Get(key);
    return node && !node->values.empty() ? &node->values : nullptr;
  }

  /// As they were first added.
  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    Walk(nodes_.empty() ? kNone : 0, [&](const Node& node) { keys.push_back(node.key); });
    return keys;
  }
  /// The keys that start with the prefix.
  std::vector<std::string> GetPrefixMatches(std::string_view prefix) const {
    std::vector<std::string> keys;
    if (prefix.empty()) QvLog::LogError("Can't search prefix match on empty or null string! Please pass a valid value");
    WalkPrefix(prefix, [&](const Node& node) { keys.push_back(node.key); });
    return keys;
  }
  /// The values of those keys.
  std::vector<T> PrefixSearch(std::string_view prefix) const {
    std::vector<T> values;
    if (prefix.empty()) QvLog::LogError("Can't search for index keys with a null or empty prefix!");
    WalkPrefix(prefix, [&](const Node& node) { values.insert(values.end(), node.values.begin(), node.values.end()); });
    return values;
  }

 private:
  static constexpr size_t kNone = static_cast<size_t>(-1);
  struct Node {
    explicit Node(unsigned char c) : c(c) {}
    unsigned char c;
    size_t left = kNone, mid = kNone, right = kNone;
    std::string key;        // where one ends
    std::vector<T> values;  // likewise
  };
  using Side = size_t Node::*;

  static unsigned char Fold(char c) { return static_cast<unsigned char>(ToLower(c)); }
  static Side SideOf(char c, const Node& node) {
    return Fold(c) < node.c ? &Node::left : Fold(c) > node.c ? &Node::right : &Node::mid;
  }

  const Node* Get(std::string_view key) const {
    if (key.empty()) QvLog::LogError("Can't search for a null or empty string!");
    for (size_t at = 0, i = 0; at < nodes_.size() && i < key.size();) {
      const Side side = SideOf(key[i], nodes_[at]);
      if (side == &Node::mid && ++i == key.size()) return &nodes_[at];
      at = nodes_[at].*side;
    }
    return nullptr;
  }

  /// Visits the nodes where keys end, in order. Without recursion, as the tree is as deep as its longest key.
  template <class Visit>
  void Walk(size_t root, Visit visit) const {
    std::vector<std::pair<size_t, bool>> stack{{root, false}};  // with whether its left side is done
    while (!stack.empty()) {
      const auto [at, isLeftDone] = stack.back();
      stack.pop_back();
      if (at == kNone) continue;
      const Node& node = nodes_[at];
      if (!isLeftDone) {
        stack.insert(stack.end(), {{node.right, false}, {node.mid, false}, {at, true}, {node.left, false}});
      } else if (!node.values.empty()) {
        visit(node);
      }
    }
  }
  template <class Visit>
  void WalkPrefix(std::string_view prefix, Visit visit) const {
    const Node* node = prefix.empty() ? nullptr : Get(prefix);
    if (!node) return;
    if (!node->values.empty()) visit(*node);
    Walk(node->mid, visit);
  }

  std::vector<Node> nodes_;  // the root first
  size_t count_ = 0;
};

}  // namespace velkor
