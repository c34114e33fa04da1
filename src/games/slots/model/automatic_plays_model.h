#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"

#include <utility>

namespace velkor::slots {

enum class SpinMode { Manual, Auto, Turbo };
ENUM_NAMES(SpinMode, Manual, Auto, Turbo)

/// Whether the open slot spins by itself. One for the application.
class AutomaticPlaysModel {
 public:
  SpinMode GetSpinMode() const { return mode_; }
  bool PlaysAutomatically() const { return mode_ != SpinMode::Manual; }
  void ChangeSpinMode(SpinMode mode) {
    if (std::exchange(mode_, mode) != mode) changed_.Dispatch();
  }
  ReadOnlySignal<>& AutoPlayModeChanged() { return changed_; }

 private:
  SpinMode mode_ = SpinMode::Manual;
  Signal<> changed_;
};

}  // namespace velkor::slots
