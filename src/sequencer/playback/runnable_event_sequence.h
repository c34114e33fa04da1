#pragma once

#include "base/async/task_loop.h"
#include "sequencer/playback/event_executor.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// Events to raise one after another, gathered while a feature reads a server's result. Those without sequences are
/// skipped.
class RunnableEventSequence {
 public:
  using Params = IEventExecutor::Params;
  explicit RunnableEventSequence(IEventExecutor& executor) : executor_(executor) {}

  void Add(EventName event, Params params) {
    items_.push_back({std::string(event), [params = std::move(params)] { return std::vector{params}; }, false});
  }
  /// Once for each set of parameters, as the group type of the event's sequence says.
  void AddGrouped(EventName event, std::vector<Params> params) {
    AddGrouped(event, [params = std::move(params)] { return params; });
  }
  /// The same with parameters that depend on what the events before it change.
  void AddGrouped(EventName event, std::function<std::vector<Params>()> makeParams) {
    items_.push_back({std::string(event), std::move(makeParams), true});
  }
  /// Runs a copy, so the list may be destroyed meanwhile.
  TaskHandle Execute(CoroutineRunner& runner) const { return runner.Start(CoExecute(executor_, items_)); }
  TaskHandle Execute(TaskScope& owner) const { return owner.Start(CoExecute(executor_, items_)); }
  /// Whether all events would be done at once.
  bool IsInstant() const;

 private:
  struct Item {
    std::string event;
    std::function<std::vector<Params>()> makeParams;
    bool isGrouped;
  };
  static Task<> CoExecute(IEventExecutor& executor, std::vector<Item> items);

  IEventExecutor& executor_;
  std::vector<Item> items_;
};

}  // namespace velkor::sequencer
