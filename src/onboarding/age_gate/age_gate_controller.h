#pragma once

#include "base/reflect/inject.h"
#include "onboarding/age_gate/age_gate_config.h"
#include "onboarding/age_gate/i_age_gate_controller.h"
#include "onboarding/forward.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::onboarding {

/// Asks players at level one for their age. Whoever is too young gets one more try, and is then locked out for a while;
/// after that there is one try at a time. A pass is stored permanently.
class AgeGateController final : public IAgeGateController {
 public:
  using Dependencies = Uses<config::ConfigsMap, Device, ui::DialogServices, ui::IDialogQueueManager,
                            ui::ILegacyDialogFactory, ui::ISlotsTutorialManager, sequencer::PresetEventActionLoader>;

  INJECT(AgeGateController(Dependencies services, PlayerPrefs& prefs, const ServerTime& time,
                           analytics::IEventTracker& tracker))
      : services_(services), prefs_(prefs), time_(time), tracker_(tracker) {}

  Task<> CoExecuteAgeGateIfNeeded() override;

 private:
  bool IsLockedOut(TimeSpan lockoutTime) const;
  /// Whether the answer passes. Asks until there is one.
  Task<bool> CoAsk(AgeGatePlatformConfig config);
  Task<> CoShowRetry();
  Task<> CoShowLockOut();

  Dependencies services_;
  PlayerPrefs& prefs_;
  const ServerTime& time_;
  analytics::IEventTracker& tracker_;
};

}  // namespace velkor::onboarding
