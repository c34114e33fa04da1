#pragma once

#include "base/time/date_time.h"
#include "engine/scene/game_object.h"

#include <chrono>
#include <functional>

namespace velkor::meta {

/// Keeps its object's text at the time that is left, also after the object was inactive for a while.
class CountdownLabel final : public Component {
 public:
  static void Attach(GameObject& label, std::function<TimeSpan()> getTimeLeft);

  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  std::function<TimeSpan()> getTimeLeft_;
  std::chrono::seconds shown_{-1};
};

}  // namespace velkor::meta
