#include "ui/hud/award_flights.h"

#include "base/async/task_loop.h"
#include "ui/hud/effects_manager.h"

namespace velkor::ui {

Task<> CoFlyAwards(Services& services, Vector3 origin, std::vector<AwardFlight> flights) {
  constexpr double kSecondsBetweenFlights = 0.3;
  auto& hud = services.Get<IMainView>();
  auto& effects = services.Get<EffectsManager>();
  for (const AwardFlight& flight : flights) {
    if (flight.amount <= 0) continue;
    const Vector3 start = flight.icon ? flight.icon->Position() : origin;
    const Decimal amount = flight.amount.Truncate();
    if (flight.type == ResourceFlyOffType::Chip) effects.CreateChip(start, hud.AddChipClaim(amount));
    if (flight.type == ResourceFlyOffType::Loyalty) effects.CreateLoyalty(start, hud.AddLoyaltyClaim(amount));
    if (flight.type == ResourceFlyOffType::Premium) effects.CreatePremium(start, hud.AddPremiumClaim(amount));
    if (flight.icon) flight.icon->SetActive(false);
    co_await RealSeconds(kSecondsBetweenFlights);
  }
}

}  // namespace velkor::ui
