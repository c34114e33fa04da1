/*
 * Finds the sequences that configuration has for an event and hands them to the sequencer, which
 * does the playing. Libraries are kept in one flat list that is searched by source and event name
 * at each call, so adding or removing one takes effect with the next call. Calls that play,
 * fast-forward or wait test readiness first and otherwise do nothing or return an empty handle;
 * HasEvent and IsInstant answer without testing it.
 */
#include "sequencer/playback/event_sequence_executor.h"

#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequencer.h"

#include <algorithm>

namespace velkor::sequencer {

void EventSequenceLibraries::AddEventSequenceLibrary(std::shared_ptr<const EventSequences> sequences,
                                                     EventSequenceSource source) {
  if (sequences) libraries_.emplace_back(source, std::move(sequences));
}

void EventSequenceLibraries::RemoveEventSequenceLibrary(const std::shared_ptr<const EventSequences>& sequences) {
  // Compares pointers, not contents, so the caller must pass the same pointer that was added. A
  // library that was added twice goes entirely.
  std::erase_if(libraries_, [&](const auto& library) { return library.second == sequences; });
}

std::vector<std::shared_ptr<const EventSequence>> EventSequenceLibraries::GetEvents(std::string_view eventName,
                                                                                    EventSequenceSource source) const {
  std::vector<std::shared_ptr<const EventSequence>> found;
  for (const auto& [from, sequences] : libraries_) {
    if (from != source) continue;
    // Shares ownership of the whole library but points at one sequence in it, so a sequence being
    // played outlives the removal of its library.
    if (const EventSequence* sequence = sequences->Find(eventName)) found.emplace_back(sequences, sequence);
  }
  return found;
}

EventSequenceExecutor::EventSequenceExecutor(CoroutineRunner& runner, EventSequencer& sequencer,
                                             const EventSequenceLibraries& libraries,
                                             ICommonEventParamsFactory& factory, const IReadyVerifier* ready)
    : runner_(runner), sequencer_(sequencer), libraries_(libraries), factory_(factory), ready_(ready) {}

TaskHandle EventSequenceExecutor::DoEvent(EventName event, EventSequenceSource source) {
  // Tested here too, so that the factory isn't asked for parameters before the feature is ready.
  return IsReady() ? DoEvent(event, factory_.CreateEventParams(event), source) : TaskHandle();
}

TaskHandle EventSequenceExecutor::DoEvent(EventName event, Params params, EventSequenceSource source) {
  if (!IsReady()) return {};
  Sequences sequences = libraries_.GetEvents(event, source);
  if (sequences.empty()) return {};
  if (sequences.size() == 1) return sequencer_.DoEvent(event, std::move(sequences[0]), std::move(params));
  // The coroutine may outlive this call, so it gets its own copy of the name. If it ends within
  // Start, the caller gets an empty handle and has nothing to wait for.
  const TaskHandle task = runner_.Start(CoPlayAll(std::string(event), std::move(sequences), std::move(params)));
  return task.IsRunning() ? task : TaskHandle();
}

Task<> EventSequenceExecutor::CoPlayAll(std::string event, Sequences sequences, Params params) {
  for (const auto& sequence : sequences) co_await sequencer_.DoEvent(event, sequence, params);
}

TaskHandle EventSequenceExecutor::DoEvents(EventName event, std::vector<Params> params, EventSequenceSource source) {
  if (!IsReady()) return {};
  return sequencer_.DoEvents(event, libraries_.GetEvents(event, source), std::move(params));
}

void EventSequenceExecutor::DoEventInstantly(EventName event, Params params, EventSequenceSource source) {
  if (!IsReady()) return;
  for (const auto& sequence : libraries_.GetEvents(event, source)) {
    sequencer_.DoEventInstantly(event, sequence, params);
  }
}

void EventSequenceExecutor::FastForwardEvent(EventName event) {
  if (IsReady()) sequencer_.FastForwardEvent(event);
}

TaskHandle EventSequenceExecutor::WaitForFinish(EventName event) {
  return IsReady() ? sequencer_.WaitForFinish(event) : TaskHandle();
}

bool EventSequenceExecutor::HasEvent(EventName event, EventSequenceSource source) const {
  return !libraries_.GetEvents(event, source).empty();
}

bool EventSequenceExecutor::IsInstant(EventName event, const Params& params, EventSequenceSource source) const {
  // Also true when there are no sequences: an event that plays nothing takes no time.
  return std::ranges::all_of(libraries_.GetEvents(event, source),
                             [&](const auto& sequence) { return sequencer_.IsInstant(event, *sequence, *params); });
}

}  // namespace velkor::sequencer
