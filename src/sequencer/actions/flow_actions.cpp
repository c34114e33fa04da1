/*
 * Registers actions that start events on other contexts, rotate ads, stop tasks by id and write to
 * the log. DoEventOnContext is a coroutine that lasts until the events it started have ended.
 * AdRotate returns at once and leaves its rotation running; given an id, it hands the task to the
 * CoroutineWithIdTracker, where StopManagedCoroutine finds it under the same id.
 */
#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "engine/animation/animator.h"
#include "engine/scene/game_object.h"
#include "framework/context_view.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"
#include "sequencer/playback/event_executor.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

struct DoEventOnContextParams : TargetsParams {
  std::string eventName;
  std::vector<std::string> args;
};
void Describe(Fields& f, DoEventOnContextParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("EventName", p.eventName)("Args", p.args);
}

// Looks only at the object itself, not at its parents or children, and throws if it is inactive or
// has no ContextView.
Context& ContextOf(const GameObject& object) {
  if (!object.IsActive()) {
    throw ConfigException(
        fmt::format("Cannot Do Event On Context on GameObject '{}' because it is inactive.", object.Name()));
  }
  if (const auto* view = object.GetComponent<ContextView>()) return view->GetContext();
  throw ConfigException(fmt::format(
      "Cannot Do Event On Context on GameObject '{}' because it is not a Velkor Context View.", object.Name()));
}

Task<> CoDoEventOnContext(DoEventOnContextParams p) {
  std::vector<TaskHandle> events;
  for (const TargetGameObject& target : p.targets) {
    Context& context = ContextOf(target.Get());
    // Factory and executor both come from the target's own context, and each target gets a new
    // argument list.
    std::shared_ptr<EventParams> params = context.Get<ICommonEventParamsFactory>().CreateEventParams(p.eventName);
    params->args = std::make_shared<ListParam>(p.args);
    events.push_back(context.Get<IEventExecutor>().DoEvent(p.eventName, std::move(params)));
  }
  // The wait comes after the loop, so the events of all targets run side by side.
  co_await CoAll(std::move(events));
}

struct IdParams {
  std::string id;
};
void Describe(Fields& f, IdParams& p) { f("Id", p.id); }

struct AdRotateParams : TargetsParams {
  std::string id;
  bool loop = false;
  float interval = 0;  // in milliseconds
};
void Describe(Fields& f, AdRotateParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Id", p.id)("Loop", p.loop)("Interval", p.interval);
}

/// Answers whether there are any targets.
bool ShowOnly(const TargetGameObject& shown, const std::vector<TargetGameObject>& targets) {
  bool areThere = false;
  for (const TargetGameObject& target : targets) {
    const GameObject* object = target.TryGet();
    // A target that can't be found is passed over. When none can be found, the answer is false and
    // the rotation ends.
    if (!object) continue;
    areThere = true;
    for (Animator* animator : object->GetComponentsInChildren<Animator>()) {
      // Compares addresses, so `shown` must be an element of `targets` itself; a copy of one would
      // switch all of them off.
      animator->SetBool("Show", &target == &shown);
    }
  }
  return areThere;
}

// Takes the parameters by value, because the coroutine runs on after the action that started it
// has returned. The loop tests for an empty list, since without targets its body would never wait.
Task<> CoRotateAds(AdRotateParams p) {
  do {
    for (const TargetGameObject& target : p.targets) {
      if (!ShowOnly(target, p.targets)) co_return;
      // With an interval of 5000 and three targets, each is shown for 5 s and a round takes 15 s.
      // Without loop, the coroutine ends after the first interval and leaves the first target
      // shown.
      co_await Seconds(p.interval / 1000);
      if (!p.loop) co_return;
    }
  } while (!p.targets.empty());
}

struct LogParams {
  std::string text;
};
void Describe(Fields& f, LogParams& p) { f("Text", p.text); }

}  // namespace

void AddFlowActions(EventSequencerActionMap& actions) {
  actions.AddCoroutine("DoEventOnContext", &CoDoEventOnContext);
  actions.AddInstant("AdRotate", [](const AdRotateParams& p, CoroutineRunner& runner, CoroutineWithIdTracker& tasks) {
    const TaskHandle task = runner.Start(CoRotateAds(p));
    // Without an id, the rotation can't be reached by StopManagedCoroutine.
    if (!p.id.empty()) tasks.Add(p.id, task);
  });
  actions.AddInstant("StopManagedCoroutine",
                     [](const IdParams& p, CoroutineWithIdTracker& tasks) { tasks.Remove(p.id); });
  actions.AddInstant("Log", [](const LogParams& p, Named<Logger, "OMBRANT"> log) {
    log->Trace("<b>EVENT SEQUENCE LOG: </b>" + p.text);
  });
  actions.AddInstant("Break", [] {});  // a place for a debugger's breakpoint
}

}  // namespace velkor::sequencer
