#pragma once

#include "base/async/signal.h"

namespace velkor::player {

/// The developers' switch that opens all games and features, whatever the player's level.
class ContentUnlockCheat {
 public:
  bool IsOn() const { return isOn_; }
  void Set(bool isOn) {
    isOn_ = isOn;
    changed_.Dispatch();
  }
  ReadOnlySignal<>& Changed() { return changed_; }

 private:
  bool isOn_ = false;
  Signal<> changed_;
};

}  // namespace velkor::player
