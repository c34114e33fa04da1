#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/enum_names.h"
#include "games/forward.h"

#include <functional>
#include <utility>

namespace velkor::games {

enum class IndexedEventType { Ascending };
ENUM_NAMES(IndexedEventType, Ascending)

struct IndexedEvent {
  IndexedEventType type = IndexedEventType::Ascending;
  int interval = 0;  // in milliseconds
};
void Describe(Fields& f, IndexedEvent& e);

/// Calls a listener with 0, 1, 2 … at a fixed pace. A slow frame delays one index, not the later ones.
class IndexedEventChoreographer {
 public:
  explicit IndexedEventChoreographer(CoroutineRunner& runner) : runner_(runner), tasks_(runner) {}

  /// Replaces the previous listener.
  void AddListener(std::function<void(int index)> listener) { listener_ = std::move(listener); }
  /// Ends right after the last index.
  TaskHandle Run(const IndexedEvent& config, int indexCount);

 private:
  Task<> CoAscend(float interval, int indexCount);

  CoroutineRunner& runner_;
  std::function<void(int)> listener_;
  TaskScope tasks_;
};

}  // namespace velkor::games
