#pragma once

#include "base/async/signal.h"
#include "games/bonus/wheel/wheel_builder.h"
#include "games/forward.h"

#include <cstddef>
#include <string>
#include <vector>

namespace velkor::bonus {

class BasicWheelSpinner;

/// The wheel on the screen. Its shape, pegs and flipper are those of the level at which the game opens; later levels
/// change the slices.
class BasicWheelView final : public games::IGameEngineView {
 public:
  using Dependencies = Uses<Random, sequencer::ViewLookup>;

  INJECT(BasicWheelView(Dependencies services, const BasicWheelModel& model, WheelBuilder& builder))
      : services_(services), model_(model), builder_(builder) {}

  Task<> CoInit() override;
  void CleanUp() override;

  /// Until it rests on the current stage's result.
  Task<> CoSpin();
  /// Replaces a slice by that of the current stage. Slices that this stage doesn't have are removed.
  Task<> CoUpdateWheelSlice(int index);
  std::string GetWheelSliceName(int index) const;
  bool IsSpinButtonShown() const;

  ReadOnlySignal<>& SpinButtonPressedSignal() { return pressed_; }
  ReadOnlySignal<>& PegHitSignal() { return pegHit_; }

 private:
  void KeepSlices(size_t count);

  Dependencies services_;
  const BasicWheelModel& model_;
  WheelBuilder& builder_;
  BasicWheelConfig::WheelConfig shape_;
  Ref<BasicWheelSpinner> spinner_;
  std::vector<Ref<GameObject>> slices_;
  Ref<ui::BaseButton> button_;
  Signal<> pressed_, pegHit_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::bonus
