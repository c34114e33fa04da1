/*
 * Launches tokens for a gain and keeps the gain off its meter until a token lands or time runs
 * out. Fly makes the claim at the meter and passes it to CoFly, which ends it. Sound and
 * completion callback run beside the flight and don't wait for it.
 */
#include "ui/hud/currency_fly.h"

#include "base/containers/collections.h"
#include "engine/animation/particle_system.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/effects/particle_flow.h"
#include "ui/effects/small_effects_controller.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/hud_meters.h"

#include <fmt/format.h>

#include <stdexcept>

namespace velkor::ui {
namespace {

constexpr double kCompleteSeconds = 3.25;
constexpr Vector3 kLaunchOffset{0, -10, 0}, kInFrontOfMeter{0, 0, -13};

Task<> CoComplete(std::function<void()> complete) {
  co_await RealSeconds(kCompleteSeconds);
  complete();
}

/// They begin above the dialog that they leave. In their pool they have their own layer again.
Subscriptions LetNextDialogCover(const GameObject& tokens, DialogSignals& dialogs) {
  Subscriptions covering;
  for (const Ref<ParticleSystem> particles : tokens.GetComponentsInChildren<ParticleSystem>()) {
    // The listener may be called when the particle system is already gone, hence the check.
    const auto setLayer = [particles](SortingLayer layer) {
      if (particles) particles->SetSortingLayer(layer);
    };
    covering += Subscription([setLayer, own = particles->GetSortingLayer()] { setLayer(own); });
    covering += dialogs.dialogOpened.AddListener([setLayer](const IActiveDialog&) { setLayer(SortingLayer::HUD); });
  }
  return covering;
}

}  // namespace

CurrencyFly::CurrencyFly(CoroutineRunner& runner, HudMeters& meters, SmallEffectsController& effects,
                         DialogSignals& dialogs, SoundManager& sounds)
    : meters_(meters), effects_(effects), dialogs_(dialogs), sounds_(sounds), tasks_(runner) {}

void CurrencyFly::Fly(network::MetaCurrencyTypes type, Decimal amount, Vector3 origin, FlightOptions options) {
  const HudCurrency* currency = FindBy(kHudCurrencies, type, &HudCurrency::type);
  // Thrown before the claim is made, so an unknown currency leaves no meter holding anything back.
  if (!currency) throw std::out_of_range(fmt::format("{} has no meter.", EnumName(type)));
  // The effect's name is put together here: "CreditsDoober" becomes "HourlyBonusCreditsDoober" for
  // the hourly bonus, which also starts at the exact origin instead of 10 units lower.
  tasks_.Start(CoFly(*currency, meters_.Claim(type, amount), options.isHourlyBonus ? origin : origin + kLaunchOffset,
                     fmt::format("{}{}", options.isHourlyBonus ? "HourlyBonus" : "", currency->tokenEffect)));
  sounds_.PlaySoundEffect({"main", currency->launchSound});
  if (options.complete) tasks_.Start(CoComplete(std::move(options.complete)));
}

// The currency may be a reference across suspensions because it is a row of the static table. The
// claim and the name are taken by value to live in the coroutine.
Task<> CurrencyFly::CoFly(const HudCurrency& currency, Subscription claim, Vector3 origin, std::string tokenEffect) {
  const std::optional<PooledEffect> tokens = effects_.Spawn(tokenEffect, origin);
  if (!tokens) co_return claim.End();

  // Declared after the tokens and so destroyed before them: the particles get their own layer back
  // before the effect is released.
  const Subscriptions covering = LetNextDialogCover(*tokens->object, dialogs_);
  // Shared, since a flow may still hold its callback when this coroutine has ended.
  const auto hasHit = std::make_shared<bool>(false);
  for (ParticleFlow* flow : tokens->object->GetComponentsInChildren<ParticleFlow>()) {
    if (auto* particles = flow->GetComponent<ParticleSystem>()) {
      particles->Settings().startLifetime = static_cast<float>(tokens->lifeTime);
    }
    flow->SetTarget(meters_.GetResourceFlyoffTargetPos(currency) + kInFrontOfMeter, std::string(currency.iconTag),
                    [hasHit] { *hasHit = true; });
  }
  const FrameClock& clock = tokens->object->GetScene().Clock();
  const double end = clock.Time() + tokens->lifeTime;
  Subscription hold = meters_.Hold();

  co_await Until([&] { return *hasHit || clock.Time() >= end; });
  claim.End();
  hold.End();
  if (*hasHit) effects_.Play(tokenEffect + "Hit", meters_.GetResourceFlyoffTargetPos(currency));
  // Later tokens are still in the air after the first hit. If that comes at 0.8 s of a 2 s life,
  // the meter counts from 0.8 s, but the effect is kept until 2 s.
  co_await Until([&] { return clock.Time() >= end; });
}

}  // namespace velkor::ui
