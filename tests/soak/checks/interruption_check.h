#pragma once

#include "engine/scene/ref.h"
#include "tests/soak/checks/check.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::soak {

/// A warning or an error may open at any time.
bool IsUrgent(const ui::IActiveDialog& dialog);

/// Finds dialogs and hints that open by themselves while the reels of a slot turn.
class InterruptionCheck final : public Check {
 public:
  /// With faults, what the player has asked for may come much later.
  std::vector<Problem> Update(const CheckedFrame& frame) override;

 private:
  std::string FindInterruption(const CheckedFrame& frame);
  bool DoReelsTurn(const ui::IMainController& screens);

  double touched_ = 0, hintSince_ = 0;  // what opens after a touch may be the answer
  float symbolHeight_ = 0;
  int movingFrames_ = 0;
  Ref<GameObject> dialog_;
  bool didReelsTurn_ = false;     // in the frame before
  std::optional<double> opened_;  // a dialog, while they turned
};

}  // namespace velkor::soak
