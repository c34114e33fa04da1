/*
 * Draws a coin's fill level and moves it over time. SetCoinFill sets the sprite's height, the
 * effect's place and the sparkles from one number, and both tweened methods go through it at each
 * step, so these parts stay in line.
 */
#include "games/slots/sidebar/accumulator_coin.h"

#include "engine/animation/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/game_object.h"
#include "games/slots/sidebar/base_accumulator.h"

namespace velkor::slots {

namespace {

constexpr Vector2 kFullSize{88.5f, 93.5f};
constexpr std::string_view kEffect = "LoyaltyFishBowl_Effect", kSparkles = "LoyaltyFishBowl_Effect/Sparkles";

/// A bell curve that is about 1 for a half-full coin, where the surface is widest.
float SparkleStrength(float fill) {
  constexpr float kDeviation = 0.4f;
  // At fill 0.5 the result is about 1; at 0 or 1, z is 1.25 either way and the result is about
  // 0.46.
  const float z = (fill - 0.5f) / kDeviation;
  return std::exp(-z * z / 2) / (kDeviation * 2.505993f);
}

}  // namespace

void AccumulatorCoin::SetCoinFill(float newFill) {
  fill_ = newFill;
  Object().Require<SpriteRenderer>("Coin_filled").SetSize(Vector2(kFullSize.x, fill_ * kFullSize.y));
  GameObject& effect = Object().Require(kEffect);
  effect.SetLocalPosition({fill_ * 43 - 21, fill_ * 187 - 96, effect.LocalPosition().z});

  auto& sparkles = Object().Require<ParticleSystem>(kSparkles);
  const float strength = SparkleStrength(fill_);
  sparkles.Settings().emissionRate = 45 * strength;
  // The strength doesn't reach zero at the ends, so an empty or full coin has to switch the
  // sparkles off explicitly.
  sparkles.Settings().isEmitting = fill_ != 0 && fill_ != 1;
  sparkles.Object().SetLocalScale({strength, 1, 1});
}

Tween AccumulatorCoin::FillCoinTo(float newFill) {
  return CoinFillInTime(newFill, std::abs(newFill - fill_) / kFillRate);
}

Tween AccumulatorCoin::CoinFillInTime(float newFill, double seconds) {
  // Two running tweens would both write the fill, so the old one stops first. The new one starts
  // from the fill reached so far.
  filling_.Stop();
  filling_ = Tween(Object(), seconds, Ease::Linear);
  return filling_.Value(fill_, newFill, [this](float fill) { SetCoinFill(fill); }).Start();
}

void AccumulatorCoin::ToggleParticles(bool isEnabled) { Object().Require(kSparkles).SetActive(isEnabled); }

}  // namespace velkor::slots
