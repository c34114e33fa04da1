#pragma once

#include "games/slots/model/basic_slots_signals.h"
#include "tests/soak/checks/check.h"

#include <string>
#include <vector>

namespace velkor::soak {

/// Finds a slot that stands still between a spin's start and the moment when it waits for the player again. Only a
/// dialog, a hint or a panel may stop it, which the player sees and can close.
class StandstillCheck final : public Check {
 public:
  std::vector<Problem> Update(const CheckedFrame& frame) override;
  /// Whether a panel or a hint has kept the slot waiting for long. It must close when the player goes back.
  bool WaitsForPanel() const { return waitsForPanel_; }
  /// Something that the slot needs is late.
  void NoteDelay(double now) { since_ = now; }
  /// Whether the slot has just reached another state of a spin.
  bool HasChanged() const { return hasChanged_; }
  /// Whether a spin or what it has brought is being shown, or the next one follows by itself.
  bool IsPlaying() const;

 private:
  slots::SpinState state_ = slots::SpinState::Exit;
  int spins_ = 0;
  bool hasChanged_ = false, waitsForPanel_ = false;
  double since_ = 0, panelOpened_ = 0;
};

}  // namespace velkor::soak
