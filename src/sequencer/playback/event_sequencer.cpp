/*
 * Plays sequences for raised events. Each raise is counted and announced, becomes a run, and plays
 * at once as far as it can without waiting. A run that is still busy moves into `playing_` and
 * leaves it when it reports itself idle; fast-forwarding and waiting find runs there by event
 * name. Raising for several parameter sets goes through a coroutine that starts the same single
 * raises in the order the group type asks for.
 */
#include "sequencer/playback/event_sequencer.h"

#include "base/random.h"
#include "sequencer/params/event_params.h"

#include <algorithm>
#include <stdexcept>

namespace velkor::sequencer {

EventSequencer::EventSequencer(CoroutineRunner& runner, const ItemActions& actions, EventCounter& counter,
                               EventSequenceSignals& signals, Random& random)
    : services_{runner, actions, signals, random}, counter_(counter), tasks_(runner) {}

// Members are destroyed in reverse order, so `tasks_` goes before `playing_`, whose runs its
// coroutines wait on.
EventSequencer::~EventSequencer() = default;

std::unique_ptr<EventSequenceRun> EventSequencer::MakeRun(std::string_view event, Sequence sequence, Params params) {
  constexpr int kDeepest = 50;
  // With `depth_` 0 for the outermost raise, 50 runs can nest and the 51st raise is refused. The
  // flag then stays set until a raise comes at depth 0, so the outer runs can't raise more on
  // their way back. Without it, an event that raises itself twice would try about 2^50 branches.
  isEndless_ = depth_ > 0 && (isEndless_ || depth_ >= kDeepest);
  if (isEndless_) throw std::runtime_error("Events raise one another without end.");
  if (!params) throw std::invalid_argument("Null Event Params");
  if (!sequence) throw std::invalid_argument("Null Event Sequence");
  // This writes into the caller's object. When several sequences share one set of parameters, it
  // holds the latest count, while `info` keeps the count of this run.
  params->eventCount = counter_.IncrementCount(event);
  EventSequenceInstanceInfo info{std::string(event), params->eventCount};
  services_.signals.startedEventSequence.Dispatch(info, *params);
  return std::make_unique<EventSequenceRun>(services_, std::move(sequence), std::move(params), std::move(info));
}

TaskHandle EventSequencer::DoEvent(std::string_view event, Sequence sequence, Params params) {
  std::unique_ptr<EventSequenceRun> run = MakeRun(event, std::move(sequence), std::move(params));
  ++depth_;
  run->Play();
  --depth_;
  TaskHandle finish;
  // The coroutine refers to the run, so the run must outlive it; `Keep` sees to that. A run can
  // have finished and still not be idle, and is then kept with an empty handle.
  if (!run->HasFinished()) finish = tasks_.Start(run->CoWaitForFinish());
  Keep(std::move(run), finish);
  return finish;
}

void EventSequencer::DoEventInstantly(std::string_view event, Sequence sequence, Params params) {
  // This must come before the new run exists: the older runs reach their end first, and the new
  // one plays on the scene they leave.
  FastForwardEvent(event);
  std::unique_ptr<EventSequenceRun> run = MakeRun(event, std::move(sequence), std::move(params));
  ++depth_;
  run->PlayInstantly();
  --depth_;
  Keep(std::move(run), {});
}

/// Owns the run until it is idle.
void EventSequencer::Keep(std::unique_ptr<EventSequenceRun> run, TaskHandle finish) {
  if (run->IsIdle()) return;
  // The run is found again by address, because its index in `playing_` shifts as others come and
  // go. The address survives the move of the pointer below.
  run->WhenIdle([this, idle = run.get()] {
    const auto place = std::ranges::find(playing_, idle, [](const Playing& playing) { return playing.run.get(); });
    services_.runner.Loop().FreeLater(std::move(place->run));  // the caller is the run itself
    playing_.erase(place);
  });
  playing_.push_back({std::move(run), std::move(finish)});
}

// The runs are gathered first because fast-forwarding can make one idle, which erases it from
// `playing_` and would break a loop over that vector.
void EventSequencer::FastForwardEvent(std::string_view event) {
  std::vector<EventSequenceRun*> runs;  // one that ends meanwhile is freed at the end of the frame
  for (const Playing& playing : playing_) {
    if (playing.run->Event() == event && !playing.run->HasFinished()) runs.push_back(playing.run.get());
  }
  for (EventSequenceRun* run : runs) run->FastForward();
}

// Only handles that run now are taken, so an event raised after this call isn't waited for.
TaskHandle EventSequencer::WaitForFinish(std::string_view event) {
  std::vector<TaskHandle> running;
  for (const Playing& playing : playing_) {
    if (playing.run->Event() == event && playing.finish.IsRunning()) running.push_back(playing.finish);
  }
  return services_.runner.RunInParallel(std::move(running));
}

TaskHandle EventSequencer::DoEvents(std::string_view event, std::vector<Sequence> sequences,
                                    std::vector<Params> params) {
  // The name is copied because the coroutine can outlive the caller's view.
  const TaskHandle task = tasks_.Start(CoDoEvents(std::string(event), std::move(sequences), std::move(params)));
  return task.IsRunning() ? task : TaskHandle();
}

Task<> EventSequencer::CoDoEvents(std::string event, std::vector<Sequence> sequences, std::vector<Params> params) {
  for (const Sequence& sequence : sequences) {
    std::vector<TaskHandle> sideBySide;
    for (size_t i = 0; i < params.size(); ++i) {
      const TaskHandle run = DoEvent(event, sequence, params[i]);
      const bool isLast = i + 1 == params.size();
      switch (sequence->groupType) {
        case EventSequenceGroupType::Instant:
          break;
        case EventSequenceGroupType::Parallel:
          sideBySide.push_back(run);
          break;
        case EventSequenceGroupType::Iterative:
          if (isLast) co_await run;
          if (!isLast && sequence->iterativeDelayMS > 0) co_await RealSeconds(sequence->iterativeDelayMS / 1000.0);
          break;
        case EventSequenceGroupType::Sequential:
          co_await run;
          break;
      }
    }
    // Only Parallel fills the list; for the other group types it is empty here.
    co_await CoAll(std::move(sideBySide));
  }
}

bool EventSequencer::IsInstant(std::string_view event, const EventSequence& sequence, const EventParams& params) const {
  std::vector<std::string_view> ids{sequence.rootItem};  // grows to all that can follow
  // The loop goes by index because `add` appends to `ids` while it runs. Ids already listed aren't
  // added again, so items that lead back to each other still come to an end.
  for (size_t i = 0; i < ids.size(); ++i) {
    const EventSequenceItem* item = sequence.items.Find(ids[i]);
    const PlayedItem played{event, ids[i], item};
    // What follows such an item isn't looked at through it, only if another item leads there.
    if (!item || !services_.actions.Passes(played, params)) continue;
    const auto action = services_.actions.Make(played, services_.actions.Evaluate(played, params));
    // An item without an action counts as instant, and so does one whose test throws.
    const bool isInstant = services_.actions.Try(played, true, [&action] { return !action || action->IsInstant(); });
    if (item->delayMS > 0 || !isInstant) return false;
    const auto add = [&ids](std::string_view id) {
      if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    for (const std::string& id : item->nextItems) add(id);
    for (const auto& group : item->randomNextItems) {
      for (const RandomNextItemConfig& candidate : group) add(candidate.itemId);
    }
  }
  return true;
}

}  // namespace velkor::sequencer
