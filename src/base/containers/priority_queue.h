#pragma once

#include <deque>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <utility>

namespace velkor {

/// Gives out the value of the highest priority first, and those of one priority in the order in which they came.
template <class Value>
class PriorityQueue {
 public:
  bool IsEmpty() const { return levels_.empty(); }
  void Enqueue(Value value, int priority) { levels_[priority].push_back(std::move(value)); }
  /// Empty when there is none.
  std::optional<Value> Dequeue() {
    if (IsEmpty()) return std::nullopt;
    const auto highest = levels_.begin();
    Value value = std::move(highest->second.front());
    highest->second.pop_front();
    if (highest->second.empty()) levels_.erase(highest);
    return value;
  }
  /// Takes the value out wherever it is.
  void Remove(const Value& value) {
    for (auto level = levels_.begin(); level != levels_.end();) {
      std::erase(level->second, value);
      level = level->second.empty() ? levels_.erase(level) : std::next(level);
    }
  }
  void Clear() { levels_.clear(); }

 private:
  std::map<int, std::deque<Value>, std::greater<>> levels_;
};

}  // namespace velkor
