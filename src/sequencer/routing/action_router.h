#pragma once

#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"

#include <optional>

namespace velkor::sequencer {

/// The actions that led to the current screen.
class IBackStack {
 public:
  virtual ~IBackStack() = default;
  /// Removes the current entry and the one below it, and returns the lower one. Empty when there is none.
  virtual std::optional<EventAction> PopPreviousAction() = 0;
};

/// Each context has its own.
class ActionRouter final : public IActionRouter {
 public:
  INJECT(ActionRouter(Uses<> services, Lazy<IBackStack> backStack, const PresetEventActionLoader& presets,
                      ActionStartedSignal& started, Named<Logger, "ACTIONROUTER"> log))
      : services_(services), backStack_(backStack), presets_(presets), started_(started), log_(log) {}

  TaskHandle StartAction(const EventAction& action) override;
  TaskHandle StartAction(EventActionPreset preset) override;
  bool CanStart(const EventAction& action) override;
  Task<GameObject*> CoInitSubView(EventAction action) override;
  void GoToPrevious(bool isReroute, const EventAction& origin) override;

 private:
  IActionResponder& GetResponder(EventActionSystem system);

  Uses<> services_;
  Lazy<IBackStack> backStack_;
  const PresetEventActionLoader& presets_;
  ActionStartedSignal& started_;
  Logger& log_;
};

}  // namespace velkor::sequencer
