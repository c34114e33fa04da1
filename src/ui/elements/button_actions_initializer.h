#pragma once

#include "base/async/subscription.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "ui/forward.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::ui {

/// Makes the buttons of a context's "ButtonsActions" play events, start event actions and log analytics events.
class ButtonActionsInitializer {
 public:
  using Dependencies = Uses<analytics::BIEventFacts, ISource<sequencer::EventAction>, sequencer::IActionRouter,
                            sequencer::ICommonEventParamsFactory, sequencer::IEventExecutor, analytics::IEventTracker,
                            sequencer::PresetEventActionLoader>;

  INJECT(ButtonActionsInitializer(Dependencies services, const ContextConfigs& configs,
                                  const sequencer::ViewLookup& views, ViewLockerManager& locker,
                                  Named<Logger, "LUNET"> log));
  ~ButtonActionsInitializer();

  /// Connects all configured buttons; call it when their views are built. Later calls do nothing.
  void Init();
  /// An object without a button gets one. One that doesn't exist is logged.
  void InitButton(const sequencer::ButtonActionConfig& config);
  /// Disables all buttons, or enables those that the UI lock doesn't hold.
  void SetEnabled(bool enabled);

 private:
  struct LiveButton;

  void OnButtonPressed(LiveButton& button);
  void TriggerSequence(sequencer::IEventExecutor& events, const std::string& name,
                       const std::vector<std::string>& args);
  void TriggerAction(sequencer::IActionRouter& router, const sequencer::EventActionConfig& config);
  void LogPress(const sequencer::ButtonActionConfig& config);
  void SetLocked(bool locked);
  bool IsEnabled(const LiveButton& button) const;
  void Refresh();

  Dependencies services_;
  const ContextConfigs& configs_;
  const sequencer::ViewLookup& views_;
  Logger& log_;
  bool isInitialized_ = false, enabled_ = true, locked_ = false;
  std::vector<std::unique_ptr<LiveButton>> buttons_;
  Subscriptions lock_;
};

}  // namespace velkor::ui
