#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

/// Switches between manual, automatic and turbo play. It starts no spins.
class AutoPlayController {
 public:
  using Dependencies =
      Uses<games::BasicSlotsBetTierState, ui::ClientConfigLoader, ui::IViewManager, games::ServerGameId>;

  INJECT(AutoPlayController(Dependencies services, AutomaticPlaysModel& mode, SpinButtonController& spinButton,
                            BasicSlotsBILogger& analytics))
      : services_(services), mode_(mode), spinButton_(spinButton), analytics_(analytics) {}

  bool PlaysAutomatically() const;
  /// To the next mode. Turbo is left out unless the client's configuration enables it.
  void Toggle();
  void SetManual();
  /// The same, because the player has asked for it.
  void Cancel();

  /// When the slot is left for a bonus game, automatic play continues on the return to this slot.
  void Save();
  void Restore();

 private:
  Dependencies services_;
  AutomaticPlaysModel& mode_;
  SpinButtonController& spinButton_;
  BasicSlotsBILogger& analytics_;
  Subscription screenAwake_;
};

}  // namespace velkor::slots
