#pragma once

#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Gives a press of the back key to the first that has a use for it: an alert, a dialog, an open panel, menu or hint,
/// the back stack. On the home screen it offers to quit.
class BackKeyHandler {
 public:
  INJECT(BackKeyHandler(Lazy<IMainController> navigation, IAlertManager& alerts, IDialogQueueManager& queue,
                        Interruptions& interruptions, ILegacyDialogFactory& dialogs, ViewLockerManager& locker,
                        EventManager& events, const sequencer::PresetEventActionLoader& presets, ConfigManager& config,
                        Device& device, Named<Logger, "VIEW"> log));

  /// The HUD may lack the button.
  void ProcessAndroidBackButton(const BaseButton* backButton);

 private:
  bool IsHome() const;
  void OfferToQuit();
  void ShowQuitDialog();

  Lazy<IMainController> navigation_;
  IAlertManager& alerts_;
  IDialogQueueManager& queue_;
  Interruptions& interruptions_;
  ILegacyDialogFactory& dialogs_;
  ViewLockerManager& locker_;
  EventManager& events_;
  const sequencer::PresetEventActionLoader& presets_;
  ConfigManager& config_;
  Device& device_;
  Logger& log_;
};

}  // namespace velkor::ui
