#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Handles the "Cheat" actions of one context. Only bound in builds with cheats.
class CheatSystem final : public sequencer::IActionResponder {
 public:
  INJECT(CheatSystem(CoroutineRunner& runner, ContextConfigs& configs, Named<Logger, "CHEAT"> log))
      : runner_(runner), configs_(configs), log_(log) {}

  /// Null in a build without cheats.
  static CheatSystem* Find(Uses<> context);

  /// The system type "ReloadConfig" fetches the context's document again.
  void StartCheatAction(const sequencer::EventAction& action);
  TaskHandle StartAction(const sequencer::EventAction& action) override;
  /// For the features that have documents of their own in this context.
  ReadOnlySignal<>& ReloadSignal() { return reload_; }

 private:
  CoroutineRunner& runner_;
  ContextConfigs& configs_;
  Logger& log_;
  Signal<> reload_;
};

}  // namespace velkor::ui
