#pragma once

#include "base/async/started_task.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/params/event_params.h"

#include <string_view>

namespace velkor::sequencer {

using EventServices = Uses<ICommonEventParamsFactory, IEventExecutor>;

/// Raises an event in a context, with its common parameters and what `fill` adds. Without a sequence or script for the
/// event it costs nothing, and `fill` isn't called.
TaskHandle RaiseEvent(EventServices context, std::string_view event, const EventParamsOverlay& fill = {});

}  // namespace velkor::sequencer
