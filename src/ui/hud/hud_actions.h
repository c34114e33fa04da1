#pragma once

#include "base/reflect/inject.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/forward.h"

#include <string>

namespace velkor::ui {

/// Where taps on the HUD and its menu lead.
class HudActions {
 public:
  INJECT(HudActions(sequencer::IActionRouter& router, const sequencer::PresetEventActionLoader& presets,
                    ILegacyDialogFactory& dialogs, ConfigManager& config, analytics::IEventTracker& tracker,
                    const player::PlayerProgressManager& player));

  /// Whether configuration has the preset and a feature responds to it. What leads nowhere is not offered.
  bool IsAvailable(sequencer::EventActionPreset preset) const;
  bool IsAvailable(const sequencer::EventAction& action) const;
  /// `origin` tells analytics what was tapped.
  void Start(sequencer::EventActionPreset preset, std::string origin = {});
  void Start(const sequencer::EventAction& action);

  void DisplayStore(std::string eventTriggeringAgent);
  void BuyButtonPressed();

  bool HasRewardsEducationDialog() const;
  void OpenRewardsEducationDialog();
  void OpenVIPLevelEducationDialog();
  void OpenTicketsEducationDialog();
  void OpenSettingsDialog();
  void OpenHelpDialog();

 private:
  sequencer::IActionRouter& router_;
  const sequencer::PresetEventActionLoader& presets_;
  ILegacyDialogFactory& dialogs_;
  ConfigManager& config_;
  analytics::IEventTracker& tracker_;
  const player::PlayerProgressManager& player_;
};

}  // namespace velkor::ui
