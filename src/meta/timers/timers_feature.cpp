/*
 * Connects the timers to the rest of the game. AddTimers registers the bindings, sequencer
 * actions, condition check, config document and event parameters, and the code above it is what
 * gets registered. Sequences start and cancel timers through TimerSystem, and the signals of the
 * shared ActiveTimersModel come back to elements as sequencer events through ElementDravioEvents.
 * Widgets and conditions read that same model directly, so they see a change without waiting for
 * an event.
 */
#include "meta/timers/timers_feature.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "framework/server_time.h"
#include "meta/timers/active_timer_triggerer.h"
#include "meta/timers/active_timers_model.h"
#include "meta/timers/countdown_label.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

namespace {

using sequencer::EventParams;

/// "Trigger" and "Cancel", for the timer that the action id names.
class TimerSystem final : public sequencer::IActionResponder {
 public:
  INJECT(TimerSystem(ActiveTimerTriggerer& triggerer, ActiveTimersModel& timers))
      : triggerer_(triggerer), timers_(timers) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override {
    if (action.systemType == "Trigger") {
      triggerer_.TriggerTimer(action.actionId);
    } else if (action.systemType == "Cancel") {
      timers_.CancelTimer(action.actionId);
    } else {
      // A type that is neither of the two is a mistake in the config, so it is thrown rather than
      // ignored.
      throw ConfigException(fmt::format("'{}' is not a timer action.", action.systemType));
    }
    // Both actions are done by now, so the handle is empty: there is no task to wait for.
    return {};
  }

 private:
  ActiveTimerTriggerer& triggerer_;
  ActiveTimersModel& timers_;
};

class TimersBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<ActiveTimersModel>().ToSelf().CrossContext();
    Bind<ActiveTimerTriggerer>().ToSelf().CrossContext();
    Bind<sequencer::IActionResponder>().To<TimerSystem>().ToName(sequencer::EventActionSystem::Dravio).CrossContext();
  }
  // Asks for the triggerer at init, so that it exists before the first action needs it.
  void OnInit() override { GetInstance<ActiveTimerTriggerer>(); }
};

/// Raises "DravioTimerStarted", "DravioTimerRefreshed" and "DravioTimerFinished" in an element.
class ElementDravioEvents final : public ContextBindingModule {
  void OnBind() override {}
  void OnInit() override {
    for (const auto& set : GetInstance<FeatureRegistry>().Table<TimerParamProviders>().setters)
      set.AddCheck(GetContext());
    auto& timers = GetInstance<ActiveTimersModel>();
    Forward(timers.StartedSignal(), "DravioTimerStarted");
    Forward(timers.RefreshedSignal(), "DravioTimerRefreshed");
    Forward(timers.FinishedSignal(), "DravioTimerFinished");
  }
  // The listeners hold `this`, so they have to be gone before the module is.
  void OnRemove() override { subscriptions_.Clear(); }

  void Forward(ReadOnlySignal<const ActiveTimer&>& signal, std::string_view event) {
    subscriptions_ += signal.AddListener([this, event](const ActiveTimer& timer) {
      // The callback refers to the signal's timer, which need not outlive the dispatch, so it must
      // not be kept for later. A finished timer has already left the model, which is why id and
      // tags are taken from the argument and not looked up.
      sequencer::RaiseEvent(GetContext(), event, [this, &timer](EventParams& params) {
        params.timerId = timer.config.timerId;
        params.timerTags = std::make_shared<sequencer::ListParam>(timer.config.timerTags);
        // The setters come last, so they find the id and the tags already filled in.
        for (const auto& set : GetInstance<FeatureRegistry>().Table<TimerParamProviders>().setters) {
          set(GetContext(), timer.config.timerId, params);
        }
      });
    });
  }

  Subscriptions subscriptions_;
};

struct DravioWidgetParams : sequencer::TargetsParams {
  std::string timerId, timerTag;
  // An action that leaves "Active" out therefore enables the widget.
  bool active = true;
};
void Describe(Fields& f, DravioWidgetParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("TimerId", p.timerId, Names<"timer">)("TimerTag", p.timerTag, Names<"tag">)("Active", p.active);
}

void AddWidgetActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateDravioWidget", [](const DravioWidgetParams& p, ActiveTimersModel& timers) {
    for (const sequencer::TargetGameObject& target : p.targets) {
      // The label outlives the action, so it copies the id and the tag instead of referring to the
      // parameters. It searches for the timer at each call, because a pointer from the model is
      // valid only until a timer starts or ends. A given id wins over the tag, and without a
      // matching timer the label shows zero.
      CountdownLabel::Attach(target.Get(), [&timers, id = p.timerId, tag = p.timerTag] {
        const ActiveTimer* timer = id.empty() ? timers.FindTimerWithTag(tag) : timers.GetActiveTimer(id);
        return timer ? timers.GetTimeLeft(*timer) : TimeSpan::zero();
      });
    }
  });
  actions.AddInstant("EnableDravioWidget", [](const DravioWidgetParams& p) {
    for (const auto& target : p.targets) target.Get().Require<CountdownLabel>().SetEnabled(p.active);
  });
  actions.AddInstant("RemoveDravioWidget", [](const DravioWidgetParams& p) {
    for (const auto& target : p.targets) {
      // A target without a countdown is skipped, so removing twice does no harm.
      if (auto* countdown = target.Get().GetComponent<CountdownLabel>()) countdown->Remove();
    }
  });
}

// Evaluates a condition either by tag, which looks only at running timers, or by id, which can
// also look at the stored history. Every path applies `invert` once, at its end.
bool ValidateDravioCondition(Uses<ActiveTimersModel, ServerTime> services,
                             const sequencer::DravioCondition& condition) {
  const auto& timers = services.Get<ActiveTimersModel>();
  if (!condition.timerId) {
    if (condition.timerTag && condition.isActive) {
      // With isActive false and no running timer of this tag, false == false holds, and `invert`
      // would turn that into false.
      return (timers.IsAnyTimerActiveWithTag(*condition.timerTag) == *condition.isActive) != condition.invert;
    }
    Logger::Get("TESSIVAR").Error("Must have TimerId or TimerTag in DravioCondition");
    // An incomplete condition counts as one that doesn't hold, so it passes only when inverted.
    return condition.invert;
  }
  bool holds = condition.isActive != true || timers.IsTimerActive(*condition.timerId);
  const auto history = timers.GetHistory(*condition.timerId);
  // A timer without a history has no count to test. It fails a plain range and meets an inverted
  // one: "not 1 to 3" is true of a timer that was never started.
  if (const auto& range = condition.startedCountCondition)
    holds &= history ? range->Accepts(history->startedCount) : range->invert;
  // Measured on the server's clock, and decided by the range's `invert` as above when there is no
  // last start.
  if (const auto& range = condition.timeSinceLastStart) {
    holds &=
        history ? range->Accepts(services.Get<ServerTime>().GetServerTime() - history->lastStartTime) : range->invert;
  }
  // Inverts the joint result, not the single parts: an inverted condition passes as soon as one
  // part fails.
  return holds != condition.invert;
}

}  // namespace

void AddTimers(FeatureRegistry& features) {
  features.AddRootModule<TimersBindings>();
  features.Table<sequencer::EventNames>().Add({"DravioTimerStarted", "DravioTimerRefreshed", "DravioTimerFinished"});
  features.Table<config::KnownNames>().Add("Dravio action", {"Trigger", "Cancel"});
  features.AddLoadable<ActiveTimerTriggerer>();
  features.Table<ui::ContextModules>().AddToElements<ElementDravioEvents>();
  features.Table<sequencer::CommonActions>().Add(&AddWidgetActions);
  features.Table<sequencer::TessivarValidators>().timer = &ValidateDravioCondition;
  features.Table<config::DocumentTypes>().Add<ActiveTimersConfig>("DravioTimers");
  auto& params = features.Table<ui::EventParamProviders>();
  // Events share the model's cached list, so nothing is built for each event.
  params.AddToAllEvents("ActiveDravioTimers", [](Uses<ActiveTimersModel> services, EventParams& p) {
    p.activeDravioTimers = services.Get<ActiveTimersModel>().CachedTimerIds();
  });
  params.AddToAllEvents("ActiveDravioTimerTags", [](Uses<ActiveTimersModel> services, EventParams& p) {
    p.activeDravioTimerTags = services.Get<ActiveTimersModel>().CachedTimerTags();
  });
}

}  // namespace velkor::meta
