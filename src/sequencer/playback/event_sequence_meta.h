#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "sequencer/playback/event_sequence.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

namespace velkor::sequencer {

/// Which values of its event a sequence reads, so that costly ones need not be worked out for nothing.
class EventSequenceMeta {
 public:
  /// Reads anything.
  EventSequenceMeta() = default;
  explicit EventSequenceMeta(const EventSequence& sequence);

  bool Reads(std::string_view name) const { return readsAnything_ || required_.contains(name); }

 private:
  void AddExpressions(const Json& json);

  bool readsAnything_ = true;  // also where a variable holds a name
  std::set<std::string, std::less<>> required_;
};

/// The same for whole configurations, by their ids and the names of their events.
class EventSequenceMetaModel {
 public:
  INJECT(EventSequenceMetaModel(Named<Logger, "OMBRANT"> log)) : log_(log) {}

  /// Takes the place of what there was for that id.
  void ParseEventSequences(std::string_view configId, const EventSequences& sequences);
  const EventSequenceMeta& GetEventSequenceMeta(std::string_view configId, std::string_view eventName) const;

 private:
  OrderedMap<std::string, OrderedMap<std::string, EventSequenceMeta>> metas_;
  EventSequenceMeta anything_;
  Logger& log_;
};

}  // namespace velkor::sequencer
