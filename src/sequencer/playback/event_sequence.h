#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"
#include "sequencer/forward.h"
#include "sequencer/params/requirement.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

/// What is to happen when an event is raised, as configuration describes it:
///
///   {"Id": "Open", "Root": "a", "Items": [
///     {"Id": "a", "DelayMS": 200, "Method": "AlphaTo", "NextItems": ["b"],
///      "RequiredEventParams": [{"Key": "Amount", "ComparisonType": ">", "Value": "0"}],
///      "MethodParams": {"Target": "Panel/Title", "Alpha": "1", "Duration": 500}},
///     {"Id": "b", "Method": "SetText", "MethodParams": {"Target": "@Target", "Text": "Win @{Amount}"}}]}
namespace velkor::sequencer {

/// Whether there is an expression anywhere in it.
bool HasExpressions(const Json& json);

/// The parameters of an item's action, with their expressions.
class MethodParams {
 public:
  MethodParams() = default;
  explicit MethodParams(Json values);

  const Json& Values() const { return values_; }
  /// With what the expressions stand for now.
  Json Evaluate(const PassthroughParamsReplacer& replacer, const EventParams& params) const;
  bool operator==(const MethodParams&) const = default;

 private:
  Json values_;
  bool hasExpressions_ = false;
};

struct RandomNextItemConfig {
  std::string itemId;
  float weight = 0;  // relative to the others of its group
  bool operator==(const RandomNextItemConfig&) const = default;
};
void Describe(Fields& f, RandomNextItemConfig& c);

struct EventSequenceItem {
  std::vector<Requirement> requiredEventParams;  // or else it is left out, with all that follows from it
  int delayMS = 0;
  std::string method;  // empty: only a delay, or a place where others meet
  MethodParams methodParams;
  // What follows when the action has ended: all of these, and one of each group.
  std::vector<std::string> nextItems;
  std::vector<std::vector<RandomNextItemConfig>> randomNextItems;
};
void Describe(Fields& f, EventSequenceItem& i);

/// How a sequence is played for an event that is raised with several sets of parameters.
enum class EventSequenceGroupType : int32_t {
  Sequential,  // one after another
  Iterative,   // begun one after another, `iterativeDelayMS` apart; only the last one is waited for
  Parallel,    // all at once
  Instant,     // all at once, and nobody waits
};
ENUM_NAMES(EventSequenceGroupType, Sequential, Iterative, Parallel, Instant)

struct EventSequence {
  std::string rootItem;
  /// The run counts as finished as soon as the actions of all items of one set have ended. What is left goes on.
  std::vector<std::set<std::string>> doneFlagList;
  OrderedMap<std::string, EventSequenceItem> items;
  EventSequenceGroupType groupType = EventSequenceGroupType::Sequential;
  int iterativeDelayMS = 0;

  /// The asset bundles whose templates and sounds the items name.
  std::set<std::string> GetRequiredBundles() const;
};
void Describe(Fields& f, EventSequence& s);

using EventSequences = OrderedMap<std::string, EventSequence>;

}  // namespace velkor::sequencer

namespace velkor {

template <>
struct JsonForm<sequencer::MethodParams> {
  static void Read(FieldContext& context, const Json& json, sequencer::MethodParams& params);
  static Json Write(FieldContext& context, const sequencer::MethodParams& params);
};

}  // namespace velkor
