/*
 * Looks up the responder bound under an action's system and hands the action over. Starting by
 * preset and going back both end in the same StartAction, which logs the action and dispatches the
 * started signal; building a sub view goes straight to the responder without either. A missing
 * responder throws, so CanStart asks the container directly instead.
 */
#include "sequencer/routing/action_router.h"

#include "base/log/log.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {

TaskHandle ActionRouter::StartAction(const EventAction& action) {
  const EventAction started = action;  // the responder may close whoever owns it
  log_.Info("StartAction {}", started.ToString());
  const TaskHandle task = GetResponder(started.system).StartAction(started);
  // Runs only after the responder has returned, so an action whose responder throws isn't
  // announced.
  started_.Dispatch(started);
  return task;
}

TaskHandle ActionRouter::StartAction(EventActionPreset preset) {
  return StartAction(presets_.GetActionFromPreset(preset));
}

bool ActionRouter::CanStart(const EventAction& action) {
  return services_.Container().TryGet<IActionResponder>(action.system);
}

Task<GameObject*> ActionRouter::CoInitSubView(EventAction action) {
  auto* responder = dynamic_cast<ISubViewResponder*>(&GetResponder(action.system));
  // GetResponder has already thrown for a missing responder, so null means that this one builds no
  // screens.
  if (!responder) throw std::runtime_error("responder is null or cannot be cast to ISubViewResponder");
  co_return co_await responder->CoInitSubView(std::move(action));
}

void ActionRouter::GoToPrevious(bool isReroute, const EventAction& origin) {
  const std::optional<EventAction> previous = backStack_->PopPreviousAction();
  if (previous) StartAction(previous->WithIsReroutable(isReroute).WithOrigin(origin));
}

IActionResponder& ActionRouter::GetResponder(EventActionSystem system) {
  if (auto* responder = services_.Container().TryGet<IActionResponder>(system)) return *responder;
  throw std::runtime_error(fmt::format("responder is null for system:{}", EnumName(system)));
}

}  // namespace velkor::sequencer
