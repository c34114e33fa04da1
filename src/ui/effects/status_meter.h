#pragma once

#include "base/async/signal.h"
#include "base/color.h"
#include "engine/scene/component.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// A gauge of up to 100 degrees on the wedge "MeterFill". Its owner advances it; it takes the colour of the status that
/// the fill has reached.
class StatusMeter final : public Component {
 public:
  struct Status {
    std::string name;
    Color color;
    float min = 0;  // percent: it covers the fills above the previous status's, up to and including this
  };

  void Inject(CoroutineRunner& runner) { runner_ = &runner; }

  /// Advances by one frame's time. Without a duration it is full at once.
  void UpdateFill();
  /// From 0 to 1.
  void SetFill(float fillAmount);
  /// Reports nothing, and keeps the colour.
  void Reset();

  /// An index into `statusList`; 0 beyond the last status.
  int CurrentStatus() const { return currentStatus_; }
  ReadOnlySignal<int /*percent*/>& ProgressChanged() { return progressChanged_; }

  float duration = 0;              // seconds from empty to full
  std::vector<Status> statusList;  // ascending

 private:
  CoroutineRunner* runner_ = nullptr;
  float currentTime_ = 0;
  int currentStatus_ = 0;
  Signal<int> progressChanged_;
};

}  // namespace velkor::ui
