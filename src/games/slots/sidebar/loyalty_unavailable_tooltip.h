#pragma once

#include "engine/scene/component.h"
#include "games/forward.h"

namespace velkor::slots {

/// Counts down to the next local midnight. Its template starts inactive, and it runs in real time.
class LoyaltyUnavailableTooltip final : public Component {
 public:
  void Inject(const DeviceClock& clock) { clock_ = &clock; }

  /// One that is showing leaves first.
  void Show(double seconds);
  /// Ends the time for which it stays.
  void Hide() { isHolding_ = false; }

  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, LoyaltyUnavailableTooltip& tooltip);

  Task<> CoShow(double seconds);

  const DeviceClock* clock_ = nullptr;
  Ref<GameObject> timerText_;
  bool isHolding_ = false;
};

}  // namespace velkor::slots
