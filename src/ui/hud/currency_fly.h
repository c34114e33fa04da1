#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/math.h"
#include "network/models/inventory.h"
#include "ui/forward.h"

#include <functional>
#include <string>

namespace velkor::ui {

struct FlightOptions {
  bool isHourlyBonus = false;  // which has tokens of its own
  /// Called 3.25 seconds of real time after the launch, wherever the tokens are.
  std::function<void()> complete = {};
};

/// Flies tokens from where a gain was shown to their HUD meter, which shows the gain when the first one arrives:
///
///   flights.Fly(network::MetaCurrencyTypes::Chips, amount, icon.Position());
///
/// Flights are independent of each other and of the screen that started them. The meter shows the gain at the latest
/// when the tokens' life ends, and at once when there are no tokens to show. A dialog that opens meanwhile covers them.
class CurrencyFly {
 public:
  INJECT(CurrencyFly(CoroutineRunner& runner, HudMeters& meters, SmallEffectsController& effects,
                     DialogSignals& dialogs, SoundManager& sounds));

  /// Throws for a currency that the HUD doesn't show.
  void Fly(network::MetaCurrencyTypes type, Decimal amount, Vector3 origin, FlightOptions options = {});

 private:
  Task<> CoFly(const HudCurrency& currency, Subscription claim, Vector3 origin, std::string tokenEffect);

  HudMeters& meters_;
  SmallEffectsController& effects_;
  DialogSignals& dialogs_;
  SoundManager& sounds_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
