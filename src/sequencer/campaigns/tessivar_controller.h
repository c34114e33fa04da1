/*
 * Declares the controller that answers fired triggers and counted occurrences. Both entry points
 * return a task handle, and the work is split into two coroutines: one for a whole trigger, with a
 * flag that tells an occurrence from an event, and one for a single campaign.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/forward.h"

#include <map>
#include <string>
#include <string_view>

namespace velkor::sequencer {

struct TessivarCampaignConfig;
struct TessivarConfig;

/// Runs the enabled campaigns of a trigger by priority, each after the actions of the one before. A broken campaign is
/// logged and skipped.
class TessivarController final : public ITessivarController {
 public:
  using Dependencies = Uses<IActionRouter, PresetEventActionLoader, TessivarContextValidator, TessivarHistory>;

  INJECT(TessivarController(CoroutineRunner& runner, Dependencies services, config::ConfigsMap& configs,
                            TessivarViewStateModel& views, ActionStartedSignal& started,
                            Named<Logger, "TESSIVAR"> log));

  TaskHandle TriggerEvent(std::string_view eventId, bool isUnasked) override;
  TaskHandle CountOccurrence(std::string_view occurrenceId, bool isUnasked) override;
  void UpdateActionRouterRelatedStuff(const EventAction& action) override;
  void ResetStates() override;

 private:
  // Takes the trigger as its own string, because a coroutine can go on after the caller's text is
  // gone.
  Task<> CoRun(std::string trigger, bool isOccurrence, bool isUnasked);
  // The coroutine keeps only references to both configs, so they have to outlive it.
  Task<> CoRunCampaign(const TessivarConfig& rules, const TessivarCampaignConfig& campaign, bool isUnasked);

  Dependencies services_;
  config::ConfigsMap& configs_;
  TessivarViewStateModel& views_;
  Logger& log_;
  std::map<std::string, int> runsInProgress_;  // by trigger
  // Members are destroyed from the last one up, so `started_` and then `tasks_` go while the
  // fields above still exist.
  TaskScope tasks_;
  Subscription started_;
};

}  // namespace velkor::sequencer
