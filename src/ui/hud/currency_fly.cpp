#include "ui/hud/currency_fly.h"

#include "engine/animation/particle_system.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "ui/effects/particle_flow.h"
#include "ui/effects/small_effects_controller.h"
#include "ui/hud/currency_claimer.h"

#include <fmt/format.h>

namespace velkor::ui {
namespace {

struct FlightKind {
  std::string_view tokens, hit, targetTag;
  Signal<> EventManager::* launched;
};
/// By `ResourceFlyOffType`.
constexpr FlightKind kKinds[] = {
    {"CreditsDoober", "CreditsDooberHit", "ChipMeterIcon", &EventManager::chipsDooberFlySignal},
    {"LoyaltyDoober", "LoyaltyDooberHit", "LoyaltyMeterIcon", &EventManager::loyaltyDooberFlySignal},
    {"PremiumDoober", "PremiumDooberHit", "PremiumMeterIcon", &EventManager::premiumDooberFlySignal},
};
constexpr Vector3 kInFrontOfMeter{0, 0, -13};

}  // namespace

CurrencyFly::CurrencyFly(CoroutineRunner& runner, EventManager& events, SmallEffectsController& effects,
                         Lazy<IMainView> hud)
    : events_(events), effects_(effects), hud_(hud), tasks_(runner) {}

void CurrencyFly::Fly(ResourceFlyOffType type, int claimId, Vector3 origin, Tokens look) {
  const Vector3 destination = hud_->GetResourceFlyoffTargetPos(type) + kInFrontOfMeter;
  tasks_.Start(CoFly(type, claimId, origin, destination, look));
}

Task<> CurrencyFly::CoFly(ResourceFlyOffType type, int claimId, Vector3 origin, Vector3 destination, Tokens look) {
  const FlightKind& kind = kKinds[static_cast<size_t>(type)];
  const std::string_view prefix =
      look == Tokens::HourlyBonus && type != ResourceFlyOffType::Loyalty ? "HourlyBonus" : "";
  const std::optional<PooledEffect> tokens = effects_.Spawn(fmt::format("{}{}", prefix, kind.tokens), origin);
  if (!tokens) co_return Redeem(type, claimId);

  const auto hasHit = std::make_shared<bool>(false);
  for (ParticleFlow* flow : tokens->object->GetComponentsInChildren<ParticleFlow>()) {
    if (auto* particles = flow->GetComponent<ParticleSystem>()) {
      particles->Settings().startLifetime = static_cast<float>(tokens->lifeTime);
    }
    flow->SetTarget(destination, std::string(kind.targetTag), [hasHit] { *hasHit = true; });
  }
  const FrameClock& clock = tokens->object->GetScene().Clock();
  const double end = clock.Time() + tokens->lifeTime;
  Subscription hold = hud_->HoldMeters();
  (events_.*kind.launched).Dispatch();

  co_await Until([&] { return *hasHit || clock.Time() >= end; });
  Redeem(type, claimId);
  hold.End();
  if (*hasHit) effects_.Play(fmt::format("{}{}", prefix, kind.hit), hud_->GetResourceFlyoffTargetPos(type));
  co_await Until([&] { return clock.Time() >= end; });
}

void CurrencyFly::Redeem(ResourceFlyOffType type, int claimId) {
  const bool hasClaim = claimId != kNoClaim;
  if (type == ResourceFlyOffType::Chip) {
    hasClaim ? events_.claimChipsSignal.Dispatch(claimId, false) : events_.updateChipDisplaySignal.Dispatch(true, true);
  } else if (type == ResourceFlyOffType::Loyalty) {
    hasClaim ? events_.claimLoyaltySignal.Dispatch(claimId) : events_.updateLoyaltyDisplaySignal.Dispatch();
  } else {
    hasClaim ? events_.claimPremiumSignal.Dispatch(claimId, false)
             : events_.updatePremiumDisplaySignal.Dispatch(true, true);
  }
}

}  // namespace velkor::ui
