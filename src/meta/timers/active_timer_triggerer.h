#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "meta/timers/active_timer.h"

#include <string_view>

namespace velkor::meta {

/// Runs the timers of the document "DravioTimers": triggered ones when it is asked to, event timers by their dates. The
/// inbox's news with an end date are event timers, too: "~Inbox-" and the id, with the tag "Inbox".
class ActiveTimerTriggerer final : public ILoadable {
 public:
  INJECT(ActiveTimerTriggerer(CoroutineRunner& runner, config::ConfigsMap& configs, ActiveTimersModel& timers,
                              const ServerTime& time, const player::PlayerProgressManager& player));

  /// A running one starts anew. Throws a `ConfigException` for an unknown id.
  void TriggerTimer(std::string_view id);

  Task<> CoLoad() override;
  void PostLoad() override;

 private:
  Task<> CoRunEventTimers();

  config::ConfigsMap& configs_;
  ActiveTimersModel& timers_;
  const ServerTime& time_;
  const player::PlayerProgressManager& player_;
  ActiveTimersConfig config_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
