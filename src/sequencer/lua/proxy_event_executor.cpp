/*
 * Routes event calls to one of two executors, one for json sequences and one for lua handlers.
 * Calls that bring a source go through Choose first, and when it returns null they answer with an
 * empty task, do nothing, or report false or, for IsInstant, true. Fast-forwarding and waiting
 * have no source to choose by, so they address both executors. The list of ignored events is the
 * one state that changes here, and it only limits logging.
 */
#include "sequencer/lua/proxy_event_executor.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "sequencer/routing/event_action.h"

namespace velkor::sequencer {

// Lua is asked first, so an event that neither side has goes to the json executor, which gives its
// own answer for it. Past the second return, both sides have the event and lua isn't preferred.
IEventExecutor* ProxyEventExecutor::Choose(EventName event, EventSequenceSource source) const {
  if (!lua_.HasEvent(event, source)) return &json_;
  if (type_ == EventExecutorType::LuaPreferred || !json_.HasEvent(event, source)) return &lua_;
  const std::string configId = opening_ ? opening_->Get().actionId : "";
  if (type_ == EventExecutorType::JsonPreferred) {
    // The list is keyed by event name alone, so the same event from another source isn't logged
    // again.
    if (AddDistinct(ignored_, std::string(event))) {
      Logger::Get("ZINTH").Warn("Config {} has a json event sequence for {}, so the lua function is ignored.", configId,
                                std::string_view(event));
    }
    return &json_;
  }
  Logger::Get("ZINTH").Error(
      "Config {} has both a json event sequence and a lua function for eventName[{}]. Remove one of them or set "
      "AppConfig.EVENT_EXECUTOR_TYPE to 'Proxy Lua Preferred' or 'Proxy Json Preferred' to specify the preferred "
      "handler.",
      configId, std::string_view(event));
  return nullptr;
}

TaskHandle ProxyEventExecutor::DoEvent(EventName event, Params params, EventSequenceSource source) {
  IEventExecutor* executor = Choose(event, source);
  return executor ? executor->DoEvent(event, std::move(params), source) : TaskHandle();
}

TaskHandle ProxyEventExecutor::DoEvent(EventName event, EventSequenceSource source) {
  IEventExecutor* executor = Choose(event, source);
  return executor ? executor->DoEvent(event, source) : TaskHandle();
}

TaskHandle ProxyEventExecutor::DoEvents(EventName event, std::vector<Params> params, EventSequenceSource source) {
  IEventExecutor* executor = Choose(event, source);
  return executor ? executor->DoEvents(event, std::move(params), source) : TaskHandle();
}

void ProxyEventExecutor::DoEventInstantly(EventName event, Params params, EventSequenceSource source) {
  if (IEventExecutor* executor = Choose(event, source)) executor->DoEventInstantly(event, std::move(params), source);
}

void ProxyEventExecutor::FastForwardEvent(EventName event) {
  json_.FastForwardEvent(event);
  lua_.FastForwardEvent(event);
}

TaskHandle ProxyEventExecutor::WaitForFinish(EventName event) {
  const TaskHandle sequences = json_.WaitForFinish(event), handlers = lua_.WaitForFinish(event);
  // With one non-empty handle that handle is returned as it is, and with none the result is empty,
  // so callers must test it.
  if (sequences && handlers) return runner_.RunInParallel({sequences, handlers});
  return sequences ? sequences : handlers;
}

bool ProxyEventExecutor::HasEvent(EventName event, EventSequenceSource source) const {
  const IEventExecutor* executor = Choose(event, source);
  return executor && executor->HasEvent(event, source);
}

bool ProxyEventExecutor::IsInstant(EventName event, const Params& params, EventSequenceSource source) const {
  const IEventExecutor* executor = Choose(event, source);
  // Without an executor DoEvent starts nothing that could be waited for, so the event counts as
  // instant.
  return !executor || executor->IsInstant(event, params, source);
}

}  // namespace velkor::sequencer
