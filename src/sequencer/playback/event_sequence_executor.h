#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_sequence.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// The sequences that a context knows, by where they come from.
class EventSequenceLibraries {
 public:
  /// `sequences` usually points into the document that holds them.
  void AddEventSequenceLibrary(std::shared_ptr<const EventSequences> sequences, EventSequenceSource source);
  void RemoveEventSequenceLibrary(const std::shared_ptr<const EventSequences>& sequences);
  /// One from each library that has the event, in the order in which they were added.
  std::vector<std::shared_ptr<const EventSequence>> GetEvents(std::string_view eventName,
                                                              EventSequenceSource source) const;

 private:
  std::vector<std::pair<EventSequenceSource, std::shared_ptr<const EventSequences>>> libraries_;
};

/// Whether a feature's configuration and state have been loaded.
class IReadyVerifier {
 public:
  virtual ~IReadyVerifier() = default;
  virtual bool IsReady() const = 0;
};

/// Plays the sequences that configuration has for an event, one after another if there are several. Before the feature
/// is ready its events do nothing.
class EventSequenceExecutor final : public IEventExecutor {
 public:
  /// Without `ready` it always is.
  INJECT(EventSequenceExecutor(CoroutineRunner& runner, EventSequencer& sequencer,
                               const EventSequenceLibraries& libraries, ICommonEventParamsFactory& factory,
                               const IReadyVerifier* ready));

  TaskHandle DoEvent(EventName event, Params params, EventSequenceSource source) override;
  TaskHandle DoEvent(EventName event, EventSequenceSource source) override;
  TaskHandle DoEvents(EventName event, std::vector<Params> params, EventSequenceSource source) override;
  void DoEventInstantly(EventName event, Params params, EventSequenceSource source) override;
  void FastForwardEvent(EventName event) override;
  TaskHandle WaitForFinish(EventName event) override;
  bool HasEvent(EventName event, EventSequenceSource source) const override;
  bool IsInstant(EventName event, const Params& params, EventSequenceSource source) const override;

 private:
  using Sequences = std::vector<std::shared_ptr<const EventSequence>>;
  bool IsReady() const { return !ready_ || ready_->IsReady(); }
  Task<> CoPlayAll(std::string event, Sequences sequences, Params params);

  CoroutineRunner& runner_;
  EventSequencer& sequencer_;
  const EventSequenceLibraries& libraries_;
  ICommonEventParamsFactory& factory_;
  const IReadyVerifier* ready_;
};

}  // namespace velkor::sequencer
