#pragma once

#include "devtools/forward.h"
#include "engine/scene/component.h"

#include <deque>

namespace velkor::devtools {

/// The frame rate of the last tenth of a second, and the lowest, highest and average one of the last hundred frames.
class FPSCounter final : public Component {
 public:
  static GameObject& Create(Uses<ui::ViewportManager> services);

  void OnUpdate() override;

 private:
  void ShowSample();

  std::deque<float> lastRates_;
  float rateSum_ = 0, seconds_ = 0;  // since the last sample
  int frames_ = 0;
};

}  // namespace velkor::devtools
