/*
 * Asks first whether the event has anything to play, and only then builds parameters. `fill` runs
 * after the common ones are set, so its values win.
 */
#include "sequencer/playback/raise_event.h"

#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::sequencer {

TaskHandle RaiseEvent(EventServices context, std::string_view event, const EventParamsOverlay& fill) {
  auto& events = context.Get<IEventExecutor>();
  if (!events.HasEvent(event)) return {};
  const auto params = context.Get<ICommonEventParamsFactory>().CreateEventParams();
  if (fill) fill(*params);
  return events.DoEvent(event, params);
}

}  // namespace velkor::sequencer
