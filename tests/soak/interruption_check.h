#pragma once

#include "engine/scene/ref.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <optional>
#include <string>

namespace velkor::soak {

/// A warning or an error may open at any time.
bool IsUrgent(const ui::IActiveDialog& dialog);

/// Finds dialogs and hints that open by themselves while the reels of a slot turn.
class InterruptionCheck {
 public:
  /// The player touches something: what opens next may be the answer.
  void NoteTouch(double now) { touched_ = now; }
  /// Once a frame. Returns the name of what has opened, or nothing.
  std::string Update(Context& client, const Scene& scene, double now);

 private:
  bool DoReelsTurn(const ui::IMainController& screens);

  double touched_ = 0, hintSince_ = 0;
  float symbolHeight_ = 0;
  int movingFrames_ = 0;
  Ref<GameObject> dialog_;
  bool didReelsTurn_ = false;     // in the frame before
  std::optional<double> opened_;  // a dialog, while they turned
};

}  // namespace velkor::soak
