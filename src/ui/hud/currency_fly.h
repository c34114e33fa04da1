#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "ui/hud/i_main_view.h"

#include <cstdint>

namespace velkor {
class EventManager;
}

namespace velkor::ui {

class SmallEffectsController;

/// Flies tokens from where a gain was shown to their HUD meter, and redeems the gain's claim when the first one
/// arrives. Flights are independent of each other and of the screen that started them. Each redeems its claim exactly
/// once: at the latest when its tokens' life ends, and at once when there are no tokens to show.
class CurrencyFly {
 public:
  INJECT(CurrencyFly(CoroutineRunner& runner, EventManager& events, SmallEffectsController& effects,
                     Lazy<IMainView> hud));

  /// The hourly bonus has chip and premium tokens of its own.
  enum class Tokens : uint8_t { Ordinary, HourlyBonus };

  /// For chips, loyalty points and premium currency; throws for the others.
  void Fly(ResourceFlyOffType type, int claimId, Vector3 origin, Tokens look = Tokens::Ordinary);

 private:
  Task<> CoFly(ResourceFlyOffType type, int claimId, Vector3 origin, Vector3 destination, Tokens look);
  void Redeem(ResourceFlyOffType type, int claimId);

  EventManager& events_;
  SmallEffectsController& effects_;
  Lazy<IMainView> hud_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
