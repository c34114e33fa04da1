/*
 * Starts one currency flight per positive amount, with a pause of 0.3 seconds after each, so three
 * flights take about 0.9 seconds.
 */
#include "ui/hud/award_flights.h"

#include "base/async/task_loop.h"
#include "ui/hud/currency_fly.h"

namespace velkor::ui {

Task<> CoFlyAwards(Uses<CurrencyFly> services, Vector3 origin, std::vector<AwardFlight> flights) {
  constexpr double kSecondsBetweenFlights = 0.3;
  for (const AwardFlight& flight : flights) {
    // Skipped amounts cost no pause and leave their icon as it is.
    if (flight.amount <= 0) continue;
    services.Get<CurrencyFly>().Fly(flight.currency, flight.amount.Truncate(),
                                    flight.icon ? flight.icon->Position() : origin);
    if (flight.icon) flight.icon->SetLocalScale({});  // inactive, it would lose its place in a row
    co_await RealSeconds(kSecondsBetweenFlights);
  }
}

}  // namespace velkor::ui
