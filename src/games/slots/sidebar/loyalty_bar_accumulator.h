#pragma once

#include "games/forward.h"
#include "games/slots/sidebar/base_accumulator.h"
#include "network/models/common_response.h"

#include <optional>

namespace velkor::slots {

class AccumulatorCoin;

/// Shows the loyalty block of the server's replies. The coin in the roundel fills up; each full coin drains into the
/// bar in the tray, and a full bar sends its loyalty points to the HUD. While loyalty is unavailable, it is locked.
///
/// Its icon must be an `AccumulatorCoin`.
class LoyaltyBarAccumulator final : public BaseAccumulator {
 public:
  using Dependencies = Uses<ui::CurrencyFly, meta::IDailyGift, ui::IMainView>;

  void Inject(CoroutineRunner& runner, ui::SoundManager& sounds, EventManager& events, config::Localizer& texts,
              Dependencies services);

  void Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab) override;
  void SetIconScale(Vector3) override {}
  /// Shows the block at once.
  void Setup(const network::LoyaltyAccumulator& loyalty, bool isLoyaltyAvailable);
  /// Plays the change to the new block; the availability applies after it.
  TaskHandle HandleLoyaltyAccumulation(const network::LoyaltyAccumulator& loyalty, bool isLoyaltyAvailable);
  void SetLoyaltyRewardText(int nextRewardAmount);

 private:
  friend void Describe(Fields& f, LoyaltyBarAccumulator& accumulator);

  void MoveTray(bool open) override;
  void OnPressed() override;
  void OnDisabled() override;

  Task<> CoShowLatest();
  Task<> CoRollOverCoin(network::LoyaltyAccumulator loyalty);
  void ShowAtOnce();
  void ShowNextReward();
  void ApplyAvailability();
  void BarFillInTime(float newFill, double seconds);
  void SetBarFill(float fill);
  void FadeProgress(float alpha, double seconds = 0, double delay = 0);
  void ToggleBarEffects(bool activate);
  AccumulatorCoin& Coin() const;
  GameObject& Frame() const;

  config::Localizer* texts_ = nullptr;
  Dependencies services_;
  Ref<GameObject> lockIcon_, tooltip_;
  Vector3 iconOffset_, openFramePosition_;

  network::LoyaltyAccumulator latest_;
  bool isAvailable_ = true;
  std::optional<int> nextReward_;  // what the text names; none while an award flies
  float barFill_ = 0;
  Tween barFilling_;
  TaskHandle rollingOver_;
};

}  // namespace velkor::slots
