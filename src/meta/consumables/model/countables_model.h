#pragma once

#include "base/containers/ordered_map.h"
#include "base/time/date_time.h"
#include "sequencer/params/param_values.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::meta {

struct CountAndDelta {
  int count = 0;
  int delta = 0;  // by the latest reply
  bool operator==(const CountAndDelta&) const = default;
};

/// The counts of one kind of thing, as replies report them. A reply that was requested before the latest accepted one
/// changes nothing. An id that a reply doesn't list keeps its count. `State` has the members `count` and `delta`.
template <class State>
class CountablesModel {
 public:
  using States = OrderedMap<std::string, State>;
  using Param = std::shared_ptr<const sequencer::DictionaryParam>;
  using GetTags = std::function<std::vector<std::string>(std::string_view id)>;

  explicit CountablesModel(GetTags getTags) : getTags_(std::move(getTags)) {}

  /// Those of earlier replies come first.
  const States& GetAll() const { return states_; }
  /// The count of an unknown id is 0.
  State Get(std::string_view id) const { return states_.Contains(id) ? states_.At(id) : State(); }
  /// Counts must stay as they are.
  State* Find(std::string_view id) { return states_.Find(id); }

  /// Of all with that tag together.
  CountAndDelta GetTagged(std::string_view tag) const {
    return Tagged().sums.Contains(tag) ? Tagged().sums.At(tag) : CountAndDelta();
  }
  // The same sums as event parameters.
  const Param& GetTaggedCountersDictionaryParam() const { return Tagged().counts; }
  const Param& GetTaggedUpdatedCounterDeltasDictionaryParam() const { return Tagged().deltas; }

  void UpdateNew(const States& states, DateTime requestedDateTime) {
    if (requestedDateTime < lastUpdated_) return;
    UpdateExisting(requestedDateTime);
    lastUpdated_ = requestedDateTime;
    States all;
    for (auto& [id, state] : states_) {
      if (!states.Contains(id)) all[id] = std::move(state);
    }
    for (const auto& [id, state] : states) all[id] = state;
    states_ = std::move(all);
  }
  /// For a reply that doesn't mention this kind.
  void UpdateExisting(DateTime requestedDateTime) {
    if (requestedDateTime < lastUpdated_) return;
    for (auto& [id, state] : states_) state.delta = 0;
    cache_ = {};
  }
  void Reset() {
    states_.Clear();
    cache_ = {};
  }

 private:
  struct Cache {
    OrderedMap<std::string, CountAndDelta> sums;
    Param counts, deltas;
  };

  const Cache& Tagged() const {
    if (cache_.counts) return cache_;
    for (const auto& [id, state] : states_) {
      const std::vector<std::string> tags = getTags_(id);
      for (const std::string& tag : std::set(tags.begin(), tags.end())) {
        cache_.sums[tag].count += state.count;
        cache_.sums[tag].delta += state.delta;
      }
    }
    cache_.counts = ToParam(&CountAndDelta::count);
    cache_.deltas = ToParam(&CountAndDelta::delta);
    return cache_;
  }
  Param ToParam(int CountAndDelta::* member) const {
    sequencer::DictionaryParam::Map map;
    for (const auto& [tag, sum] : cache_.sums) map[tag] = std::to_string(sum.*member);
    return std::make_shared<sequencer::DictionaryParam>(std::move(map), "0");
  }

  GetTags getTags_;
  States states_;
  DateTime lastUpdated_;
  mutable Cache cache_;
};

}  // namespace velkor::meta
