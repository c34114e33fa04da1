#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

namespace velkor::slots {

/// A coin that fills from the bottom, with sparkles on the fill's surface. The template has the sprite "Coin_filled"
/// and the particles "LoyaltyFishBowl_Effect/Sparkles". Fills go from 0 to 1.
class AccumulatorCoin final : public Component {
 public:
  void Initialize() { SetCoinFill(0); }

  float CoinFill() const { return fill_; }
  void SetCoinFill(float newFill);
  // Both replace a running movement.
  Tween FillCoinTo(float newFill);
  Tween CoinFillInTime(float newFill, double seconds);
  void ToggleParticles(bool isEnabled);

 private:
  float fill_ = 0;
  Tween filling_;
};

}  // namespace velkor::slots
